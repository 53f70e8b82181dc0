/*
 * Runs the phases in which the ball rolls or flies, and decides tick by tick who meets it.
 * BallMove looks for special moves first, then for passes, then lets a running special dribble or
 * shot take effect, then checks the goal, and settles only once things are still. A meeting that
 * is found has already set the next phase or asked for a special move, so the tick ends there.
 * BallPass covers the flight of a pass and hands over to PHASE_BALL_MOVE when the ball lands. They
 * share the turn state of the match and the special moves held by the contests.
 */
#include "match/play/GameBallPlay.h"

#include "assets/SoundPlayers.h"
#include "framework/Mathf.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/BallSearches.h"
#include "match/core/Encounters.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GamePlaces.h"
#include "match/play/GamePools.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"

namespace Orvane {

using Define::ParamType;
using Define::Prohibition;
using engine::Vector3;

namespace {

/// The others wait for the next tick.
constexpr int32_t BLOW_OFF_NUM = 5;
// Measured in phase time. From this point BallMove takes the ball's velocity away on each tick
// that gets that far, unless the played character is dribbling.
constexpr int32_t ROLL_LIMIT_TIME = 600;
constexpr float DRIBBLE_STOP_SPEED = 2, PASS_RECEIVED_MARGIN = 0.5f;

// Degrees in the x/z plane, with the height ignored. From (0, 0, 0) to (0, 0, 1) it is Atan2(1,
// 0), which is 90.
float AngleOnGround(const Vector3& from, const Vector3& to) {
  return Mathf::Atan2(to.z - from.z, to.x - from.x) * Mathf::Rad2Deg;
}

}  // namespace

void GameBallPlay::BallMove() {
  MatchState& match = Match();
  const CharacterNo playedNo = match.turn.played;
  // Has to come before the searches: it clears f_ballStoleByDribble, which FindMeeting may set
  // again on this same tick.
  if (GetPhaseTime() == 0) BeginBallMove();
  // Zero means that no count is pending. A delay of 2 becomes 1 on the first tick and 0 on the
  // second, which adds the shot exactly once. Without a played character the delay still runs out,
  // but nothing is counted.
  if (shotCountAddDelay > 0 && --shotCountAddDelay == 0 && playedNo != NO_OBJECT) ++match.character(playedNo).shotCount;
  UpdateBallEnterEnemyGoal();
  UpdateBlowOffAnimation();
  if (MeetForSpecialMove() || MeetPass()) return;

  BlowOffByDribble();
  // A special shot does not use the ordinary slowing of the ball; MeetSpecialShoot updates its
  // deceleration instead.
  if (f_game.contests->GetSpecialMove(SpecialMoveType::Shoot) == nullptr) UpdateBallSrowing();
  else if (MeetSpecialShoot()) return;

  Character* played = ToCharacter(playedNo);
  // The settling below waits while the played character dribbles, so a dribble that has become
  // slow must be ended here. A body that is not Dynamic keeps its dribble, however slow it is.
  if (played != nullptr && played->IsDribble() && played->GetMoveSpeed() <= DRIBBLE_STOP_SPEED &&
      played->body().type == RigidBodyType::Dynamic) {
    played->StopDribble();
  }
  // Checked before the settling, so that a ball which comes to rest in the goal is still handed to
  // EnterGoal.
  if (Playing().field->IsGameGoalCheck(GetBall()->GetPosition(), GetPlayingTeam())) return EnterGoal();
  CheerAtPenaltyArea();
  // Between a wall and a character who stands firm, a ball bounces for ever.
  if (GetPhaseTime() >= ROLL_LIMIT_TIME && played != nullptr && !played->IsDribble()) GetBall()->ResetVelocity();
  // Everything has to be still on the same tick. One moving gimmick or running motion is enough to
  // keep the phase going.
  if (IsVelocityUpdating() || Playing().gimmick->IsMoving() || Playing().motionDirector->IsPlaying() || played == nullptr ||
      played->IsDribble() || IsCharacterMoving()) {
    return;
  }
  SettleBallMove();
}

void GameBallPlay::BeginBallMove() {
  EnableWorld(true);
  f_penaltyAreaCheerPlayed = f_ballMoved = f_ballStoleByDribble = false;
  Match().turn.tempHit = NO_OBJECT;
  for (const engine::Ref<Player>& player : f_game.players) player->ChangeScene(PlayerScene::Wait, false);
  // Motions that were gathered before this phase start together with the ball.
  if (Playing().motionDirector->GetNumOfMotions() > 0) Playing().motionDirector->Play();
}

void GameBallPlay::SettleBallMove() {
  f_game.view->DisableHitEffectOfCharacters();
  // After a special dribble only the move is dropped; the ball hook and the pass receiver stay as
  // they are. In the other case the ball is released, simulated again, and nobody counts as having
  // received it.
  if (Match().turn.dribbled != NO_OBJECT && f_game.contests->GetSpecialMove(SpecialMoveType::Dribble) != nullptr) {
    f_game.contests->SetSpecialMove(SpecialMoveType::Dribble, nullptr);
  } else {
    ResetBallHook();
    GetBall()->body().simulated = true;
    Match().side(Match().turn.activeTeam).passReceivedCharacter = NO_OBJECT;
  }
  // The position correction that follows can still push the ball, which must not get into a goal
  // that way.
  Playing().field->DisableBallInGoal(FieldGoal::All);
  // A delay left over would go on running down in a later BallMove and could count for whoever is
  // played then.
  shotCountAddDelay = 0;
  SetPhase(PHASE_POSITION_CORRECT);
}

GameBallPlay::Meeting GameBallPlay::FindMeeting(CharacterNo shooter) {
  MatchState& match = Match();
  // Only the first tick of the phase gets here, so later ticks leave the stolen flag as it was
  // found.
  if (GetPhaseTime() == 0) {
    const CharacterNo blocker = Encounters::SearchCharacterUsableDribbleOrBlockByDribbleShot(match);
    f_ballStoleByDribble |= blocker != NO_OBJECT;
    if (blocker != NO_OBJECT) return {blocker, SpecialMoveType::Block};
  }
  if (const CharacterNo blocker = Rules::SearchUsableDribbleBlock(match, true); blocker != NO_OBJECT)
    return {blocker, SpecialMoveType::Block};
  // Overwritten on each tick that gets here, also with NO_OBJECT. The one hit is remembered in
  // tempHit, but it is the played character who gets to choose.
  match.turn.tempHit = Encounters::SearchHitCharacterByDribbleShot(match);
  if (match.turn.tempHit != NO_OBJECT) return {match.turn.played, SpecialMoveType::Dribble};
  Meeting meeting;
  // The search fills in the type through its reference. Only this last way of meeting stops the
  // bodies; the returns above leave their velocities alone.
  meeting.character = Rules::SearchUsableDribbleOrBlock(match, meeting.type, shooter);
  if (meeting.character != NO_OBJECT) f_game.places->ResetVelocityOfFieldObject();
  return meeting;
}

/// Lets a plain shot or dribble meet whoever can use a special move.
bool GameBallPlay::MeetForSpecialMove() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  // Nobody is asked while the ball is in the air. A special shot is met in MeetSpecialShoot
  // instead.
  if (Rules::IsBallJumping(match) || f_game.contests->GetSpecialMove(SpecialMoveType::Shoot) != nullptr || IsDribbleUsed())
    return false;
  // Searched first because FindMeeting needs it, but a block or dribble that is found there goes
  // before the shot.
  const CharacterNo shooter = Rules::SearchUsableShoot(match, true);
  if (const auto [met, type] = FindMeeting(shooter); met != NO_OBJECT) {
    const bool block = type == SpecialMoveType::Block;
    // A played character who is not dribbling, but is in range to use a special dribble, is
    // entered as the dribbler before the block is asked for.
    if (block && !match.character(turn.played).dribbling && Encounters::IsSpecialMoveDribbleUsableRange(match, turn.played))
      turn.dribbled = turn.played;
    ToCharacter(met)->ShowEffectRange(block ? EffectRangeType::Block : EffectRangeType::Dribble);
    f_game.contests->AskForSpecialMove(met, block ? PlayerScene::Block : PlayerScene::Dribble);
    return true;
  }
  if (shooter == NO_OBJECT) return false;
  match.ball.specialMoveUsables = {};
  GetBall()->ShowEffectRange(EffectRangeType::Shoot, *ToCharacter(shooter));
  f_game.contests->AskForSpecialMove(shooter, PlayerScene::Shoot);
  return true;
}

