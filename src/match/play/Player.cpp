/*
 * Runs one side's play scene by scene: ChangeScene sets the scene and the task phase, and OnUpdate
 * acts on that phase each tick. An offence is set up by BeginOffence and then polled by Offense
 * until a move or tactics are decided, which leads to OffenseAction, or until time runs out, which
 * leads to EndOffenceByTime. Progress is kept in the shared record and in the side's match state,
 * so SwitchPlayer can hand a scene from one controller to another. Touches come from the input's
 * panels or, in Auto mode, from a panel moved by script.
 */
#include "match/play/Player.h"

#include "engine/World.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/TaskManager.h"
#include "framework/WorkArea.h"
#include "match/core/BallSearches.h"
#include "match/core/Clocks.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"
#include "match/play/Arrow.h"
#include "match/play/Ball.h"
#include "match/play/BattleRecords.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "graphics/Camera.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/show/Medal.h"
#include "player/strength/TeamParam.h"

namespace Orvane {

using Define::SpecialMoveType;
using engine::Vector2;
using engine::Vector3;
using BattleRecords::KeloManager;
using BattleRecords::Tell;

namespace {

/// After `Game` in each tick.
constexpr int32_t PRIORITY = 0x0FFFE000;

bool IsConfused(CharacterNo no) {
  return no != NO_OBJECT && Rules::FindCondition(Match().character(no), Define::StatusCondition::Confusion) != nullptr;
}

}  // namespace

// A given record is joined, not copied, and its team and turn are overwritten; null makes a fresh
// one. param may have been moved from by the time the body runs, so use f_param there. Without a
// running game teamParam stays as the record had it.
Player::Player(GameTeam team, GamePlayTurn playTurn, std::shared_ptr<Param> param)
    : f_param(param != nullptr ? std::move(param) : std::make_shared<Param>()) {
  f_param->team = team;
  f_param->playTurn = playTurn;
  if (Playing().game) f_param->teamParam = Playing().game->GetTeamParam(team);
}

void Player::OnAwake() {
  SetName("Player");
  SetPriority(PRIORITY);
  side().turnContinueCountMax = (*Match().defines)[Define::ParamType::TurnContinueCountMax];
  Init();
}

SideState& Player::side() const { return Match().side(f_param->team); }
Character* Player::GetSelectedCharacter() const { return ToCharacter(side().selectedCharacter); }
void Player::SelectCharacter(const Character* character) { side().selectedCharacter = ToNo(character); }
Character* Player::GetPassReceivedCharacter() const { return ToCharacter(side().passReceivedCharacter); }
void Player::SetPassReceivedCharacter(const Character* character) { side().passReceivedCharacter = ToNo(character); }

void Player::OnUpdate() {
  Param& param = *f_param;
  switch (static_cast<Scene>(GetPhase())) {
    case Scene::Offense: Offense(); break;
    case Scene::OffenseAction:
      Playing().ball->Select(false);
      // Uses up the receiver's right to go on: BeginOffence takes up a pass receiver only while
      // this is set.
      param.firstPassEnabled = false;
      OnOffenceAction(GetPhaseTime());
      break;
    case Scene::Difense:
      param.confusion = false;
      if (IsDefenseControlEnabled()) Control(&Player::OnDefenseControl);
      else f_playing = false;
      break;
    case Scene::Shoot: Contest(&Player::OnShootControl); break;
    case Scene::Dribble: Contest(&Player::OnDribbleControl); break;
    case Scene::Block: Contest(&Player::OnBlockControl); break;
    case Scene::Catch: Contest(&Player::OnCatchControl); break;
    case Scene::PassCombo: Contest(&Player::OnPassComboControl); break;
    case Scene::ShootChain: Contest(&Player::OnShootChainControl); break;
    case Scene::Pass:
      param.confusion = false;
      OnPass();
      f_playing = false;
      break;
    case Scene::GameStart:
      param.confusion = false;
      Control(&Player::OnGameStart);
      break;
    case Scene::GameResult:
      param.confusion = false;
      Control(&Player::OnGameResult);
      break;
    default: break;
  }
  // f_playing is read after the switch, so an offence that has run out of time in this very tick
  // no longer counts as aiming.
  if (f_playing && GetPhase() == +Scene::Offense) Hud().OnAiming(param.team);
}

void Player::Exit() {
  if (f_param->touchPanel) taskManager()->RemoveTouchPanel(f_param->touchPanel);
  Task::Exit();
}

void Player::OnDestroy() {
  TouchPanel* touchPanel = f_param->touchPanel;
  if (touchPanel == nullptr) return;
  taskManager()->RemoveTouchPanel(touchPanel);
  touchPanel->sceneObject()->scene().Destroy(touchPanel->sceneObject());
}

// Scenes

void Player::ChangeScene(Scene scene, bool forced) {
  // f_controlTime goes back to 0 so that hooks see their first tick and Contest looks at the
  // confusion afresh. A scene that does not lie between None and Num gets phase -1 instead of its
  // own number.
  f_scene = scene;
  f_controlTime = 0;
  f_playing = scene != Scene::Wait && scene != Scene::GameResult;
  SetPhase(scene > Scene::None && scene < Scene::Num ? +scene : -1, forced);
}

// Hands the old controller's scene to this one. What depends on the old state is read first, since
// CancelControl and ChangeScene alter it. OffenseAction goes back to Offense. In a contest such as
// Block, an old controller that no longer plays counts as having chosen, so this one gets Init but
// no scene.
void Player::SwitchPlayer(Player* oldPlayer) {
  const Scene scene = oldPlayer->f_scene == Scene::OffenseAction ? Scene::Offense : oldPlayer->f_scene;
  const bool extraTime = scene == Scene::Offense && playClock().mode == PlayTimerMode::PullExtraTime;
  // Its move may be under way.
  const bool chosen = scene >= Scene::Shoot && scene <= Scene::ShootChain && !oldPlayer->f_playing;
  // In the very tick in which a play begins nobody has aimed yet.
  if (scene == Scene::Offense && f_param->offenceBegan)
    oldPlayer->CancelControl({.effectShowed = true, .eventSent = true, .resetGkThrowing = false});
  oldPlayer->ChangeScene(Scene::Wait, false);
  Init();
  // A pull that is cancelled in its extra time has ended the turn, and what has been chosen is not asked for again.
  if (extraTime || chosen) return;
  ChangeScene(scene, false);
  // The board offers a tactic to a person, and only tells of the computer's.
  if (scene == Scene::Offense) EnableTacticsButton();
}

void Player::EndTactics() {
  side().passReceivedCharacter = side().selectedCharacter = NO_OBJECT;
  f_param->firstPassEnabled = false;
}

// f_scene and f_controlTime are left alone, so after the pause a scene goes on with its tick count
// and does not start anew.
void Player::Pause(bool paused) {
  if (paused) SetPhase(PHASE_PAUSE);
  else ReturnLast();
}

void Player::Contest(Hook hook) {
  // Control counts up after the call, so 0 is the scene's first tick. The confusion is fixed then
  // and does not follow a later change of the selection.
  if (f_controlTime == 0) f_param->confusion = IsConfused(side().selectedCharacter);
  Control(hook);
}

// The offence

void Player::Offense() {
  Param& param = *f_param;
  PlayClock& clock = playClock();
  // A switch of controllers can enter the scene again with phase time 0. offenceBegan lives in the
  // shared record and keeps the play from being set up a second time.
  if (GetPhaseTime() == 0 && !param.offenceBegan) BeginOffence();
  const int64_t gameTime = Match().clock.gameTimeMicroseconds;
  if (GetPhaseTime() == 0) Tell(param.team, KeloManager::DATA_TYPE_TURN_START, gameTime);
  Tell(param.team, KeloManager::DATA_TYPE_GAME_TIME, gameTime, clock.timeMicroseconds);
  if (IsOffenceControlEnabled() && !param.timeLimited && f_playing) {
    UpdateGKThrowing();
    Control(&Player::OnOffenceControl);
  }
  // What is let go in the very last moment still counts: the opponent's device has been told.
  const bool decided = param.moved || param.tacticsUsed;
  // With playTimerOpenEnabled off the play clock cannot end the offence; the match clock below
  // still can.
  const bool playOver = !decided && param.playTimerOpenEnabled && Clocks::IsTimeLimit(clock);
  if (playOver) {
    param.pullExtraTimeEnded = true;
    // Extra time is given only out of PlayTime mode and only while an arrow is shown. A pull that
    // is already in PullExtraTime mode fails this test and falls through to the end of the
    // offence.
    if (clock.mode == PlayTimerMode::PlayTime && IsArrowShown()) return StartPullExtraTime();
  }
  if (playOver || (!decided && Clocks::IsTimeLimit(Match().clock, true))) return EndOffenceByTime();
  if (!decided) return;
  if (param.tacticsUsed)
    Tell(param.team, KeloManager::DATA_TYPE_TACTICS_USED, gameTime, int32_t{param.teamParam->teamEntity->tacticsID});
  if (param.moved && !Hud().IsOpened(MatchBar::Cards)) Hud().Open(MatchBar::Cards);
  StopPlayTimer();
  ChangeScene(Scene::OffenseAction, false);
}

void Player::BeginOffence() {
  Param& param = *f_param;
  MatchState& match = Match();
  SideState& side = this->side();
  Field& field = *Playing().field;
  param.offenceBegan = true;
  param.touchedBefore = GetTouchStatus(0) > TouchPanel::TouchStatus::Began;
  const GameTeam opponent = Turns::Opponent(param.team);
  // Marks opposing field players who can use the dribble move and already have the ball in its
  // range as the play begins. The flag is only raised here, not lowered.
  for (int32_t i = 0; i < match.side(opponent).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(opponent, i);
    CharacterState& character = match.character(no);
    if (IsKeeper(character)) continue;
    if (Rules::CanUseSpecialMove(match, no, SpecialMoveType::Dribble) &&
        Reaches::IsInRangeOfSpecialMove(match, no, SpecialMoveType::Dribble, BALL_NO)) {
      character.ballInDribbleRanged = true;
    }
  }
  field.EnableBallInGoal(Turns::NotPlayingTeam(match.turn));
  EnableTacticsButton();
  ShowEffectGuides(true);
  UpdateBallGuide();
  ResetArrow();
  ResetControlFlags();
  match.ball.lastHitCharacter = NO_OBJECT;
  match.ball.specialMoveUsables = {};
  match.ball.positionTurnStart = match.object(BALL_NO).position;
  side.selectedCharacter = side.ballKeptCharacter = NO_OBJECT;
  // Offense checks timeLimited right after this call; left set from the last play, it would shut
  // out the control hook.
  param.timeLimited = param.pullExtraTimeEnded = param.tacticsUsed = param.GKThrowingStored = false;
  field.SetMaskMode(Field::MaskMode::PlayerMovement);

  // After a pass its receiver goes on, and nobody else.
  Character* receiver = param.firstPassEnabled ? GetPassReceivedCharacter() : nullptr;
  param.onlyPlayCharacter = receiver;
  Character* kept = receiver != nullptr ? receiver : SearchBallKeptCharacter(false);
  side.ballKeptCharacter = ToNo(kept);
  Game& game = *Playing().game;
  game.view->SetVisibleOfCharacterGuidEffect(opponent, false, false);
  game.view->SetVisibleOfCharacterGuidEffect(param.team, receiver == nullptr, true);
  if (receiver != nullptr) {
    receiver->GetMedal()->Select(true);
    receiver->ShowChoiceEffect(false);
  }
  if (kept != nullptr) PrepareCharacterControl(kept, true, true);
  else ApplyBallKeptEffect(nullptr);
  // While a mate has the ball the keeper can neither be pulled nor be passed to.
  Character* keeper = ToCharacter(Rules::GetGoalKeeper(match, param.team));
  if (kept != nullptr && keeper != nullptr && keeper != kept) keeper->HideChoiceEffect();
  // Judged by who keeps the ball, not by who is selected; with nobody keeping it the answer is
  // false.
  param.confusion = IsConfused(side.ballKeptCharacter);
  if (param.playTimerOpenEnabled) {
    OpenPlayTimer();
    StartPlayTimer();
  }
  OnOffenceControlBegan();
}

// Gives up the offence without playing a move. The scene stays Offense, so this can run again in
// later ticks; f_playing, cleared at the end, keeps the control hook from running.
void Player::EndOffenceByTime() {
  Param& param = *f_param;
  Ball& ball = *Playing().ball;
  OnTimeOver();
  if (IsArrowShown()) {
    SetShotCancelEffect(Playing().field->TouchPointToGroundTouchPosition(GetTouchPosition(0, TouchPanel::PositionType::Screen)));
  }
  const int64_t gameTime = Match().clock.gameTimeMicroseconds;
  Match().clock.started = false;
  StopPlayTimer();
  const bool playOver = Clocks::IsTimeLimit(playClock());
  if (Clocks::IsTimeLimit(Match().clock, true)) Tell(param.team, KeloManager::DATA_TYPE_TIME_OVER_GAME, gameTime);
  // timeLimited is set only after this, so the end of the play is not told again if the method
  // runs once more.
  if (playOver && !param.timeLimited) Tell(param.team, KeloManager::DATA_TYPE_TIME_OVER_PLAY, gameTime);
  // When only the match clock has run out, playOver is false and timeLimited keeps its value.
  param.timeLimited |= playOver;
  Hud().OnAimed(playOver);
  Hud().ShowTeam();
  HideGuideBalloon();
  HideEffectRangeOfBallKeep(nullptr);
  HideSelectedCursor();
  Playing().game->view->HideEffectRangeAll();
  Playing().field->SetMaskMode(Field::MaskMode::PlayerMovement);
  ball.SetPositionOffset({});
  ball.Select(false);
  HideArrow(true);
  param.firstPassEnabled = false;
  // The medal is put back before the selection is cleared below, as it can only be found through
  // the selection.
  if (Character* selected = GetSelectedCharacter()) selected->GetMedal()->SetPositionOffset({});
  if (param.ballKept) ReleaseBall();
  side().selectedCharacter = side().passReceivedCharacter = NO_OBJECT;
  ResetControlFlags();
  f_playing = false;
}

// Where touches come from

Vector2 Player::GetTouchPosition(int32_t fingerNo, TouchPanel::PositionType positionType) const {
  // No panel gives (0, 0), which cannot be told from a touch at that place; GetTouchStatus gives
  // None in that case.
  const TouchPanel* panel = GetTouchPanel(fingerNo);
  if (panel == nullptr) return {};
  const Vector3 position = panel->GetTouchPosition(positionType);
  return {position.x, position.y};
}

TouchPanel::TouchStatus Player::GetTouchStatus(int32_t fingerNo) const {
  const TouchPanel* panel = GetTouchPanel(fingerNo);
  return panel == nullptr ? TouchPanel::TouchStatus::None : panel->GetTouchStatus();
}

/// A script has one finger.
TouchPanel* Player::GetTouchPanel(int32_t fingerNo) const {
  // In Auto mode the real fingers are ignored, and finger 0 is null until there is a script panel
  // in the record. In Manual mode a finger beyond the input's panels gives null.
  if (f_param->controlMode == ControlMode::Auto) return fingerNo == 0 ? f_param->touchPanel.get() : nullptr;
  const auto& panels = input()->touchPanels;
  return fingerNo < static_cast<int32_t>(panels.size()) ? panels[static_cast<size_t>(fingerNo)].get() : nullptr;
}

bool Player::IsTouchingMenu(const Vector2& touchPoint, bool gaugesIncluded) const {
  const MatchDisplay& hud = Hud();
  return hud.IsTouched(MatchBar::Cards, touchPoint) || hud.IsTouched(MatchBar::Score, touchPoint) ||
         (gaugesIncluded && hud.IsTouched(MatchBar::Gauges, touchPoint));
}

// Makes the script's panel the first time Auto is asked for and keeps it in the shared record,
// also through a return to Manual. Each further call with Auto reuses it and resets its touch
// position.
void Player::SetTouchMode(ControlMode controlMode) {
  f_param->controlMode = controlMode;
  if (controlMode != ControlMode::Auto) return;
  engine::Ref<TouchPanel>& panel = f_param->touchPanel;
  if (panel == nullptr) {
    panel = engine::World::Current().scene().Create("TouchPanel")->AddComponent<TouchPanel>();
    panel->SetTargetCamera(Work().cameras[Define::CAMERA_UI]->GetEngineCamera());
    panel->SetControlMode(TouchPanel::ControlMode::Auto);
    taskManager()->AddTouchPanel(panel);
  }
  panel->ResetTouchPositionOfAutoControl();
}

void Player::SetTouchPositionOfAutoControl(const Vector2& viewPosition) {
  if (f_param->touchPanel) f_param->touchPanel->SetTouchPositionOfAutoControl(viewPosition.x, viewPosition.y);
}
void Player::MoveTouchPositionOfAutoControl(const Vector2& viewPosition, const MoveTiming& timing) {
  if (!f_param->touchPanel) return;
  f_param->touchPanel->MoveTouchPositionOfAutoControl(viewPosition.x, viewPosition.y, timing.time, timing.mode, timing.loopType,
                                                      timing.delayTime);
}
void Player::ResetTouchPositionOfAutoControl() {
  if (f_param->touchPanel) f_param->touchPanel->ResetTouchPositionOfAutoControl();
}
// False without a panel, so a wait for the movement to end does not hang.
bool Player::IsTouchPositionMovingOfAutoControl() const {
  return f_param->touchPanel && f_param->touchPanel->IsTouchPositionMovingOfAutoControl();
}

}  // namespace Orvane
