/*
 * Carries the ball through a turn: whom it is free for, how it rolls, how a keeper slows it, and
 * how a dribble or a special shot moves it. The numbers lie in the shared match state, and the
 * rules are asked of helpers such as Encounters and Reaches, while the code here passes the
 * results on to bodies, motions, display and sound. The update methods keep flags and a last
 * distance between calls, so that one-time effects and gradual losses come out right. A dribble
 * has to be started before its clean-up, which reads the dribbler from the turn; likewise, a
 * corrected ball position is kept until it is reset.
 */
#include "match/play/GameBallPlay.h"

#include "assets/SoundPlayers.h"
#include "figures/CharacterFigure.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/BallSearches.h"
#include "match/core/Encounters.h"
#include "match/core/PitchAreas.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/BalloonEffects.h"
#include "match/show/CollisionEffects.h"
#include "match/show/PlayEffect.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using Define::ParamType;

namespace {

constexpr float KEEPER_JUMP_POWER = 5;
/// Forces of a shot.
constexpr float STRONG_SHOT = 30, HARDEST_SHOT = 80;

}  // namespace

void GameBallPlay::EnableWorld(bool enabled) {
  ZqDynamicWorld* world = Playing().field->GetDynamicWorld();
  enabled ? world->Enable() : world->Disable();
}

// Who holds the ball

void GameBallPlay::UpdateFreeBallStatus() { Encounters::UpdateFreeBallStatus(Match()); }
void GameBallPlay::UpdateEndPlay(Team team) { Encounters::UpdateEndPlay(Match(), team); }

// Asked anew at each call, since guarding can change: a guarded goal is closed to the ball, an
// unguarded one is open. Only the goal setting of the side not in turn is touched.
void GameBallPlay::UpdateBallEnterEnemyGoal() {
  const Team team = GetNotPlayingTeam();
  Encounters::IsGoalGuarded(Match()) ? Playing().field->DisableBallInGoal(team) : Playing().field->EnableBallInGoal(team);
}

bool GameBallPlay::IsUnableActionTeam(Team team) const {
  const Player* player = GetPlayer(team);
  // A side without a player counts as one whose first pass is not enabled.
  return Encounters::IsUnableActionTeam(Match(), team, player != nullptr && player->GetParam()->firstPassEnabled);
}

void GameBallPlay::SetEndPlayOfCharacter(Team team, bool ended, const Character* excludedCharacter) {
  // Whoever stands first is never touched.
  for (int32_t i = 1; i < Match().side(team).characterNum; ++i) {
    Character* character = ToCharacter(Turns::ToNo(team, i));
    // Empty slots are passed over. With null as the excluded character nobody is spared, except
    // the first one, whom the loop leaves out.
    if (character != nullptr && character != excludedCharacter) character->EndPlay(ended);
  }
}

// Partners in an override move spend their own action and special move along with it. A null move
// or one of another category changes nobody, and a partner who cannot be found on the character's
// side is skipped.
void GameBallPlay::EndPlayOverridePartnerCharacters(Character* character, const Move* specialMove) {
  if (specialMove == nullptr || specialMove->info->category != Define::SpecialMoveCategory::Override) return;
  for (const std::shared_ptr<CharacterEntity>& entity : specialMove->SearchOverridePartnerCharacters()) {
    Character* partner = entity == nullptr ? nullptr : SearchCharacter(character->GetTeam(), entity->ID());
    if (partner == nullptr) continue;
    partner->EndPlay(true);
    partner->SetSpecialMoveUsed(true);
  }
}

// The ball rolls

void GameBallPlay::PrepareBallMove() {
  Hud().Track();
  f_game.view->SetVisibleOfCharacterGuidEffect(GetPlayingTeam(), false, false);
  // The phase is set before the ball is moved, because BallMove may itself lead on to another
  // phase. The check after it then leaves that phase alone: its time is not overwritten, and
  // neither sound nor collision effect is played.
  SetPhase(PHASE_BALL_MOVE);
  BallMove();
  if (GetPhase() != PHASE_BALL_MOVE) return;
  SetPhaseTime(1);
  const Character* selected = GetActivePlayer()->GetSelectedCharacter();
  if (selected == nullptr) return;
  const float force = Playing().arrowShot->GetForce(true).Length();
  if (force >= STRONG_SHOT) SOUND::SE().PLAY(Define::SE::Turn);
  // A force of 20 gives the small effect without the sound, 50 the medium one and 80 already the
  // large one, both with the sound.
  const CollisionEffectSize size = force < STRONG_SHOT    ? CollisionEffectSize::Small
                                   : force < HARDEST_SHOT ? CollisionEffectSize::Medium
                                                          : CollisionEffectSize::Large;
  PlayEffect<ShotCollisionEffect>(size, selected->GetPosition(), selected->GetRotation());
}