/// Puts the ball at the character's feet, and both stand.
void GameBallPlay::HoldBallAt(CharacterNo no) {
  // The velocities are cleared and the flight of the ball is ended before both bodies become
  // Static. The ball is placed last, measured from where the character now stands.
  RigidBody &character = *Match().BodyOf(no), &ball = *Match().BodyOf(BALL_NO);
  character.ResetVelocity();
  ball.ResetVelocity();
  ball.isJumping = false;
  ball.throwInCount = 0;
  character.type = ball.type = RigidBodyType::Static;
  GetBall()->SetPosition(GetBall()->CalcClosestPositionToCharacter(*ToCharacter(no), PASS_RECEIVED_MARGIN));
  // Drops a pending shot count. If a flick with a delay of 2 reaches a team-mate on its first
  // tick, BallMove has brought it to 1 and this makes it 0, so the pass is not counted as a shot.
  shotCountAddDelay = 0;
}

/// A defender takes the ball, or a team-mate receives it.
bool GameBallPlay::MeetPass() {
  if (f_game.contests->passComboPlayed || f_game.contests->specialMovePlayed) return false;
  MatchState& match = Match();
  TurnState& turn = match.turn;
  // The defender is looked for first, so it wins when a team-mate could receive the ball on the
  // same tick.
  if (const CharacterNo cutter = Encounters::SearchCharacterUsablePassCut(match); cutter != NO_OBJECT) {
    turn.selected = cutter;
    HoldBallAt(cutter);
    SetPhase(PHASE_PASS_CUT);
    return true;
  }

  const auto canShoot = [&](CharacterNo no) { return Rules::CanUseSpecialMove(match, no, SpecialMoveType::Shoot); };
  CharacterNo receiver = Encounters::SearchCharacterSucceeded(match, false);
  if (receiver == NO_OBJECT) return false;
  // Somebody who can shoot is kept. Otherwise the second search may name a better receiver, and if
  // it finds nobody the first one stays.
  if (!canShoot(receiver)) {
    const CharacterNo free = Encounters::SearchCharacterSucceeded(match, true);
    if (free != NO_OBJECT) receiver = free;
  }
  const bool combo = !IsProhibition(Prohibition::PassCombo) && canShoot(receiver);
  // These three conditions hold back a plain pass only. Where Pass is prohibited but PassCombo is
  // not, a receiver who can shoot still gets the ball.
  if (!combo && (IsProhibition(Prohibition::Pass) || turn.dribbled != NO_OBJECT || Rules::IsBallKept(match, receiver)))
    return false;
  if (combo) {
    Character* character = ToCharacter(receiver);
    GetBall()->ShowEffectRange(EffectRangeType::Shoot, *character);
    // Here turn.selected is still the character from before the pass; the receiver is entered
    // further down.
    if (turn.selected != NO_OBJECT && match.character(turn.selected).dribbling)
      character->UpdateSpecialMoveKizunaSpurt(ToCharacter(turn.selected));
    EnableWorld(false);
    turn.freeBall = false;
    Encounters::SetBallKeptTeamToggle(match, GetPlayingTeam(), true);
    // Runs before HoldBallAt moves the ball, so it is given the place where the ball was met.
    GetBall()->SetPositionShoot(GetBall()->GetPosition());
    f_game.contests->playerScene = PlayerScene::PassCombo;
  }
  turn.passed = match.side(turn.activeTeam).selectedCharacter;
  // A passer who is also the dribbler is not remembered. Passer 3 with nobody dribbling gives 3
  // and a turn of 1; passer 3 who is the dribbler gives NO_OBJECT and 0. Only a combo can bring
  // the second case, as a plain pass is refused while somebody is entered as dribbler.
  turn.previousPassed = turn.passed == turn.dribbled ? CharacterNo{NO_OBJECT} : turn.passed;
  turn.previousPassedTurn = turn.previousPassed == NO_OBJECT ? 0 : 1;
  turn.selected = receiver;
  HoldBallAt(receiver);
  SetPhase(combo ? PHASE_SPECIAL_MOVE_SELECT : PHASE_PASS);
  return true;
}

