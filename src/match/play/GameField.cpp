// Where everybody stands when play begins, and what moves there.
#include "match/play/Game.h"
#include "match/play/Playing.h"

#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Positions.h"
#include "match/core/Formations.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/PenguinGuards.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/MotionDirector.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/ZqDynamicWorld.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;

namespace {
// Everybody in MoveFormation gets the same time, however long his way is.
constexpr int32_t FORMATION_MOVE_TIME = 30;
}

// Restarts

bool Game::IsPassStartRuleEnabled() const { return f_fixedPositions == nullptr; }

// With NoFormation everybody and the ball stay where they are, and only speeds, effects, poses and
// counters are reset. The other types also put the ball on its spot and both teams in formation.
void Game::ResetField(FieldResetType fieldResetType) {
  TurnState& turn = Match().turn;
  turn.playCount = turn.turnChangeCount = 0;
  // Cleared first, so that only a reset with a pass start can set it again.
  // ResetFirstPassCharacter relies on it.
  f_restartField = false;
  f_gameItemGimmick->ResetField();
  // They would push a keeper out of his place.
  f_gameGuardGimmick->RemovePenguinGuard();
  HideTrailEffects();
  Playing().ball->SetMode(Ball::Mode::Normal);
  // Speeds go before the new places are given, otherwise an old movement could carry someone out
  // of his place.
  ResetVelocityOfFieldObject();
  if (fieldResetType != FieldResetType::NoFormation) {
    const bool passStart = fieldResetType == FieldResetType::PassStart;
    SetBallPosition();
    // Only the side whose turn it is gets a kick-off player. If Left plays, Left is set with
    // passStart and Right without it; -1 stands for the team's own formation.
    for (const Team team : {Team::Left, Team::Right}) SetFormation(team, GetHalf(), passStart && team == GetPlayingTeam(), -1);
    f_restartField = passStart && IsPassStartRuleEnabled();
  }
  Field& field = *Playing().field;
  field.ShakeGoal(FieldGoal::All, Field::GoalShakeType::None);
  field.SetPhysicsSimulateOfPenaltyArea(FieldPenaltyArea::All, false);
  // SetFormation reads this to decide whether the characters drop in, so it is set after the
  // formations. A later reset puts them straight into their places.
  f_fallen = true;
  UpdateKizunaSpurt();
  ResetSpecialMoveMotion();
  ResetCharacterPose(Team::None);
}

void Game::ResetFieldGoalAfter() {
  // If the formation is kept, play goes on from where everybody stands; otherwise the side whose
  // turn it is starts with a pass.
  ResetField(formationResetAfterGoalEnabled ? FieldResetType::PassStart : FieldResetType::NoFormation);
}

void Game::SetBallPosition() {
  const Vector3 spot = f_fixedPositions == nullptr ? Vector3() : f_fixedPositions->GetBallPosition();
  Ball& ball = *Playing().ball;
  // A leftover offset would shift the ball away from its spot.
  ball.SetPositionOffset({});
  // The centre lies one radius above the ground, so the ball rests on the pitch and does not sink
  // into it.
  ball.SetPosition(spot.x, BALL_MODEL_RADIUS, spot.z);
}

// Formations

int32_t Game::GetPassStartPositionIndex(Team team, const FormationPositionInfo* info) const {
  // -1 means that nobody takes the kick-off. No place has that number, so the loops below put
  // everyone in his ordinary place.
  if (info == nullptr || !IsPassStartRuleEnabled()) return -1;
  // What only one of two devices knows yet does not count.
  const bool known = !Playing().networkPlayed || NetworkBattle::GetInstance().turnStartSynced;
  // A change of players that is already decided counts before it is carried out. If place 2 is to
  // get a substitute, it is he who is tested, not the one who still stands there. Without a list
  // the present characters are tested.
  const auto changed = !known ? std::nullopt : team == WorkArea::GetMyTeam() ? Playing().changedMyCharacterIDs : Playing().changedEnemyCharacterIDs;
  const Characters& characters = GetCharacters(team);
  // One bit for each place whose occupant cannot act next turn. If places 1 and 3 are out, the
  // mask is 2 + 8 = 10, and GetKickOffPlace chooses with that in mind.
  uint32_t unables = 0;
  for (size_t place = 0; place < characters.size(); ++place) {
    const Character* occupant = changed ? SearchCharacter(team, (*changed)[place]) : characters[place].get();
    if (occupant != nullptr && occupant->IsUnableActionStateNextTurn()) unables |= 1u << place;
  }
  return Formations::GetKickOffPlace(*info, unables);
}