void GameBallPlay::UpdateBlowOffAnimation() {
  MotionDirector& director = *Playing().motionDirector;
  if (!director.IsPlaying()) return;
  int32_t ended = 0;
  EachCharacter([&](const Character& character) {
    const CharacterMotion* motion = director.GetCharacterMotion(Define::CharacterMotionType::BlowOff, &character);
    ended += motion != nullptr && motion->exited ? 1 : 0;
  });
  // The director stops only when the exited blow-off motions make up all the motions it holds.
  // With three motions of which two have exited it runs on, and so it does while a motion of
  // another type is among them.
  if (ended == director.GetNumOfMotions()) director.Stop();
}

/// A keeper takes the speed out of each shot that comes into its area.
void GameBallPlay::UpdateBallSrowing() {
  MatchState& match = Match();
  const Team team = GetNotPlayingTeam();
  const CharacterNo no = Rules::GetGoalKeeper(match, team);
  if (no == NO_OBJECT) return;
  Ball& ball = *GetBall();
  // The first call that finds the ball moving opens a new roll and allows the keeper's reaction
  // once more. While f_ballMoved stays set, later calls leave that permission as it is.
  if (!f_ballMoved && ball.IsVelocityUpdating()) {
    f_ballSlowingAnimationPlayed = false;
    f_ballMoved = true;
  }
  Character& keeper = *ToCharacter(no);
  if (keeper.IsUnableActionState() || !Playing().field->IsInPenaltyArea(ball, FieldPenaltyArea::All) ||
      !Reaches::IsInRangeOfBallSlowDown(match, no)) {
    return;
  }
  // The speed is cut at every call while the ball stays in reach, so the slowing adds up: a rate
  // of 0.9 leaves 0.81 after two calls. Everything below the next check happens once a roll.
  ball.body().MulVelocity(keeper.SearchBallSpeedDownRate());
  if (f_ballSlowingAnimationPlayed) return;
  // Both flags are set together. Were f_ballMoved left unset, the next call with a moving ball
  // would clear the other flag, and the keeper would pay GP a second time.
  f_ballSlowingAnimationPlayed = f_ballMoved = true;
  keeper.FlashEffectRangeOfBallSlowDown();
  keeper.Jump(KEEPER_JUMP_POWER);
  keeper.LookAtFieldObject(ball);
  CharacterParam& param = keeper.state().param;
  param.Set(CharacterParam::ValueType::GP, param.GP() - (*match.defines)[ParamType::NormalShotBlockByGKUsableGP]);
  Hud().OnGPChanged(keeper, team == WorkArea::GetMyTeam());
  // The keeper pays with GP, while the points go to the side opposite the keeper.
  TeamPoints& points = match.side(Turns::Opponent(team)).points;
  points.SetAddOhajikiPoint(points.addOhajikiPoint() + (*match.defines)[ParamType::OKPRecoveryValueOfShotBlock]);
  PlayEffect<KeeperBalloonEffect>(KeeperBalloonEffect::BalloonType::Normal, &keeper);
  if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->EventKeeperShotBlocked(&keeper);
  SOUND::SE().PLAY(Define::SE::BallCatch);
}

/// A special shot grows weaker on its way.
void GameBallPlay::UpdateDecelerationByMovement() {
  const float distance = GetBall()->GetDistanceFromPositionShoot();
  SpecialMovePower& shoot = f_game.contests->GetSpecialMovePower(SpecialMoveType::Shoot);
  // Only the stretch since the last call is added, scaled to a whole number: from 4 to 4.5 it is
  // 0.5 times the scale. Adding the full distance each time would count the early part of the way
  // again and again.
  shoot.moveDistance +=
      Mathf::RoundToInt((distance - f_lastPowerDownDistance) * SpecialMovePower::FIXED_SCALE_MOVE_DISTANCE);
  f_lastPowerDownDistance = distance;
  Hud().OnShootPowerChanged(Match().character(Match().turn.shooted).team, false);
}