/// A dribbler with a special move runs over whoever stands in its way.
void GameBallPlay::BlowOffByDribble() {
  const MovePtr specialMove = f_game.contests->GetSpecialMove(SpecialMoveType::Dribble);
  Character* dribbler = ToCharacter(Match().turn.dribbled);
  if (specialMove == nullptr || dribbler == nullptr || !Playing().characterBlowoffEnabled) return;
  const float range = Match().defines->ToHundredth(ParamType::BlowOffRangeDribble);
  // Each round searches anew after the last one found has been struck, and the loop ends early
  // when nobody is left in range.
  for (int32_t i = 0; i < BLOW_OFF_NUM; ++i) {
    Character* hit = ToCharacter(Encounters::GetFeildPlayerBlowOffByCharacter(Match(), range, dribbler->no()));
    if (hit == nullptr) return;
    f_game.pools->StrikeBySpecialMove(*dribbler, *hit, *specialMove, {.position = &dribbler->GetPosition()}, true);
  }
}

/// Blocked, caught, or shot on.
bool GameBallPlay::MeetSpecialShoot() {
  MatchState& match = Match();
  Encounters::SearchCharacterNearestBallCanUseSpecialMove(match);
  UpdateDecelerationByMovement();
  // Until a special move is being played, the search for a blocker is told that it faces a shot.
  const SpecialMoveType played =
      f_game.contests->playSpecialMove == nullptr ? SpecialMoveType::Shoot : f_game.contests->playSpecialMove->info->type;
  // The motions stop before anybody is asked, so that the shot does not run on during the choice.
  // It returns true so that callers can report the meeting in one line.
  const auto ask = [this](CharacterNo no, PlayerScene scene) {
    Playing().motionDirector->Stop();
    f_game.contests->AskForSpecialMove(no, scene);
    return true;
  };
  // The order decides who is asked: a blocker goes before the keeper, and both go before a
  // team-mate who could chain the shot.
  if (const CharacterNo blocker = Encounters::SearchCharacterUsableShootBlock(match, played); blocker != NO_OBJECT) {
    ToCharacter(blocker)->ShowEffectRange(EffectRangeType::Block);
    return ask(blocker, PlayerScene::Block);
  }
  if (const CharacterNo keeper = Encounters::SearchCharacterUsableBallCatch(match); keeper != NO_OBJECT) {
    ToCharacter(keeper)->ShowEffectRange(EffectRangeType::Keeper);
    return ask(keeper, PlayerScene::Catch);
  }
  Encounters::AddShootChainActableCharacter(match, f_game.contests->GetSpecialMove(SpecialMoveType::Keeper) != nullptr);
  if (const CharacterNo shooter = Encounters::SearchCharacterUsableShootChain(match); shooter != NO_OBJECT) {
    GetBall()->ShowEffectRange(EffectRangeType::Shoot, *ToCharacter(shooter));
    match.turn.freeBall = false;
    return ask(shooter, PlayerScene::ShootChain);
  }
  BlowOffByShoot();
  return false;
}

