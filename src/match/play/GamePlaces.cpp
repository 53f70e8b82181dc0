// Where everybody stands when play begins, and what moves there.
#include "match/play/GamePlaces.h"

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
#include "match/play/Game.h"
#include "match/play/GameChanges.h"
#include "match/play/GameView.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"

#include <algorithm>

namespace Orvane {

using engine::Vector3;

namespace {
constexpr int32_t FORMATION_MOVE_TIME = 30;
}

// Restarts

bool GamePlaces::IsPassStartRuleEnabled() const {
  // Not the match's own rules: a flick forbids passes for as long as it lasts.
  return f_fixedPositions == nullptr && !Work().gameInfo->stageInfo()->IsProhibitionEnabled(Define::Prohibition::Pass);
}

// NoFormation stops everything but leaves ball and characters where they are. The other types also
// put them back in place, and PassStart additionally gives the playing side a kick-off place.
void GamePlaces::ResetField(FieldResetType fieldResetType) {
  TurnState& turn = Match().turn;
  // GamePools::CanStartOhajikiMode reads turnChangeCount, so after a reset flick mode stays closed
  // until the turn has changed again.
  turn.playCount = turn.turnChangeCount = 0;
  // Cleared for all reset types and set again below only for a pass start, so
  // ResetFirstPassCharacter does nothing after the other kinds.
  restartField = false;
  f_game.GetItemGimmick()->ResetField();
  // They would push a keeper out of his place.
  f_game.GetGuardGimmick()->RemovePenguinGuard();
  f_game.view->HideTrailEffects();
  Playing().ball->SetMode(Ball::Mode::Normal);
  // Whoever has let his time pass with the ball at his foot took it out of the world, and on one of two devices it may be back.
  Playing().ball->body().simulated = true;
  // Speeds go before anybody is placed; otherwise a body still moving would drift away from its
  // new spot.
  ResetVelocityOfFieldObject();
  if (fieldResetType != FieldResetType::NoFormation) {
    const bool passStart = fieldResetType == FieldResetType::PassStart;
    SetBallPosition();
    // The -1 makes SetFormation take the formation of each side's own team entity. With Left
    // playing, only Left can get a kick-off place, even at a pass start.
    for (const Team team : {Team::Left, Team::Right}) SetFormation(team, GetHalf(), passStart && team == GetPlayingTeam(), -1);
    restartField = passStart && IsPassStartRuleEnabled();
  }
  Field& field = *Playing().field;
  field.ShakeGoal(FieldGoal::All, Field::GoalShakeType::None);
  field.SetPhysicsSimulateOfPenaltyArea(FieldPenaltyArea::All, false);
  // Must come after SetFormation, which reads it to decide on the drop; set any earlier, it would
  // cancel the drop at the start of the match. A NoFormation reset sets it too.
  f_fallen = true;
  f_game.view->UpdateKizunaSpurt();
  f_game.ResetSpecialMoveMotion();
  f_game.view->ResetCharacterPose(Team::None);
}

void GamePlaces::ResetFieldGoalAfter() {
  ResetField(f_game.formationResetAfterGoalEnabled ? FieldResetType::PassStart : FieldResetType::NoFormation);
}

void GamePlaces::SetBallPosition() {
  const Vector3 spot = f_fixedPositions == nullptr ? Vector3() : f_fixedPositions->GetBallPosition();
  Ball& ball = *Playing().ball;
  ball.SetPositionOffset({});
  // Only x and z come from the fixed position. The height is BALL_MODEL_RADIUS whatever y the data
  // holds, and without fixed positions the ball goes to x 0, z 0.
  ball.SetPosition(spot.x, BALL_MODEL_RADIUS, spot.z);
}

// Formations

int32_t GamePlaces::GetPassStartPositionIndex(Team team, const FormationPositionInfo* info) const {
  // Callers compare the answer with places counted from 0, so -1 matches nobody and all keep their
  // ordinary places.
  if (info == nullptr || !IsPassStartRuleEnabled()) return -1;
  // What only one of two devices knows yet does not count.
  const bool known = !Playing().networkPlayed || NetworkBattle::GetInstance().turnStartSynced;
  const auto changed = known ? ChangeOf(team).changed : std::nullopt;
  const Characters& characters = GetCharacters(team);
  // One bit per place, set where nobody can take the kick-off. The bits beyond the side's size
  // start set, so no place without a character is chosen: with 11 characters the mask begins as
  // 0xFFFFF800. The shift needs fewer than 32 characters.
  uint32_t unables = ~0u << characters.size();
  for (size_t place = 0; place < characters.size(); ++place) {
    // With a change pending, the place is judged by who will stand there, looked up by ID, and not
    // by who stands there now. An ID that finds nobody leaves the place allowed.
    const Character* occupant = changed ? SearchCharacter(team, (*changed)[place]) : characters[place].get();
    if (occupant != nullptr && occupant->IsUnableActionStateNextTurn()) unables |= 1u << place;
  }
  return Formations::GetKickOffPlace(*info, unables);
}

const TutorialCharacterPositionInfo* GamePlaces::GetFixedFormationPosition(Team team, int32_t index) const {
  if (f_fixedPositions == nullptr) return nullptr;
  const auto& list = f_fixedPositions->characterPositionInfoList;
  const int32_t characterID = GetCharacters(team)[static_cast<size_t>(index)]->GetID();
  const TutorialCharacterPositionInfo* info = f_fixedPositions->GetCharacterPositionInfo(characterID);
  if (info == nullptr) {
    // In a training whoever comes takes the next place.
    return IsTutorial() || static_cast<size_t>(index) >= list.size() ? nullptr : &list[static_cast<size_t>(index)];
  }
  // The data tells the sides apart as own and enemy, not as left and right, so the same entry fits
  // whichever side the own team plays on. An entry of the other owner gives null, and the
  // character falls back to his formation place.
  const auto owner = team == WorkArea::GetMyTeam() ? TeamParam::Owner::Myself : TeamParam::Owner::Enemy;
  return info->owner == +owner ? info : nullptr;
}

Define::FieldPosition GamePlaces::GetFieldPosition(Team team, const FormationPositionInfo* info, int32_t place) const {
  // Without a formation the character's own placement decides, so the position does not depend on
  // the place.
  if (info != nullptr) return info->GetFieldPosition(place);
  return GetCharacters(team)[static_cast<size_t>(place)]->GetCharacterEntity()->placementFieldPosition();
}

void GamePlaces::SelectFirstPassCharacter(Team team, Character* character) {
  Player* player = GetPlayer(team);
  if (player == nullptr) return;
  player->SetPassReceivedCharacter(character);
  player->SelectCharacter(character);
}

void GamePlaces::SetFormation(Team team, Half half, bool passStart, int32_t formationID) {
  if (formationID == -1) formationID = GetTeamParam(team)->teamEntity->formationID;
  const FormationPositionInfo* info = Data::GetFormationPositionInfo(formationID);
  const int32_t kickOffPlace = passStart ? GetPassStartPositionIndex(team, info) : -1;
  // At the very beginning they drop onto the pitch.
  const bool drops = half == Half::First && !Playing().gameRestarted && !f_fallen;
  const Characters& characters = GetCharacters(team);
  for (int32_t place = 0; place < static_cast<int32_t>(characters.size()); ++place) {
    Character& character = *characters[static_cast<size_t>(place)];
    Vector3 position;
    Define::FieldPosition fieldPosition;
    // A fixed place is used as it stands in either half: it skips InHalf, the kick-off place and
    // the selection of a first pass character.
    if (const TutorialCharacterPositionInfo* fixed = GetFixedFormationPosition(team, place)) {
      position = fixed->GetPosition();
      fieldPosition = fixed->fieldPosition;
    } else {
      if (place == kickOffPlace) {
        position = Formations::GetKickOffPosition(team, character.GetRadius());
        SelectFirstPassCharacter(team, &character);
      } else {
        position = Formations::GetPosition(team, info, place, formationID, Work().gameInfo->stageInfo()->ID);
      }
      position = Formations::InHalf(position, half);
      fieldPosition = GetFieldPosition(team, info, place);
    }
    if (drops) {
      character.Hide();
      // Added after InHalf, so only the height changes and x and z stay those of the formation.
      // The random part is drawn anew for each character.
      position.y += 70 + static_cast<float>(Random::NextInt(30, 0));
    }
    character.SetPosition(position);
    character.SetPositionFirst(position);
    character.SetRotation(Formations::GetRotation(team, half));
    character.SetFieldPosition(fieldPosition);
  }
}

// Unlike SetFormation, this moves the characters over time, ignores fixed places and selects
// nobody for the first pass; ResetFirstPassCharacter does that. The formationID is looked up as
// given, so -1 does not stand for the team's own formation here.
void GamePlaces::MoveFormation(Team team, Half half, bool kickoff, int32_t formationID) {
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

void GamePlaces::ResetFirstPassCharacter(Team team, int32_t formationID) {
  // The kick-off place can shift after the reset, when a change or another formation puts somebody
  // else there, so it is worked out again. A result of -1 leaves the selection as it was.
  if (!restartField || !IsPassStartRuleEnabled()) return;
  if (formationID == -1) formationID = GetTeamParam(team)->teamEntity->formationID;
  const int32_t place = GetPassStartPositionIndex(team, Data::GetFormationPositionInfo(formationID));
  if (place >= 0) SelectFirstPassCharacter(team, GetCharacters(team)[static_cast<size_t>(place)].get());
}

// Bodies

void GamePlaces::SyncRigidbodyToFieldObject(bool synced) {
  EachCharacter([=](Character& character) { character.SyncToRigidBody(synced); });
  Playing().ball->SyncToRigidBody(synced);
}

void GamePlaces::CopyFieldObjectPositionToRigidBodyPosition() {
  // The object is the master here: its body takes over position and rotation and loses its speed,
  // so it does not carry on from its old motion.
  EachFieldObject([](FieldObject& object) {
    RigidBody& body = object.body();
    body.ResetVelocity();
    body.position = object.GetPosition();
    body.SetRotation(object.GetRotation());
  });
}

void GamePlaces::ResetVelocityOfFieldObject() {
  EachFieldObject([](FieldObject& object) { object.ResetVelocity(); });
}

void GamePlaces::ResetVelocityOfOtherThanDynamicFieldObject() {
  EachFieldObject([](FieldObject& object) {
    // Dynamic bodies keep their speed, so whatever is moving freely goes on.
    if (object.body().type != RigidBodyType::Dynamic) object.ResetVelocity();
  });
}

void GamePlaces::SetTutorialPositionInfo(int32_t tutorialPositionID) {
  // Shares its pointer with SetTrainingPositionInfo, so the later call wins. Nobody moves until
  // the next placing, but IsPassStartRuleEnabled answers by it at once.
  f_fixedPositions = Data::GetTutorialPositionInfo(tutorialPositionID);
}
void GamePlaces::SetTrainingPositionInfo(int32_t stageID) { f_fixedPositions = Data::GetTrainingPositionInfo(stageID); }

}  // namespace Orvane