// Dribbles

bool GameBallPlay::IsDribbleUsed() const {
  // A dribble already entered as the contest's move counts, and so does one merely selected by a
  // character of either side. Slots with ID -1 are empty and are left out.
  if (f_game.contests->GetSpecialMove(SpecialMoveType::Dribble) != nullptr) return true;
  return std::ranges::any_of(Match().characters, [](const CharacterState& character) {
    return character.ID != -1 && character.specialMoveSelecteds[SpecialMoveType::Dribble];
  });
}

void GameBallPlay::StartDribble(Character* dribbleCharacter, DribbleType dribbleType) {
  // Kept for the end of the dribble, when CleanupMotionDirectorOfDribble finds the dribbler
  // through it.
  Match().turn.dribbled = ToNo(dribbleCharacter);
  dribbleCharacter->LookAtMoveDirection();
  dribbleCharacter->body().type = RigidBodyType::Dynamic;
  dribbleCharacter->SetPose(+CharacterFigure::PoseTypeInGame::Run, false);
  dribbleCharacter->Dribble(GetBall(), dribbleType);
  Hud().Track({dribbleCharacter});
  // Its way into the other side's area is watched: there the dribble may end in a shot.
  Field& field = *Playing().field;
  // All areas are switched off first, so that no area from before stays active beside the one
  // switched on next.
  field.SetPhysicsSimulateOfPenaltyArea(FieldPenaltyArea::All, false);
  const Team others = Turns::Opponent(dribbleCharacter->GetTeam());
  field.SetPhysicsSimulateOfPenaltyArea(field.GetPenaltyArea(others), true);
  const MatchState& match = Match();
  // The announcement needs an opponent other than the keeper who has the ball within keeping
  // range, and a dribble of the normal type.
  const CharacterNo robbed = Turns::FindFirst(match, others, [&](CharacterNo no) {
    return !IsKeeper(match.character(no)) && Reaches::IsInRangeOfBallKeep(match, no);
  });
  if (dribbleType == DribbleType::Normal && robbed != NO_OBJECT) Hud().Say(Define::AnnouncerVoice::DribbleTakeOverBall);
}

void GameBallPlay::CancelDribble(Ball* ball, bool cameraTracking, RigidBodyType rigidBodyType) {
  if (ball != nullptr) CancelDribble(ball->GetHoldingBallCharacter(), cameraTracking, rigidBodyType);
}

void GameBallPlay::CancelDribble(Character* character, bool cameraTracking, RigidBodyType rigidBodyType) {
  // Whoever does not hold the ball is left as is, so a second call after the ball has been let go
  // does nothing.
  if (character == nullptr || !character->IsHoldingBall()) return;
  character->CancelDribble();
  CharacterMotion* motion = Playing().motionDirector->GetCharacterMotion(Define::CharacterMotionType::MoveStraight, character);
  if (motion != nullptr) {
    motion->Exit();
    CleanupMotionDirectorOfDribble(*motion, cameraTracking, rigidBodyType);
  }
  // Cleared even when no straight motion was found, so that the active side has no receiver left
  // over from a pass.
  Match().side(Match().turn.activeTeam).passReceivedCharacter = NO_OBJECT;
}

void GameBallPlay::SetCharacterShiftInterpolation(Team team, bool enabled) {
  for (int32_t i = 0; i < Match().side(team).characterNum; ++i) {
    if (RigidBody* body = Match().BodyOf(Turns::ToNo(team, i))) body->shiftInterpolation = enabled;
  }
}