void GameBallPlay::BlowOffByShoot() {
  // Not checked for null, because BallMove gets to MeetSpecialShoot only while a special shot is
  // set. Another caller would have to ensure the same.
  const MovePtr specialMove = f_game.contests->GetSpecialMove(SpecialMoveType::Shoot);
  Character* shooter = ToCharacter(Match().turn.shooted);
  if (shooter == nullptr || !Playing().characterBlowoffEnabled) return;
  const float range = Match().defines->ToHundredth(ParamType::BlowOffRangeShoot);
  for (int32_t i = 0; i < BLOW_OFF_NUM; ++i) {
    Character* hit = ToCharacter(Encounters::GetFeildPlayerBlowOffByBall(Match(), range));
    if (hit == nullptr) return;
    f_game.pools->StrikeBySpecialMove(*shooter, *hit, *specialMove, {.angle = CalcShotBlowOffAngle(*hit)});
  }
}

float GameBallPlay::CalcShotBlowOffAngle(const Character& character) const {
  const Vector3& ball = GetBall()->GetPosition();
  // Turns a right angle away from the line between goal and ball, to a side chosen by the
  // character's own angle. With the goal at x -10 and the ball at 0, the line has angle 0. A
  // character at x -5, z -1 has about 11, which is more, and gets 90; at z 1 it has about -11 and
  // gets -90.
  const float way = AngleOnGround(GetAttackedGoalPosition(), ball);
  return way < AngleOnGround(character.GetPosition(), ball) ? way + 90 : way - 90;
}