const TutorialCharacterPositionInfo* Game::GetFixedFormationPosition(Team team, int32_t index) const {
  if (f_fixedPositions == nullptr) return nullptr;
  const auto& list = f_fixedPositions->characterPositionInfoList;
  const int32_t characterID = GetCharacters(team)[static_cast<size_t>(index)]->GetID();
  const TutorialCharacterPositionInfo* info = f_fixedPositions->GetCharacterPositionInfo(characterID);
  // Outside a tutorial the list is then used by place: with three entries, place 2 takes the
  // third, and place 3 gets null and stands in the formation.
  if (info == nullptr) {
    // In a training whoever comes takes the next place.
    return IsTutorial() || static_cast<size_t>(index) >= list.size() ? nullptr : &list[static_cast<size_t>(index)];
  }
  const auto owner = team == WorkArea::GetMyTeam() ? TeamParam::Owner::Myself : TeamParam::Owner::Enemy;
  // The same character may play on both sides. An entry that belongs to the other owner is
  // refused, and he takes his place in the formation.
  return info->owner == +owner ? info : nullptr;
}

Define::FieldPosition Game::GetFieldPosition(Team team, const FormationPositionInfo* info, int32_t place) const {
  // Without formation data the character's own usual position decides.
  if (info != nullptr) return info->GetFieldPosition(place);
  return GetCharacters(team)[static_cast<size_t>(place)]->GetCharacterEntity()->placementFieldPosition();
}

void Game::SelectFirstPassCharacter(Team team, Character* character) {
  Player* player = GetPlayer(team);
  if (player == nullptr) return;
  // He counts as having received a pass and is selected as well, so that the turn can begin with
  // him at the ball.
  player->SetPassReceivedCharacter(character);
  player->SelectCharacter(character);
}

void Game::SetFormation(Team team, Half half, bool passStart, int32_t formationID) {
  if (formationID == -1) formationID = GetTeamParam(team)->teamEntity->formationID;
  const FormationPositionInfo* info = Data::GetFormationPositionInfo(formationID);
  // Fixed positions give -1 here, so a kick-off player and a fixed place for the ball do not meet.
  const int32_t kickOffPlace = passStart ? GetPassStartPositionIndex(team, info) : -1;
  // At the very beginning they drop onto the pitch.
  const bool drops = half == Half::First && !Playing().gameRestarted && !f_fallen;
  const Characters& characters = GetCharacters(team);
  for (int32_t place = 0; place < static_cast<int32_t>(characters.size()); ++place) {
    Character& character = *characters[static_cast<size_t>(place)];
    Vector3 position;
    Define::FieldPosition fieldPosition;
    // A fixed place is taken as it is, in both halves; the formation's places below are turned to
    // the half.
    if (const TutorialCharacterPositionInfo* fixed = GetFixedFormationPosition(team, place)) {
      position = fixed->GetPosition();
      fieldPosition = fixed->fieldPosition;
    } else {
      if (place == kickOffPlace) {
        // The place depends on his radius, since characters differ in size. He is also selected,
        // which MoveFormation does not do.
        position = Formations::GetKickOffPosition(team, character.GetRadius());
        SelectFirstPassCharacter(team, &character);
      } else {
        position = Formations::GetPosition(team, info, place, formationID, Work().gameInfo->stageInfo()->ID);
      }
      // Kick-off and ordinary places go through the same turn, so neither branch above needs to
      // know the half.
      position = Formations::InHalf(position, half);
      fieldPosition = GetFieldPosition(team, info, place);
    }
    if (drops) {
      character.Hide();
      // The random part on top of 70 gives them different heights, so they do not all come down at
      // the same moment.
      position.y += 70 + static_cast<float>(Random::NextInt(30, 0));
    }
    character.SetPosition(position);
    // The first position gets the same value, including the added height when they drop.
    character.SetPositionFirst(position);
    character.SetRotation(Formations::GetRotation(team, half));
    character.SetFieldPosition(fieldPosition);
  }
}

// The same places as in SetFormation, but the characters move there. Fixed positions are not
// looked at, and -1 is not replaced by the team's formation, so the caller must give a real ID.
void Game::MoveFormation(Team team, Half half, bool kickoff, int32_t formationID) {
  const FormationPositionInfo* info = Data::GetFormationPositionInfo(formationID);
  const int32_t kickOffPlace = kickoff ? GetPassStartPositionIndex(team, info) : -1;
  const Characters& characters = GetCharacters(team);
  for (int32_t place = 0; place < static_cast<int32_t>(characters.size()); ++place) {
    Character& character = *characters[static_cast<size_t>(place)];
    const Vector3 position = place == kickOffPlace
                                 ? Formations::GetKickOffPosition(team, character.GetRadius())
                                 : Formations::GetPosition(team, info, place, formationID, Work().gameInfo->stageInfo()->ID);
    character.MovePosition(Formations::InHalf(position, half), {.time = FORMATION_MOVE_TIME});
    character.SetFieldPosition(GetFieldPosition(team, info, place));
  }
}

