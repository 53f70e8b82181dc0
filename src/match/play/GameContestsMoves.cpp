/*
 * Plays out what the sides have chosen: moves are paid for, judged and shown, and the ball goes
 * back into play. The phases for shots, dribbles, blocks and catches use tick 0 to fix their move,
 * save the game and charge the cost; later ticks wait for the gauge and then hand on.
 * PlaySpecialMoveClip leads to SpecialMovePlay, which runs the clip and picks the next phase from
 * the move's type and the clip's result. Before that, BallDribble and BallBlock may send a
 * question to the opponent, and two special moves meet in Rivalry. The attack and defend moves and
 * the stored results carry the exchange from phase to phase.
 */
#include "match/play/GameContests.h"

#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Encounters.h"
#include "match/hud/CharacterGauge.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GamePlaces.h"
#include "match/play/GameSavePoints.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/play/SpecialMove.h"
#include "match/show/BalloonEffects.h"
#include "match/show/PlayEffect.h"
#include "match/show/RivalryEffect.h"

namespace Orvane {

using Define::SpecialMoveBlockEffect;
using Voice = Define::AnnouncerVoice;

// Without a character the player keeps the one he had selected. The player is returned so that
// callers can read his chosen move at once.
Player& GameContests::ActivatePlayer(Team team, const Character* selected) {
  Match().turn.activeTeam = team;
  Player& player = *GetPlayer(team);
  if (selected != nullptr) player.SelectCharacter(selected);
  return player;
}

/// With the clip of its user's series.
void GameContests::PlaySpecialMoveClip(const MovePtr& specialMove, const Character& user) {
  // A movie needs clip data for the user's series that also asks for one; without such data a
  // cut-in is shown.
  const SpecialMoveClipInfo* clipInfo = specialMove->info->GetSpecialMoveClipInfo(user.GetCharacterInfo()->mainSeries);
  PlaySpecialMoveClip(specialMove,
                      clipInfo != nullptr && clipInfo->playMovie ? SpecialMovePlayMode::Movie : SpecialMovePlayMode::Cutin);
}

// Both fields must be set before the clip's first tick, when SpecialMovePlay hands them on.
void GameContests::PlaySpecialMoveClip(MovePtr specialMove, SpecialMovePlayMode playMode) {
  playSpecialMove = std::move(specialMove);
  f_specialMovePlayMode = playMode;
  SetPhase(PHASE_SPECIAL_MOVE_PLAY);
}

// Shots

/// A shot, a pass that is shot at once, or a shot that goes on with one: they differ in how they came about.
void GameContests::PlaySpecialShoot() {
  Character& shooter = *GetSelectedCharacter();
  // Tick 0 skips this and does the work below; later ticks wait for the gauge to finish and then
  // start the clip.
  if (GetPhaseTime() > 0)
    return shooter.GetCharacterGuage()->IsAnimating() ? void() : PlaySpecialMoveClip(f_attackSpecialMove, shooter);
  // Needs a chosen move, as it is used below without a test for null. A phase that comes here may
  // therefore begin only after a side has picked one.
  f_attackSpecialMove = ActivatePlayer(shooter.GetTeam(), &shooter).GetParam()->useSpecialMove;
  // Saved once the move is known but before it is judged and its cost is taken. The other phases
  // that save keep to the same order with regard to the cost.
  f_game.savePoints->SaveGameData();
  // An override is announced as such however it came about. Otherwise only a pass combo or a chain
  // gets a telop, and a simple special shot gets none.
  if (f_attackSpecialMove->info->category == Define::SpecialMoveCategory::Override) Hud().PlayTelop(TelopType::Override);
  else if (GetPhase() != PHASE_BALL_SHOOT)
    Hud().PlayTelop(GetPhase() == PHASE_PASS_COMBO ? TelopType::PassCombo : TelopType::ShootChain);
  SetSpecialMoveResult(f_attackSpecialMove->info->type, CalcSpecialMoveBattleResult(f_attackSpecialMove));
  shooter.ConsumeCostOfSpecialMove(f_attackSpecialMove.get(), GaugeDisplayPosition::ScreenBottom, true);
  shooter.EndPlay(true);
  f_game.ballPlay->EndPlayOverridePartnerCharacters(&shooter, f_attackSpecialMove.get());
}

void GameContests::BallShoot() {
  if (GetPhaseTime() == 0) {
    specialMovePlayed = true;
    ResetOnceAgainMyTurn(GetPlayingTeam());
  }
  freeCountOfSpecialMove = 0;
  PlaySpecialShoot();
}

void GameContests::PassCombo() {
  if (GetPhaseTime() == 0)
    GetBall()->body().type = GetSelectedCharacter()->body().type = RigidBodyType::Static;
  PlaySpecialShoot();
}

void GameContests::ShootChain() {
  // The ball stops counting as a pass only from tick 1, so the mark is still untouched when
  // PlaySpecialShoot saves and judges the shot on tick 0.
  if (GetPhaseTime() == 0) Hud().StopShake();
  else GetBall()->SetPass(false);
  PlaySpecialShoot();
}

/// Whoever has blocked shoots back: its side has the turn now.
void GameContests::CounterShoot() {
  if (GetPhaseTime() > 0) {
    // That the dribbler was stopped is read to its end first.
    if (!Hud().IsTelopPlaying()) PlaySpecialMoveClip(f_attackSpecialMove, SpecialMovePlayMode::CounterShoot);
    return;
  }
  TurnState& turn = Match().turn;
  Character& blocker = *GetSelectedCharacter();
  // Comes first because GetPlayingTeam at the end of this method has to mean the blocker's side.
  // If that side already has the turn, as when it stopped a rival's dribble, nothing is switched.
  if (blocker.GetTeam() != GetPlayingTeam()) Turns::Switch(turn);
  turn.freeBall = false;
  Turns::ForgetPasser(turn);
  f_game.ResetSpecialSelectedAll();
  playerScene = PlayerScene::Shoot;
  specialMovePlayed = true;
  shootType = ShootType::Counter;
  // The shot starts from where the ball lies now, at the place of the block.
  GetBall()->SetPositionShoot(GetBall()->GetPosition());
  blocker.EndPlay(true);
  blocker.SetSpecialMoveUsed(true);
  blocker.SetSpecialMoveSelected(SpecialMoveType::Shoot, true);
  ActivatePlayer(blocker.GetTeam(), &blocker);
  // The shot is derived from the block that won, so f_defendSpecialMove must still be set.
  // SpecialMovePlay clears it only after the clip of the shot.
  f_attackSpecialMove = GetCounterShootSpecialMove(*f_defendSpecialMove, &blocker);
  f_shootChained = false;  // the blocked shot may have been
  SetSpecialMoveResult(SpecialMoveType::Shoot, CalcSpecialMoveBattleResult(f_attackSpecialMove));
  ResetOnceAgainMyTurn(GetPlayingTeam());
}

// Dribbles and blocks

void GameContests::BallDribble() {
  TurnState& turn = Match().turn;
  if (GetPhaseTime() == 0) {
    // Taken from the active player and recorded as dribbler here, so UseSpecialMove need not do it
    // on the way to this phase.
    Character& dribbler = *GetActivePlayer()->GetSelectedCharacter();
    turn.dribbled = dribbler.no();
    // No attack move means that the side declined, and a plain dribble takes its place so that the
    // code below can rely on one.
    if (f_attackSpecialMove == nullptr) f_attackSpecialMove = GetNomralSpecialMove(SpecialMoveType::Dribble, &dribbler);
    f_game.savePoints->SaveGameData();
    // The blocker has already answered, so the outcome can be settled now; f_defendSpecialMove
    // must be set by then.
    if (turn.blocked != NO_OBJECT) {
      const bool passed = CalcSpecialMoveBattleResult(f_attackSpecialMove) == SpecialMoveResult::Success;
      const bool counter = f_defendSpecialMove->info->blockEffect() == SpecialMoveBlockEffect::CounterShoot;
      // The dribble is judged but the result is stored from the blocker's point of view. A dribble
      // that succeeds gives Failed for the block; one that does not gives CounterShoot if the
      // block has that effect, else Success.
      SetSpecialMoveResult(SpecialMoveType::Block, passed    ? SpecialMoveResult::Failed
                                                   : counter ? SpecialMoveResult::CounterShoot
                                                             : SpecialMoveResult::Success);
    }
    dribbler.ConsumeCostOfSpecialMove(f_attackSpecialMove.get(), GaugeDisplayPosition::CharacterCenter, true);
    if (f_attackSpecialMove->ID() != -1) PlayEffect<DribbleBalloonEffect>(f_attackSpecialMove->ID(), &dribbler);
    specialMovePlayed = false;
    return;
  }
  if (IsEffectPlaying<DribbleBalloonEffect>() || ToCharacter(turn.dribbled)->GetCharacterGuage()->IsAnimating()) return;
  if (turn.blocked != NO_OBJECT) return PlayDribbleBlock();
  // Whom it meets may block it.
  const CharacterNo met = turn.dribbled == turn.played ? turn.tempHit : turn.played;
  if (met != NO_OBJECT) AskForSpecialMove(met, PlayerScene::Block);
  else PlaySpecialMoveClip(f_attackSpecialMove, *ToCharacter(turn.dribbled));
}

void GameContests::BallBlock() {
  TurnState& turn = Match().turn;
  // This one test separates the two uses of the phase: the attack move is a shot, or there is a
  // dribble or no move yet.
  const bool againstShoot = f_attackSpecialMove != nullptr && f_attackSpecialMove->info->type == SpecialMoveType::Shoot;
  if (GetPhaseTime() == 0) {
    Character& blocker = *GetSelectedCharacter();
    turn.blocked = blocker.no();
    // Null when the side declined. The plain block below stands in, so the judging and the cost
    // always have a move to work with.
    f_defendSpecialMove = GetPlayer(blocker.GetTeam())->GetParam()->useSpecialMove;
    if (f_defendSpecialMove != nullptr) {
      using Type = BlockBalloonEffect::BlockType;
      PlayEffect<BlockBalloonEffect>(f_defendSpecialMove->ID(), &blocker, againstShoot ? Type::Shoot : Type::Dribble);
    } else {
      f_defendSpecialMove = GetNomralSpecialMove(SpecialMoveType::Block, &blocker);
    }
    f_game.savePoints->SaveGameData();
    // Judged from the defender's move, so the result can be stored as it is, without the reversal
    // in BallDribble.
    SetSpecialMoveResult(SpecialMoveType::Block, CalcSpecialMoveBattleResult(f_defendSpecialMove));
    blocker.ConsumeCostOfSpecialMove(f_defendSpecialMove.get(),
                                     againstShoot ? GaugeDisplayPosition::ScreenBottom : GaugeDisplayPosition::CharacterBottom,
                                     true);
    return;
  }
  if (ToCharacter(turn.blocked)->GetCharacterGuage()->IsAnimating()) return;
  // The block came first, so the dribbler of the side in turn may still answer. BallDribble asks
  // tempHit only after the dribbler has chosen, so a set tempHit means he gets no second question.
  if (!againstShoot && turn.dribbled != NO_OBJECT && turn.tempHit == NO_OBJECT &&
      Match().character(turn.dribbled).team == GetPlayingTeam()) {
    return AskForSpecialMove(turn.dribbled, PlayerScene::Dribble);
  }
  if (!againstShoot) return PlayDribbleBlock();
  const SpecialMoveResult result = GetSpecialMoveResult(SpecialMoveType::Block);
  // Only for a shot that was stopped. After a failed block it flies on, and the attackers' state
  // is left as it is.
  if (result == SpecialMoveResult::Success || result == SpecialMoveResult::CounterShoot) ResetOnceAgainMyTurn(GetPlayingTeam());
  PlaySpecialMoveClip(f_defendSpecialMove, SpecialMovePlayMode::ShootBlock);
}

/// The move of the winner. A side that loses the ball has played.
void GameContests::PlayDribbleBlock() {
  const TurnState& turn = Match().turn;
  // The result is that of the block: Failed means that the dribbler got through, and anything else
  // that the blocker won.
  const bool passed = GetSpecialMoveResult(SpecialMoveType::Block) == SpecialMoveResult::Failed;
  Character& winner = *ToCharacter(passed ? turn.dribbled : turn.blocked);
  if (!passed) f_game.places->ResetVelocityOfFieldObject();
  // Example: if the side in turn dribbles and is blocked, the winner is a rival and the first
  // branch runs. If it gets through, its dribbler becomes the active one for the clip. If it has
  // blocked a rival's dribble, neither branch runs.
  if (winner.GetTeam() != GetPlayingTeam()) ResetOnceAgainMyTurn(GetPlayingTeam());
  else if (passed) ActivatePlayer(GetPlayingTeam(), &winner);
  PlaySpecialMoveClip(passed ? f_attackSpecialMove : f_defendSpecialMove, SpecialMovePlayMode::DribbleBlock);
}

/// A dribble and a block, both special. Everybody sees them meet before the stronger one goes on.
void GameContests::Rivalry() {
  // Tick 0 saves and charges, tick 30 rolls the powers and starts the effect, and from tick 90 the
  // effect may be brought to its decision.
  constexpr int32_t SHOW_TIME = 30, DECIDE_TIME = 90;
  const TurnState& turn = Match().turn;
  Character &dribbler = *ToCharacter(turn.dribbled), &blocker = *ToCharacter(turn.blocked);
  const Team playing = GetPlayingTeam();
  if (GetPhaseTime() == 0) {
    ActivatePlayer(playing);
    GetSelectedCharacter()->body().type = RigidBodyType::Dynamic;
    f_game.savePoints->SaveGameData();
    // Has to be done before tick 30, when the total power and the winner are read.
    CalcSpecialMovePowerOfDribbleVSBlock();
    // Whoever chose first has paid by now.
    (f_blockFirst ? dribbler : blocker)
        .ConsumeCostOfSpecialMove((f_blockFirst ? f_attackSpecialMove : f_defendSpecialMove).get(),
                                  GaugeDisplayPosition::CharacterBottom, true);
    return;
  }
  // Tested for equality so that the effect and the roll start once.
  if (GetPhaseTime() == SHOW_TIME) {
    if (f_attackSpecialMove != nullptr) SetSpecialMove(f_attackSpecialMove->info->type, f_attackSpecialMove);
    // The dribble's power is kept as the base for a counter shot, before it is known whether the
    // block will lead to one.
    f_counterBasePower = GetSpecialMovePower(SpecialMoveType::Dribble).CalcTotalPower();
    // The winner is settled before the effect starts, because the effect is told whether one's own
    // side wins. What follows only reveals it.
    SetLastSpecialMoveBattleWinTeam(GetDribbleBlockWinner());
    blocker.CancelDribble();
    Hud().RollPowers({{{dribbler.no(), SpecialMoveType::Dribble, true}, {blocker.no(), SpecialMoveType::Block, true}}});
    Hud().Say(Voice::RivalyOccured);
    const RivalryEffect::Side dribble{&dribbler, f_attackSpecialMove->info}, block{&blocker, f_defendSpecialMove->info};
    const bool dribbles = dribbler.GetTeam() == WorkArea::GetMyTeam();
    // The rival's move goes first and one's own second: if my side dribbles, the order is block,
    // dribble.
    PlayEffect<RivalryEffect>(dribbles ? block : dribble, dribbles ? dribble : block,
                              f_lastSpecialMoveBattleWinTeam == WorkArea::GetMyTeam());
  }
  if (GetPhaseTime() < DECIDE_TIME) return;
  // Each tick takes the effect one step further, and the phase goes on only when it has closed. If
  // there is no effect, the result applies at once.
  if (RivalryEffect* effect = Work().effect ? Work().effect->GetEffectObject<RivalryEffect>() : nullptr) {
    if (!effect->IsReady()) return;
    if (effect->IsPlaying()) effect->Decide();
    if (effect->IsReceivedParam()) Hud().StopPowers();
    if (!effect->IsClosed()) return;
    effect->Exit();
  }
  Hud().StopPowers();

  const Team won = f_lastSpecialMoveBattleWinTeam;
  // Any result other than the blocker's team lets the dribbler go on.
  Character& winner = won == blocker.GetTeam() ? blocker : dribbler;
  const MovePtr specialMove = &winner == &blocker ? f_defendSpecialMove : f_attackSpecialMove;
  ActivatePlayer(winner.GetTeam(), &winner);
  if (winner.GetTeam() != playing) ResetOnceAgainMyTurn(playing);
  // A counter skips the clip of the block, so its success is reported here and the shot follows
  // directly.
  if (&winner == &blocker && specialMove->info->blockEffect() == SpecialMoveBlockEffect::CounterShoot) {
    f_game.OnSpecialMoveSucceeded(&blocker, specialMove->info);
    PlayJudgeEffect(BlockType::Dribble, blocker, SpecialMoveResult::CounterShoot);
    // Stays set through the counter shot; SpecialMovePlay clears it when the clip of the shot has
    // ended.
    f_counterDamagedCharacter = dribbler.no();
    Hud().ClosePowers();
    return BeginCounterShoot(blocker);
  }
  SetSpecialMoveResult(specialMove->info->type, SpecialMoveResult::Success);
  PlaySpecialMoveClip(specialMove, winner);
  f_game.ballPlay->SetEndPlayOfCharacter(GetNotPlayingTeam(), true, nullptr);
}

// Shared by Rivalry and SpecialMovePlay. It only names the shooter; the turn itself changes hands
// on the first tick of CounterShoot, which reads the selected character.
void GameContests::BeginCounterShoot(Character& blocker) {
  Match().turn.selected = Match().turn.played = blocker.no();
  ActivatePlayer(blocker.GetTeam(), &blocker);
  SetPhase(PHASE_COUNTER_SHOOT);
}

// The keeper

void GameContests::BallCatch() {
  Character& keeper = *GetSelectedCharacter();
  if (GetPhaseTime() == 0) {
    // The keeper belongs to the side that is not in turn, so that side has to be made active
    // before its choice is read.
    f_defendSpecialMove = ActivatePlayer(GetNotPlayingTeam(), &keeper).GetParam()->useSpecialMove;
    if (f_defendSpecialMove == nullptr) f_defendSpecialMove = GetNomralSpecialMove(SpecialMoveType::Keeper, &keeper);
    f_game.savePoints->SaveGameData();
    SetSpecialMoveResult(SpecialMoveType::Keeper, CalcSpecialMoveBattleResult(f_defendSpecialMove));
    keeper.ConsumeCostOfSpecialMove(f_defendSpecialMove.get(), GaugeDisplayPosition::ScreenBottom, true);
    return;
  }
  if (keeper.GetCharacterGuage()->IsAnimating()) return;
  ResetOnceAgainMyTurn(GetPlayingTeam());
  keeper.SyncToRigidBody(true);
  // An ID of -1 gets the general catch clip, while other moves get the one for the keeper's
  // series.
  if (f_defendSpecialMove->ID() == -1) PlaySpecialMoveClip(f_defendSpecialMove, SpecialMovePlayMode::ShootCatch);
  else PlaySpecialMoveClip(f_defendSpecialMove, keeper);
}

// The end of an exchange

void GameContests::SpecialMovePlay() {
  if (GetPhaseTime() == 0) {
    return f_specialMove->Play(playSpecialMove, GetActivePlayer(), f_specialMovePlayMode, GetSelectedCharacter(), GetPlayTurn());
  }
  // The rest runs once, on the tick in which the clip is found to be over.
  if (f_specialMove->IsPlaying()) return;
  CloseBalloons<ShootBalloonEffect>(Work().effect);
  CloseBalloons<KeeperBalloonEffect>(Work().effect);
  TurnState& turn = Match().turn;
  // The clip's own result decides from here on, not the one stored under the move's type.
  const SpecialMoveResult result = f_specialMove->GetResult();
  f_game.places->ResetVelocityOfOtherThanDynamicFieldObject();
  Turns::ForgetPasser(turn);
  switch (playSpecialMove->info->type) {
    case SpecialMoveType::Dribble:
      if (turn.dribbled != NO_OBJECT) Hud().Say(Voice::RivalryDribbleWin);
      return GoOnWithDribble();
    case SpecialMoveType::Block:
      // CounterShoot needs f_defendSpecialMove, so this branch must leave it in place.
      if (result == SpecialMoveResult::CounterShoot) {
        specialMoveSucceeded = false;
        return BeginCounterShoot(*ToCharacter(turn.blocked));
      }
      if (result != SpecialMoveResult::Success) {
        ActivatePlayer(GetPlayingTeam());
        // The block failed. A shot flies on, and without a dribbler there is nobody to run, so the
        // ball just moves; otherwise the dribbler has got through.
        if (GetSpecialMove(SpecialMoveType::Shoot) != nullptr || turn.dribbled == NO_OBJECT) return SetPhase(PHASE_BALL_MOVE);
        return GoOnWithDribble();
      }
      // Counts only for the side in turn, when it has blocked a rival's dribble.
      if (Match().character(turn.blocked).team == GetPlayingTeam()) specialMoveSucceeded = true;
      if (turn.dribbled != NO_OBJECT) Hud().Say(Voice::RivalryBlockWin);
      else if (GetSpecialMove(SpecialMoveType::Shoot) != nullptr) Hud().Say(Voice::SpecialMoveShootBlockSuccess);
      return SetPhase(PHASE_BLOWOFF_END_WAIT);
    case SpecialMoveType::Keeper:
      // The keeper was beaten, so the ball moves on.
      if (result != SpecialMoveResult::Success) return SetPhase(PHASE_BALL_MOVE);
      Hud().Say(Random::GetInstance().generators[Define::RANDOM_VOICE].NextInt(2, 0) != 0 ? Voice::SpecialMoveShootCatchSuccess2
                                                                                          : Voice::SpecialMoveShootCatchSuccess1);
      return SetPhase(PHASE_BLOWOFF_END_WAIT);
    default:
      if (playSpecialMove->info->category == Define::SpecialMoveCategory::Override) Hud().Say(Voice::Override);
      f_counterDamagedCharacter = NO_OBJECT;
      // After a counter shot the block that began it belongs to the side that attacks now: a match that is cut in the next
      // exchange would look for its shooter among the rivals.
      f_defendSpecialMove = nullptr;
      return SetPhase(PHASE_BALL_MOVE);
  }
}

/// A dribbler of the side in turn runs on; any other one only has to get away with the ball.
void GameContests::GoOnWithDribble() {
  TurnState& turn = Match().turn;
  // Both moves are spent. Left in place, the attack would be taken by the next BallDribble for a
  // new choice, since it puts in a plain dribble only when there is none.
  f_attackSpecialMove = f_defendSpecialMove = nullptr;
  if (turn.dribbled == NO_OBJECT || Match().character(turn.dribbled).team != GetPlayingTeam())
    return SetPhase(PHASE_BLOWOFF_END_WAIT);
  // Relies on the dribbler's side being active, as PlayDribbleBlock, Rivalry and the branch for a
  // failed block have made it. Otherwise he would be entered as receiver for the wrong side.
  Match().side(turn.activeTeam).passReceivedCharacter = turn.played = turn.dribbled;
  SetPhase(PHASE_BALL_MOVE);
}

}  // namespace Orvane