void GameBallPlay::EnterGoal() {
  speedWhenBallEntersGoal = GetBall()->GetSpeed();
  // A special shot succeeds here only while its motions are still playing. The motion towards the
  // goal is removed first, and the power is recalculated at most once and not in counter shoot
  // mode.
  if (const MovePtr& shoot = f_game.contests->GetSpecialMove(SpecialMoveType::Shoot);
      shoot != nullptr && Playing().motionDirector->IsPlaying()) {
    Playing().motionDirector->RemoveBallMotion(Define::BallMotionType::StraightToGoal);
    f_game.OnSpecialMoveSucceeded(ToCharacter(Match().turn.shooted), shoot->info);
    GameContests& contests = *f_game.contests;
    if (!contests.GetSpecialMovePower(SpecialMoveType::Shoot).counterShootMode && !contests.realculatedShootPower)
      contests.RecalculateShootPower();
  }
  SetPhase(PHASE_GOAL);
}

/// Once for each time that the ball comes in.
void GameBallPlay::CheerAtPenaltyArea() {
  const FieldPenaltyArea area = Playing().field->GetPenaltyArea(GetNotPlayingTeam());
  // Kept from one ball move to the next, unlike f_penaltyAreaCheerPlayed. A ball that already lay
  // inside when the move began therefore uses up the cheer of this move without a sound.
  bool& inside = f_penaltyAreaInBalls[static_cast<size_t>(+area)];
  if (!Playing().field->IsInPenaltyArea(GetBall()->GetPosition(), area)) {
    inside = false;
  } else if (!f_penaltyAreaCheerPlayed) {
    f_penaltyAreaCheerPlayed = true;
    if (!inside) SOUND::SE().PLAY(Define::SE::Cheer);
    inside = true;
  }
}

/// The ball flies from the passer to where the arrow pointed.
void GameBallPlay::BallPass() {
  // The jump has to begin before the check below, which would otherwise take the ball as landed on
  // the first tick.
  if (GetPhaseTime() == 0) BeginBallPass();
  UpdateBallSrowing();
  MatchState& match = Match();
  // Whoever stands where it first comes down can have it.
  if (Rules::IsBallJumping(match)) return;
  // It has reached whoever it was meant for, even if it comes so fast that it bounces off before anybody looks again.
  const CharacterNo receiver = match.side(match.turn.activeTeam).passReceivedCharacter;
  if (receiver != NO_OBJECT && Rules::IsPassSucceeded(match, receiver)) match.ball.AddHitList(receiver);
  // Ends the Kinematic2 flight that BeginBallPass started. Who receives the ball is decided later,
  // in BallMove.
  GetBall()->body().type = RigidBodyType::Dynamic;
  SetPhase(PHASE_BALL_MOVE);
}

void GameBallPlay::BeginBallPass() {
  Player& player = *GetActivePlayer();
  Character& passer = *player.GetSelectedCharacter();
  ArrowPass& arrow = *Playing().arrowPass;
  Ball& ball = *GetBall();
  f_game.view->SetViewMode(ViewMode::Figure, false);
  Hud().Track({ToCharacter(Match().turn.played), &ball});
  passer.LookAtFieldObject(ball);
  // A failed pass is still played, but towards nobody: player and arrow both forget the receiver,
  // while the landing point is still taken from the arrow.
  if (player.GetParam()->passFailed) {
    player.SetPassReceivedCharacter(nullptr);
    arrow.SetPassReceivedCharacter(nullptr);
    passer.PlayEffect(CharacterEffectType::Miss);
  }
  const bool keeper = IsKeeper(passer);
  const Vector3 force = keeper ? passer.CalcVelocityAfterThrow() : passer.CalcVelocityAfterPass(arrow.CalcForceMax());
  // A passer without any recoil keeps the body type it had.
  if (force != Vector3()) {
    passer.body().type = RigidBodyType::Dynamic;
    passer.GetRigidBody()->AddForce(force);
  }
  SOUND::SE().PLAY(Define::SE::Turn);
  ball.body().type = RigidBodyType::Kinematic2;
  ball.HideGuideEffect();
  Physics::JumpToPosition(Match(), ball.GetRigidBody()->no(), arrow.CalcPassPosition(), true, true);
}

}  // namespace Orvane