void GameBallPlay::CleanupMotionDirectorOfDribble(const CharacterMotion& characterMotion, bool cameraTracking,
                                                  RigidBodyType rigidBodyType) {
  Character* dribbler = ToCharacter(Match().turn.dribbled);
  Playing().motionDirector->RemoveCharacterMotion(&characterMotion);
  if (dribbler != nullptr) {
    // The order matters: the whole side is switched on first, the dribbler included, and then the
    // dribbler alone is switched off again.
    SetCharacterShiftInterpolation(dribbler->GetTeam(), true);
    RigidBody& body = dribbler->body();
    body.type = rigidBodyType;
    body.shiftInterpolation = false;
  }
  ResetBallHook();
  RigidBody& ball = GetBall()->body();
  // The ball gets the same body type as the dribbler and returns to its own collision group.
  ball.type = rigidBodyType;
  ball.groupNo = BodyGroups::BALL;
  if (cameraTracking) Hud().Track();
}

// A special shot that starts too close to whom it is to meet

void GameBallPlay::CorrectShootBallPosition(const Vector3& centerPosition, float maxDistance) {
  Ball& ball = *Playing().ball;
  const Vector3 position = ball.GetPosition();
  const auto Square = [](float v) { return v * v; };
  const Vector3 offset = position - centerPosition;
  // Only a ball closer than maxDistance and on a straight special shot is moved; one exactly at
  // that distance stays.
  if (offset.Length() >= maxDistance || !Playing().motionDirector ||
      !Playing().motionDirector->IsBallMotionPlaying(Define::BallMotionType::StraightToGoal)) {
    return;
  }
  f_correctedShootBallPosition = true;
  // The place is kept before anything is moved, so that ResetCorrectShootBallPosition can put the
  // ball back.
  f_lastCorrectShootBallPosition = position;
  // The shot's line meets the circle in two points; the one nearer to the centre line counts.
  const Vector3& start = ball.state().positionShoot;
  const float length = std::hypot(position.x - start.x, position.z - start.z);
  // A ball still at its starting point has no direction, and dividing by this length would fail.
  if (length == 0) return;
  const float wayX = (position.x - start.x) / length, wayZ = (position.z - start.z) / length;
  // Solves for the steps along the way that end on the circle. With the centre at z 10, radius 5,
  // and a ball at z 8 shot from z 0 along the same x, along is -2 and root is 25, so back is -3
  // and ahead is 7.
  const float along = offset.x * wayX + offset.z * wayZ;
  const float root = Square(along) - Square(offset.x) - Square(offset.z) + Square(maxDistance);
  if (root < 0) return;
  const float half = std::sqrt(root);
  const float back = -along - half, ahead = -along + half;
  // Goes on with that example: the points lie at z 5 and z 15, so back wins and the ball is set to
  // z 5. At equal distances ahead is taken. The height stays unchanged.
  const float way = std::abs(position.z + wayZ * back) < std::abs(position.z + wayZ * ahead) ? back : ahead;
  ball.SetPosition(position.x + wayX * way, position.y, position.z + wayZ * way);
}

void GameBallPlay::ResetCorrectShootBallPosition(bool returnPositionOfBall) {
  // Without a correction in force the kept position is stale, and the ball must not be moved to
  // it.
  if (!f_correctedShootBallPosition) return;
  if (returnPositionOfBall) Playing().ball->SetPosition(f_lastCorrectShootBallPosition);
  f_correctedShootBallPosition = false;
}

// As it has to be before somebody acts

void GameBallPlay::ResetFieldObject() {
  EachCharacter([](Character& character) { character.ResetReflectCount(); });
  Ball& ball = *Playing().ball;
  ball.ResetHitPenguin();
  ball.ResetReflectCount();
  ball.ResetHitInfo();
  ball.ResetCaught();
  ball.SetPass(true);
  Playing().field->GetDynamicWorld()->ResetReduceCountAll();
  Playing().field->ResetFieldObjectFirstHitRigidBodyType();
}

void GameBallPlay::ResetBallHook() {
  // Running dribbles are cancelled before the hook is taken off, and this is done for the
  // characters of both sides.
  EachCharacter([](Character& character) {
    if (character.IsDribble()) character.CancelDribble();
    character.HookBall(nullptr);
  });
}

void GameBallPlay::ResetBallInGoal() {
  // Opening all goals comes first; the other way round it would undo the closing for the side in
  // turn.
  Playing().field->EnableBallInGoal(FieldGoal::All);
  Playing().field->DisableBallInGoal(GetPlayingTeam());
}

}  // namespace Orvane
