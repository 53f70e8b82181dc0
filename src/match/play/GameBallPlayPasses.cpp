/*
 * Brings the match from a received pass, a cut pass or a finished contest to the next decision.
 * Pass, PassCut and BlowoffEndWait wait until their effects or falls are over and the ball rests,
 * and then all lead to PositionCorrect. That one parts the bodies, synchronises their places and
 * chooses between PassCourseSearch and EffectEndWait. Each phase does its setup at phase time zero
 * and waits on later ticks. Whether the side goes on depends mainly on the pass receiver that the
 * earlier phases leave with the player.
 */
#include "match/play/GameBallPlay.h"

#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/core/Encounters.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameContests.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/ZqDynamicWorld.h"

namespace Orvane {

namespace {

constexpr float JUMP_POWER = 5;
// Counts from the start of the phase, or in PositionCorrect from where the phase time was last set
// back.
constexpr int32_t BALL_REST_LIMIT_TIME = 300;

/// Between a wall and somebody who stands firm a ball would roll for ever.
void StopAtLast(Ball& ball, int32_t phaseTime) {
  if (phaseTime >= BALL_REST_LIMIT_TIME) ball.ResetVelocity();
}
bool Rests(const GameSituation& game, int32_t phaseTime) {
  // More than a question, since it also stops a ball that has rolled too long. Callers put it last
  // in their conditions, so the ball is left alone while an effect or jump still holds them up.
  StopAtLast(*game.GetBall(), phaseTime);
  return !game.IsVelocityUpdating();
}

}  // namespace

/// A team-mate has the ball.
void GameBallPlay::Pass() {
  MatchState& match = Match();
  Character& receiver = *GetSelectedCharacter();
  if (GetPhaseTime() == 0) {
    match.turn.freeBall = false;
    Encounters::SetBallKeptTeamToggle(match, GetPlayingTeam(), true);
    receiver.Jump(JUMP_POWER);
    receiver.LookAtFieldObject(*GetBall());
    f_game.OnPassSucceeded();
    Player& player = f_game.contests->ActivatePlayer(GetPlayingTeam(), &receiver);
    player.ChangeScene(PlayerScene::Pass, false);
    // Nice is for a pass that had an intended receiver, Lucky for one that reached somebody
    // without.
    return receiver.PlayEffect(player.GetPassReceivedCharacter() != nullptr ? CharacterEffectType::Nice
                                                                            : CharacterEffectType::Lucky);
  }
  if (receiver.IsEffectPlaying(CharacterEffectType::Nice) || receiver.IsEffectPlaying(CharacterEffectType::Lucky) ||
      !Rests(*this, GetPhaseTime()))
    return;
  // Set only after the effect has been chosen from the old value. PassCourseSearch reads it to let
  // the side go on.
  GetActivePlayer()->SetPassReceivedCharacter(&receiver);
  SetPhase(PHASE_POSITION_CORRECT);
}

void GameBallPlay::PassCut() {
  Character& cutter = *GetSelectedCharacter();
  if (GetPhaseTime() == 0) {
    GetActivePlayer()->SetPassReceivedCharacter(nullptr);
    cutter.Jump(JUMP_POWER);
    cutter.LookAtFieldObject(*GetBall());
    cutter.PlayEffect(CharacterEffectType::PassCut);
    if (GameScoreAttack* scoreAttack = f_game.GetScoreAttack()) scoreAttack->EventPassCut(&cutter);
  } else if (!cutter.IsJumping() && Rests(*this, GetPhaseTime())) {
    SetPhase(PHASE_POSITION_CORRECT);
  }
}

/// Whoever was knocked over lands, and the ball comes to rest.
void GameBallPlay::BlowoffEndWait() {
  // The contest is over: a ball that flies into a goal now would count for nobody, and stay there.
  if (GetPhaseTime() == 0) Playing().field->DisableBallInGoal(FieldGoal::All);
  MotionDirector& director = *Playing().motionDirector;
  // A character without a blow-off motion counts as landed, just like one whose motion has exited.
  const auto falls = [&](const Character& character) {
    const CharacterMotion* motion = director.GetCharacterMotion(Define::CharacterMotionType::BlowOff, &character);
    return motion != nullptr && !motion->exited;
  };
  if (AnyCharacter(falls)) return director.Play();
  director.Stop();
  // A special move that succeeded counts like a received pass, with the played character as
  // receiver.
  if (f_game.contests->specialMoveSucceeded) Match().side(Match().turn.activeTeam).passReceivedCharacter = Match().turn.played;
  StopAtLast(*GetBall(), GetPhaseTime());
  // Only the ball has to rest here; PositionCorrect waits for the characters.
  if (GetBall()->body().velocity == Vector3()) SetPhase(PHASE_POSITION_CORRECT);
}

/// Bodies that overlap are pushed apart; then all stand where both players of a network battle see them.
void GameBallPlay::PositionCorrect() {
  // Rest waits until the characters stand still, Part lets the physics push overlapping bodies
  // apart, and Settle waits for the ball and the other side. Part runs on into Settle on the same
  // tick.
  enum Step { Rest, Part, Settle };
  Ball& ball = *GetBall();
  const auto makeDynamic = [](Character& character) { character.body().type = RigidBodyType::Dynamic; };
  if (GetPhaseTime() == 0) {
    Match().clock.started = false;
    f_positionCorrectStep = Rest;
    Playing().field->GetDynamicWorld()->ResetReduceCountAll();
    Playing().field->DisableBallInGoal(FieldGoal::All);
    EachCharacter(makeDynamic);
  }
  // Rest and Part each have their own limit, because the phase time goes back to 1 between them.
  // Either gives up waiting at 61.
  const bool late = GetPhaseTime() > POSITION_CORRECT_LIMIT_TIME;
  if (f_positionCorrectStep == Rest) {
    if (!late && (IsCharacterMoving() || IsCharacterHitting())) return;
    EnableWorld(true);
    if (const Character* dribbler = ToCharacter(Match().turn.dribbled))
      SetCharacterShiftInterpolation(dribbler->GetTeam(), false);
    ball.EnableMerginSize();
    ball.body().groupNo = BodyGroups::BALL;
    ball.body().type = RigidBodyType::Dynamic;
    EachCharacter(makeDynamic);
    f_positionCorrectStep = Part;
    // Not 0, which would run the setup again and fall back to Rest.
    return SetPhaseTime(1);
  }
  if (f_positionCorrectStep == Part) {
    if (!late && (IsVelocityUpdating() || IsShiftPositionUpdating())) return;
    ball.DisableMerginSize();
    // Must come before the synchronisation, which is to send the final places.
    EachCharacter([](Character& character) { character.FitPositionAndRotation(); });
    ball.FitPositionAndRotation();
    f_positionCorrectStep = Settle;
  }
  if (!Rests(*this, GetPhaseTime())) return;

  NetworkBattle& battle = NetworkBattle::GetInstance();
  // The exchange lets only the first tick that gets here send the event; later ticks just wait for
  // the answer. The flag is cleared below for the next correction.
  if (!std::exchange(battle.positionSynced, true)) {
    f_game.contests->ActivatePlayer(GetPlayingTeam());
    EnableWorld(false);
    battle.SendEventFieldObjectPositionSync();
  }
  if (battle.WaitUntilReceivedEventFieldObjectPositionSync()) return;
  battle.positionSynced = false;
  const SideState& side = Match().side(GetPlayingTeam());
  // At least 2 turns must remain to go on. With 1 left the play ends even if there is time.
  const bool over = side.playClock.mode != PlayTimerMode::PlayTime || Clocks::IsTimeLimit(side.playClock) ||
                    GetActivePlayer()->GetRemainingTurnContinueCount() < 2;
  SetPhase(over ? PHASE_EFFECT_END_WAIT : PHASE_PASS_COURSE_SEARCH);
}

/// The side goes on when it has kept the ball; first it learns whom it can pass to.
void GameBallPlay::PassCourseSearch() {
  TurnState& turn = Match().turn;
  Player& player = *GetActivePlayer();
  const bool goesOn = f_game.tacticsID != -1 || player.GetPassReceivedCharacter() != nullptr;
  if (GetPhaseTime() == 0) {
    Match().clock.started = false;
    // Goes before the search, which would otherwise still run for a continuation that no longer
    // holds.
    if (turn.onceAgainReset) turn.itemTurnContinue = false;
    if (goesOn || turn.itemTurnContinue) player.SearchPassRange(false);
    return;
  }
  if (player.IsPassCharacterSearching()) return;
  // The item is used up only when the side could not have gone on without it.
  const bool byItem = !goesOn && turn.itemTurnContinue;
  if (byItem) turn.itemTurnContinue = false;
  SetPhase(goesOn || byItem ? PHASE_TURN_CONTINUE : PHASE_EFFECT_END_WAIT);
}

void GameBallPlay::EffectEndWait() {
  if (GetPhaseTime() == 0) {
    GetActivePlayer()->StopPlayTimer();
    GetActivePlayer()->ClosePlayTimer();
    Hud().HideCountDown();
    EachCharacter([](Character& character) { character.UpdateKizunaSpurt(true); });
  }
  // Also checked on the first tick, so the phase ends at once when the update above started no
  // effect.
  if (!AnyCharacter([](const Character& character) { return character.IsEffectPlaying(CharacterEffectType::KizunaSpurt); }))
    SetPhase(PHASE_GIMMICK_MOVE);
}

}  // namespace Orvane