// Selects the kick-off player again, for instance after another formation was chosen. It does
// nothing unless a pass start is pending.
void Game::ResetFirstPassCharacter(Team team, int32_t formationID) {
  if (!f_restartField || !IsPassStartRuleEnabled()) return;
  if (formationID == -1) formationID = GetTeamParam(team)->teamEntity->formationID;
  const int32_t place = GetPassStartPositionIndex(team, Data::GetFormationPositionInfo(formationID));
  // If nobody can be found for the kick-off, the selection stays as it was.
  if (place >= 0) SelectFirstPassCharacter(team, GetCharacters(team)[static_cast<size_t>(place)].get());
}

// Bodies

void Game::SyncRigidbodyToFieldObject(bool synced) {
  EachCharacter([=](Character& character) { character.SyncToRigidBody(synced); });
  Playing().ball->SyncToRigidBody(synced);
}

void Game::CopyFieldObjectPositionToRigidBodyPosition() {
  EachFieldObject([](FieldObject& object) {
    RigidBody& body = object.GetRigidBody()->body();
    // Without this the body would keep its old speed and leave the place it is given on the next
    // line.
    body.ResetVelocity();
    body.position = object.GetPosition();
    body.SetRotation(object.GetRotation());
  });
}

void Game::ResetVelocityOfFieldObject() {
  EachFieldObject([](FieldObject& object) { object.ResetVelocity(); });
}

void Game::ResetVelocityOfOtherThanDynamicFieldObject() {
  EachFieldObject([](FieldObject& object) {
    // Dynamic bodies are moved by the physics and keep their speed; the others are stopped.
    if (object.GetRigidBody()->body().type != RigidBodyType::Dynamic) object.ResetVelocity();
  });
}

bool Game::IsVelocityUpdating() const {
  return AnyFieldObject([](const FieldObject& object) { return object.IsVelocityUpdating(); });
}

bool Game::IsShiftPositionUpdating() const {
  return AnyFieldObject([](const FieldObject& object) { return object.IsShiftPositionUpdating(); });
}

bool Game::IsCharacterMoving() const {
  // The ball is a field object too, so the number is checked: a rolling ball alone does not count
  // as a moving character.
  return AnyFieldObject([](const FieldObject& object) { return IsCharacterNo(object.no()) && object.IsPositionMoving(); });
}

bool Game::IsCharacterHitting() const {
  return std::ranges::any_of(Match().characters, [](const CharacterState& character) { return character.hitCharacter != NO_OBJECT; });
}

// A special shot that starts too close to whom it is to meet

void Game::CorrectShootBallPosition(const Vector3& centerPosition, float maxDistance) {
  Ball& ball = *Playing().ball;
  const Vector3 position = ball.GetPosition();
  const auto Square = [](float v) { return v * v; };
  const Vector3 offset = position - centerPosition;
  // Only a ball inside the circle, in the midst of a straight special shot, is moved. The distance
  // includes the height.
  if (offset.Length() >= maxDistance || !Playing().motionDirector ||
      !Playing().motionDirector->IsBallMotionPlaying(Define::BallMotionType::StraightToGoal)) {
    return;
  }
  // Position and flag are kept before the ways out below, so ResetCorrectShootBallPosition can put
  // the ball back even if it was not moved.
  f_correctedShootBallPosition = true;
  f_lastCorrectShootBallPosition = position;
  // The shot's line meets the circle in two points; the one nearer to the centre line counts.
  const Vector3& start = ball.state().positionShoot;
  const float length = std::hypot(position.x - start.x, position.z - start.z);
  // If the shot began right here it has no direction, and the next line would divide by zero.
  if (length == 0) return;
  const float wayX = (position.x - start.x) / length, wayZ = (position.z - start.z) / length;
  const float along = offset.x * wayX + offset.z * wayZ;
  // Solves for the distance along the line at which the circle is met. With an offset of 3 in z, a
  // way straight along z and a radius of 5, along is 3 and root is 9 - 9 + 25 = 25. That gives 5
  // for half, -8 for back and 2 for ahead.
  const float root = Square(along) - Square(offset.x) - Square(offset.z) + Square(maxDistance);
  if (root < 0) return;
  const float half = std::sqrt(root);
  const float back = -along - half, ahead = -along + half;
  // The centre line is z = 0. For a ball at z = 20 the points -8 and 2 lie at 12 and 22, so back
  // is taken; a tie takes ahead.
  const float way = std::abs(position.z + wayZ * back) < std::abs(position.z + wayZ * ahead) ? back : ahead;
  ball.SetPosition(position.x + wayX * way, position.y, position.z + wayZ * way);
}

void Game::ResetCorrectShootBallPosition(bool returnPositionOfBall) {
  if (!f_correctedShootBallPosition) return;
  // Without the return the ball stays at its corrected place and the correction is merely
  // forgotten. A second call does nothing, as the flag is gone.
  if (returnPositionOfBall) Playing().ball->SetPosition(f_lastCorrectShootBallPosition);
  f_correctedShootBallPosition = false;
}

}  // namespace Orvane
