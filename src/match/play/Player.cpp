#include "match/play/Player.h"

#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "match/core/Clocks.h"
#include "match/core/Reaches.h"
#include "match/core/Searches.h"
#include "match/core/Turns.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Game.h"

namespace Orvane {

using Define::SpecialMoveType;

namespace {

/// After `Game` in each tick.
constexpr int32_t PRIORITY = 0x0FFFE000;

bool IsConfused(CharacterNo no) {
  return no != NO_OBJECT && Rules::FindCondition(Match().character(no), Define::StatusCondition::Confusion) != nullptr;
}

}  // namespace

Player::Player(GameTeam team, GamePlayTurn playTurn, std::shared_ptr<Param> param)
    : f_param(param != nullptr ? std::move(param) : std::make_shared<Param>()) {
  f_param->team = team;
  f_param->playTurn = playTurn;
  if (Work().game) f_param->teamParam = Work().game->GetTeamParam(team);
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
  f_scene = scene;
  f_controlTime = 0;
  f_playing = scene != Scene::Wait && scene != Scene::GameResult;
  SetPhase(scene > Scene::None && scene < Scene::Num ? +scene : -1, forced);
}

void Player::SwitchPlayer(Player* oldPlayer) {
  const Scene scene = oldPlayer->f_scene == Scene::OffenseAction ? Scene::Offense : oldPlayer->f_scene;
  const bool extraTime = scene == Scene::Offense && playClock().mode == PlayTimerMode::PullExtraTime;
  if (scene == Scene::Offense) oldPlayer->CancelControl({.effectShowed = true, .eventSent = true, .resetGkThrowing = false});
  oldPlayer->ChangeScene(Scene::Wait, false);
  Init();
  // A pull that is cancelled in its extra time has ended the turn.
  if (!extraTime) ChangeScene(scene, false);
}

void Player::EndTactics() {
  side().passReceivedCharacter = side().selectedCharacter = NO_OBJECT;
  f_param->firstPassEnabled = false;
}

void Player::Pause(bool paused) {
  if (paused) SetPhase(PHASE_PAUSE);
  else ReturnLast();
}

void Player::Contest(Hook hook) {
  if (f_controlTime == 0) f_param->confusion = IsConfused(side().selectedCharacter);
  Control(hook);
}

// The offence

void Player::Offense() {
  Param& param = *f_param;
  PlayClock& clock = playClock();
  if (GetPhaseTime() == 0 && !param.offenceBegan) BeginOffence();
  if (IsOffenceControlEnabled() && !param.timeLimited) Control(&Player::OnOffenceControl);
  const bool playOver = param.playTimerOpenEnabled && Clocks::IsTimeLimit(clock);
  if (playOver) param.pullExtraTimeEnded = true;
  if (Clocks::IsTimeLimit(Match().clock, true) || playOver) return EndOffenceByTime();
  if (!param.moved && !param.tacticsUsed) return;
  StopPlayTimer();
  ChangeScene(Scene::OffenseAction, false);
}

void Player::BeginOffence() {
  Param& param = *f_param;
  MatchState& match = Match();
  SideState& side = this->side();
  param.offenceBegan = true;
  const GameTeam opponent = Turns::Opponent(param.team);
  for (int32_t i = 0; i < match.side(opponent).characterNum; ++i) {
    const CharacterNo no = Turns::ToNo(opponent, i);
    CharacterState& character = match.character(no);
    if (character.fieldPosition == Define::FieldPosition::GK) continue;
    if (Rules::GetNumUsableSpecialMove(match, no, SpecialMoveType::Dribble) > 0 &&
        Reaches::IsInRangeOfSpecialMove(match, no, SpecialMoveType::Dribble, BALL_NO)) {
      character.ballInDribbleRanged = true;
    }
  }
  ResetControlFlags();
  match.ball.lastHitCharacter = NO_OBJECT;
  match.ball.specialMoveUsables = {};
  match.ball.positionTurnStart = match.object(BALL_NO).position;
  side.selectedCharacter = side.ballKeptCharacter = NO_OBJECT;
  param.timeLimited = param.pullExtraTimeEnded = param.tacticsUsed = param.GKThrowingStored = false;
  param.onlyPlayCharacter = param.firstPassEnabled ? GetPassReceivedCharacter() : nullptr;
  side.ballKeptCharacter = ToNo(param.onlyPlayCharacter ? param.onlyPlayCharacter.get() : SearchBallKeptCharacter(false));
  param.confusion = IsConfused(side.ballKeptCharacter);
  if (param.playTimerOpenEnabled) StartPlayTimer();
  OnOffenceControlBegan();
}

void Player::EndOffenceByTime() {
  Param& param = *f_param;
  OnTimeOver();
  Match().clock.started = false;
  StopPlayTimer();
  param.timeLimited |= Clocks::IsTimeLimit(playClock());
  param.firstPassEnabled = false;
  side().selectedCharacter = side().passReceivedCharacter = NO_OBJECT;
  ResetControlFlags();
  f_playing = false;
}

}  // namespace Orvane
