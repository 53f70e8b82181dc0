/*
 * Stops play so that a side can decide about a special move, and turns the answer into the next
 * phase. AskForSpecialMove halts the world, notes who is asked and in which scene, and enters the
 * select phase. SpecialMoveSelect then runs tick by tick: it sets up the pause, waits for the
 * network and the player, and reads the move the player left. UseSpecialMove and
 * DeclineSpecialMove switch on playerScene to pick the phase that follows. They record dribbler
 * and blocker in the shared turn state, and in f_blockFirst who chose first, which decides who
 * still has to pay when both moves meet.
 */
#include "match/play/GameContests.h"

#include "figures/CharacterFigure.h"
#include "framework/WorkArea.h"
#include "masterdata/SpecialMoves.h"
#include "match/core/Encounters.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Game.h"
#include "match/play/GameBallPlay.h"
#include "match/play/GameControl.h"
#include "match/play/GamePlaces.h"
#include "match/play/GameView.h"
#include "match/play/MatchDisplay.h"
#include "match/play/MotionDirector.h"
#include "match/play/NetworkBattle.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "match/show/BalloonEffects.h"
#include "match/show/GroundEffects.h"
#include "match/show/PlayEffect.h"

namespace Orvane {

namespace {

/// Before a side may choose, whoever watches has seen what it is about.
constexpr int32_t CHOICE_WAIT_TIME = 20, LINEWORK_TIME = 20;
constexpr float JUMP_POWER = 1, PAUSED_EFFECT_SCALE = 0.75f, CAMERA_OFFSET = 10;

}  // namespace

/// The ball stands still until a side has chosen its answer.
void GameContests::SpecialMoveSelect() {
  Character& character = *GetSelectedCharacter();
  // Tick 0 sets the scene, ticks 1 to 19 only let it be seen, and from tick 20 on the steps below
  // run.
  if (GetPhaseTime() == 0) return BeginSpecialMoveSelect(character);
  if (GetPhaseTime() < CHOICE_WAIT_TIME) return;
  Player& player = *GetActivePlayer();
  // Passed once per choice, since BeginSpecialMoveSelect clears the flag. The tick that gets
  // through only starts the player's scene, so an answer is read on a later tick at the earliest.
  if (!f_specialMoveSynced) {
    if (NetworkBattle::GetInstance().WaitUntilReceivedEventSpecialMoveOpened()) return;
    f_specialMoveSynced = true;
    return player.ChangeScene(playerScene, true);
  }
  if (player.IsPlaying()) return;
  choice.End();
  CloseBalloons<ChanceBalloonEffect>(Work().effect);
  // Has to be read before EndPlay(true) below. DeclineSpecialMove needs it to give the play back
  // only to a character who still had it when he was asked.
  const bool wasEnded = character.IsPlayEnded();
  character.EndPlay(true);
  // Set for a declined choice too: being asked is enough.
  character.SetSpecialMoveUsed(true);
  character.StopEffect(CharacterEffectType::KizunaSpurtLoop);
  // Null means that the side declined.
  const MovePtr specialMove = player.GetParam()->useSpecialMove;
  // Whoever shoots, or stands in the way of a shot, is shown off until his clip begins.
  const bool shownOff = specialMove != nullptr && specialMove->info->type != SpecialMoveType::Dribble &&
                        (specialMove->info->type != SpecialMoveType::Block || GetSpecialMove(SpecialMoveType::Shoot) != nullptr);
  // A block against a dribble gives false, the same block with a shot stored gives true, and a
  // declined choice gives false.
  Hud().EndChoice(shownOff);
  if (specialMove != nullptr) {
    UseSpecialMove(character, specialMove);
    character.SetSpecialMoveStatusCondition(specialMove.get());
    f_game.OnSpecialMoveUsed();
  } else {
    DeclineSpecialMove(character, wasEnded);
  }
}

// What is stopped or paused here stays so until a later step starts it again. When the side
// declines, that is the task of DeclineSpecialMove, so a new pause added here needs its
// counterpart there.
void GameContests::BeginSpecialMoveSelect(Character& character) {
  const TurnState& turn = Match().turn;
  Ball& ball = *GetBall();
  f_specialMoveSynced = false;
  Playing().motionDirector->Stop();
  // Static bodies are not moved by the physics, so neither ball nor character drifts while the
  // side thinks.
  ball.body().type = character.body().type = RigidBodyType::Static;
  character.Jump(JUMP_POWER);
  using Pose = CharacterFigure::PoseTypeInGame;
  character.SetPose(+(playerScene == PlayerScene::Catch ? Pose::IdleGK : Pose::Run), false);
  ActivatePlayer(character.GetTeam(), &character);
  Character* dribbler = ToCharacter(turn.dribbled);
  character.UpdateSpecialMoveKizunaSpurt(playerScene == PlayerScene::PassCombo ? dribbler : nullptr);
  if (ball.GetMode() == BallMode::SpecialShoot) {
    ball.SetScaleOfSpecialShootEffect(PAUSED_EFFECT_SCALE);
    ball.PauseSpecialShootEffect(true);
  }
  if (dribbler != nullptr && dribbler->IsDribble()) dribbler->PauseDribble(true);
  Hud().StopShake();
  // Their menu covers the lower part of the screen.
  const float offset = character.GetTeam() == WorkArea::GetMyTeam() ? 0 : CAMERA_OFFSET;
  // With a shot stored the camera is left alone. Otherwise it goes to the chooser, with an offset
  // of 10 for the other side and 0 for one's own.
  if (GetSpecialMove(SpecialMoveType::Shoot) == nullptr) Hud().FocusVertical(character, offset);
  // A blocker faces the dribbler he has to stop. The last test keeps a character who is himself
  // the recorded dribbler from being told to look at himself; he looks at the ball.
  const bool blocksDribble = playerScene == PlayerScene::Block && dribbler != nullptr && dribbler != &character;
  character.LookAtFieldObject(blocksDribble ? static_cast<FieldObject&>(*dribbler) : ball);
  PlayEffect<AreaRippleEffect>(character.GetPosition());
  PlayEffect<LineWorkEffect>(LINEWORK_TIME);
  Hud().Close(MatchBar::Cards);
  // Counterpart of the wait in SpecialMoveSelect, which holds the choice back until the event has
  // been received.
  NetworkBattle::GetInstance().SendEventSpecialMoveOpened();
}

/// The first move decides what kind of exchange this is.
void GameContests::BeginExchange(SpecialMoveType type) {
  // Later moves leave the type alone: when a block answers a dribble, it stays Dribble.
  if (Match().turn.firstAttackType == SpecialMoveType::None) Match().turn.firstAttackType = type;
}

// Marks the whole side, whereas the shoot and pass combo scenes in UseSpecialMove mark only the
// character.
void GameContests::MarkSpecialMoveSelected(Team team, SpecialMoveType type) {
  BeginExchange(type);
  SetSpecialMoveSelected(team, type, true);
}

// Works in three steps: fit the scene to the move, store the move under its type, then let the
// scene choose the phase.
void GameContests::UseSpecialMove(Character& character, const MovePtr& specialMove) {
  TurnState& turn = Match().turn;
  const SpecialMoveType type = specialMove->info->type;
  // Someone asked in one of these two scenes may answer with the move of the other, and the scene
  // has to follow or the switch would run the wrong branch. For a block the played figure becomes
  // the dribbler; for a dribble, BallDribble or the branch below records him.
  if (playerScene == PlayerScene::Dribble && type == SpecialMoveType::Block) {
    playerScene = PlayerScene::Block;
    turn.dribbled = turn.played;
  } else if (playerScene == PlayerScene::Block && type == SpecialMoveType::Dribble) {
    playerScene = PlayerScene::Dribble;
  }
  const Team team = character.GetTeam();
  // All three are read before SetSpecialMove overwrites an entry. In a shoot chain the new shot
  // replaces the old one under the same type, and the old one still has to be credited below.
  const MovePtr shotInFlight = GetSpecialMove(SpecialMoveType::Shoot);
  const MovePtr dribble = GetSpecialMove(SpecialMoveType::Dribble), block = GetSpecialMove(SpecialMoveType::Block);
  SetSpecialMove(type, specialMove);
  SetSpecialMoveUseTiming(team, SpecialMoveUseTiming::Normal);
  switch (playerScene) {
    case PlayerScene::Shoot:
      character.SetSpecialMoveSelected(SpecialMoveType::Shoot, true);
      BeginExchange(SpecialMoveType::Shoot);
      // The move is kept as the attack here because BallDribble puts in a plain dribble when it
      // finds none.
      if (type != SpecialMoveType::Shoot) {
        f_attackSpecialMove = specialMove;
        return SetPhase(PHASE_BALL_DRIBBLE);
      }
      f_game.places->ResetVelocityOfFieldObject();
      PlayEffect<ShootBalloonEffect>(specialMove->ID(), &character);
      shootType = ShootType::SpecialMove;
      return SetPhase(PHASE_BALL_SHOOT);
    case PlayerScene::Dribble:
      MarkSpecialMoveSelected(team, SpecialMoveType::Dribble);
      f_attackSpecialMove = specialMove;
      // Nobody stands in the way yet, so BallDribble looks for an opponent and asks him.
      if (turn.blocked == NO_OBJECT) return SetPhase(PHASE_BALL_DRIBBLE);
      // A blocker is on record, so he chose first. If his block was special the two meet in
      // Rivalry; if it was a plain one, BallDribble judges the outcome itself.
      f_blockFirst = true;
      if (block != nullptr) turn.dribbled = character.no();
      return SetPhase(block != nullptr ? PHASE_RIVALRY : PHASE_BALL_DRIBBLE);
    case PlayerScene::Block:
      MarkSpecialMoveSelected(team, SpecialMoveType::Block);
      f_defendSpecialMove = specialMove;
      if (shotInFlight != nullptr) {
        SetSpecialMoveUseTiming(team, SpecialMoveUseTiming::ShootBlock);
        return SetPhase(PHASE_BALL_BLOCK);
      }
      SetSpecialMoveUseTiming(team, SpecialMoveUseTiming::DribbleBlock);
      f_blockFirst = false;
      if (dribble == nullptr) return SetPhase(PHASE_BALL_BLOCK);
      // Rivalry reads both characters on its first tick, so the blocker must be known by now.
      // BallBlock, by contrast, records him itself.
      turn.blocked = character.no();
      return SetPhase(PHASE_RIVALRY);
    case PlayerScene::Catch:
      // The character is marked under Keeper but his side under Block, so catches and blocks share
      // one mark for the side.
      character.SetSpecialMoveSelected(SpecialMoveType::Keeper, true);
      MarkSpecialMoveSelected(team, SpecialMoveType::Block);
      f_game.places->ResetVelocityOfFieldObject();
      PlayEffect<KeeperBalloonEffect>(KeeperBalloonEffect::BalloonType::Special, &character);
      return SetPhase(PHASE_BALL_CATCH);
    case PlayerScene::PassCombo:
      f_game.OnPassSucceeded();
      character.SetSpecialMoveSelected(SpecialMoveType::Shoot, true);
      BeginExchange(SpecialMoveType::Shoot);
      f_game.places->ResetVelocityOfFieldObject();
      passComboPlayed = true;
      shootType = ShootType::SpecialMove;
      SetSpecialMoveUseTiming(team, SpecialMoveUseTiming::PassCombo);
      return SetPhase(PHASE_PASS_COMBO);
    default:
      MarkSpecialMoveSelected(team, SpecialMoveType::Shoot);
      // The shot that is being taken over has done its work and is credited to its shooter before
      // the new one begins.
      if (shotInFlight != nullptr) f_game.OnSpecialMoveSucceeded(ToCharacter(turn.shooted), shotInFlight->info);
      f_game.places->ResetVelocityOfFieldObject();
      f_shootChained = true;
      shootType = ShootType::SpecialMove;
      Playing().motionDirector->Stop();
      // Otherwise the old shot's course to the goal would still be there when the chained shot
      // sets off.
      Playing().motionDirector->RemoveBallMotion(Define::BallMotionType::StraightToGoal);
      f_game.ballPlay->SetEndPlayOfCharacter(GetPlayingTeam(), true, nullptr);
      SetSpecialMoveUseTiming(team, SpecialMoveUseTiming::ShootChain);
      return SetPhase(PHASE_SHOOT_CHAIN);
  }
}

/// No move, or none that the side wants to spend: defenders answer with a plain action, and the ball rolls on.
void GameContests::DeclineSpecialMove(Character& character, bool wasEnded) {
  // Each scene either returns into a phase of its own or breaks to the common end, which resumes
  // effects, camera and motion and lets the ball move. A return skips all of that.
  TurnState& turn = Match().turn;
  const Team team = character.GetTeam();
  RigidBody &ball = GetBall()->body(), &body = character.body();
  Character* dribbler = ToCharacter(turn.dribbled);
  const bool shotInFlight = GetSpecialMove(SpecialMoveType::Shoot) != nullptr;
  f_game.ballPlay->ResetCorrectShootBallPosition(true);
  switch (playerScene) {
    case PlayerScene::Shoot:
      body.type = RigidBodyType::Dynamic;
      if (character.IsDribble()) {
        character.PauseDribble(false);
        // A dribbler who does not shoot runs on, and a rival within range may try to stop him.
        // That rival is asked at once, with the motion still stopped.
        turn.blocked = Encounters::SearchCharacterRivalryBlockInBallRange(Match(), character.no());
        if (Character* blocker = ToCharacter(turn.blocked)) {
          blocker->ShowEffectRange(EffectRangeType::Block);
          return AskForSpecialMove(turn.blocked, PlayerScene::Block);
        }
      } else {
        ball.type = RigidBodyType::Dynamic;
      }
      // Takes back the EndPlay(true) of SpecialMoveSelect, but not for someone whose play was over
      // before.
      if (!wasEnded) character.EndPlay(false);
      break;
    case PlayerScene::Dribble:
      if (turn.blocked != NO_OBJECT) f_blockFirst = true;
      MarkSpecialMoveSelected(team, SpecialMoveType::Dribble);
      return SetPhase(PHASE_BALL_DRIBBLE);
    case PlayerScene::Block:
      if (dribbler != nullptr) f_blockFirst = false;
      BeginExchange(SpecialMoveType::Block);
      // Without a shot a plain block is still an action, and BallBlock supplies the move for it.
      if (!shotInFlight) {
        SetSpecialMoveSelected(team, SpecialMoveType::Block, true);
        body.type = RigidBodyType::Dynamic;
        return SetPhase(PHASE_BALL_BLOCK);
      }
      // Against a shot there is no plain block: whoever declines stands idle like one who declines
      // to chain, and the shot goes on.
      [[fallthrough]];
    case PlayerScene::ShootChain:
      ball.simulated = false;
      character.SetPose(+CharacterFigure::PoseTypeInGame::IdleFP, false);
      if (!wasEnded) character.state().overrideEnabled = true;
      break;
    case PlayerScene::Catch:
      BeginExchange(SpecialMoveType::Keeper);
      SetSpecialMoveSelected(team, SpecialMoveType::Block, true);
      f_game.places->ResetVelocityOfFieldObject();
      return SetPhase(PHASE_BALL_CATCH);
    case PlayerScene::PassCombo:
      // No dribble is under way, so the pass simply continues. This branch leaves early and must
      // switch the world, which AskForSpecialMove turned off, on again itself.
      if (dribbler == nullptr || !dribbler->IsDribble()) {
        f_game.ballPlay->CancelDribble(GetBall(), false, RigidBodyType::Dynamic);
        turn.played = NO_OBJECT;
        f_game.ballPlay->EnableWorld(true);
        GetBall()->HideEffectRange(EffectRangeType::None);
        return SetPhase(PHASE_PASS);
      }
      dribbler->PauseDribble(false);
      body.type = RigidBodyType::Dynamic;
      character.SetPose(+CharacterFigure::PoseTypeInGame::IdleFP, false);
      if (!wasEnded) character.state().overrideEnabled = true;
      break;
    default: ball.type = body.type = RigidBodyType::Dynamic; break;
  }
  // Undoes the pause and the smaller scale from BeginSpecialMoveSelect.
  if (GetBall()->GetMode() == BallMode::SpecialShoot) {
    GetBall()->SetScaleOfSpecialShootEffect(1);
    GetBall()->PauseSpecialShootEffect(false);
  }
  if (shotInFlight) Hud().FocusVertical(*GetBall());
  else Hud().Track();
  Playing().motionDirector->Play();
  f_game.view->HideEffectRangeAll();
  // A shot in flight soon meets the next one, and the bar would only flash up.
  if (!shotInFlight) Hud().Open(MatchBar::Cards);
  SetPhase(PHASE_BALL_MOVE);
}

/// Lets the character's side choose what it does about the ball.
void GameContests::AskForSpecialMove(CharacterNo no, PlayerScene scene) {
  f_game.ballPlay->EnableWorld(false);
  Match().turn.selected = no;
  playerScene = scene;
  f_game.ballPlay->shotCountAddDelay = 0;
  // DeclineSpecialMove can call this from within the select phase, when the question passes from
  // dribbler to blocker. The phase must then start over at tick 0, or the second choice would
  // never be set up.
  SetPhase(PHASE_SPECIAL_MOVE_SELECT, true);
}

}  // namespace Orvane
