#include "match/play/Game.h"

#include "framework/Random.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/GameInfo.h"
#include "match/play/TeamParam.h"
#include "player/TeamEntity.h"

#include <limits>

namespace Orvane {

namespace {
constexpr int32_t PRIORITY = 0x0FFFFF00;
constexpr int32_t MAX = std::numeric_limits<int32_t>::max();
}  // namespace

Game::Game() = default;
Game::~Game() = default;

void Game::OnAwake() {
  SetName("Game");
  SetPriority(PRIORITY);
  f_weakened = Work().gameWeakened;
  Work().enemyCOMEnabled = true;
  Work().gameTimerStopped = Work().playTimerStopped = Work().friendGameTimeExtend = false;
  Work().cameraDirection = Work().cameraFirstDirection = Define::Direction::BottomToTop;
  Work().myTeam = Team::Left;

  RunningMatch::GetInstance().Begin();
  const StageInfo* stageInfo = Work().gameInfo->stageInfo();
  for (int32_t i = 0; i < +Define::Prohibition::Num; ++i) {
    const auto prohibition = static_cast<Define::Prohibition>(i);
    Match().rules.prohibitions[prohibition] = stageInfo->IsProhibitionEnabled(prohibition);
  }
  f_randomSeed = Random::NextInt(MAX, 0);
  CreateTeamParams(stageInfo);
  SetGameSpeed(GameSpeed::Normal);
  if (Work().gameInfo->victoryConditionInfo.type == Define::VictoryCondition::NotScored) {
    EnableProhibition(Define::Prohibition::OhajikiMode);
  }
  f_nextPhase = PHASE_FIRST_TURN_SELECT;
  SetPhase(PHASE_TIPS_OPEN);
}

void Game::CreateTeamParams(const StageInfo* stageInfo) {
  for (const Team team : {Team::Left, Team::Right}) {
    const auto owner = team == Work().myTeam ? TeamParam::Owner::Myself : TeamParam::Owner::Enemy;
    auto& teamParam = f_teamParams[static_cast<size_t>(+team)];
    teamParam = std::make_unique<TeamParam>(owner, stageInfo);
    teamParam->LendPoints(Match().side(team).points);
    teamParam->SyncTotalParam(false);
    teamParam->LockTotalParam(true);
    teamParam->InitGPAndTP();
  }
}

void Game::OnUpdate() {
  UpdateReferenceTime();
  RunPhase();
}

void Game::OnDestroy() {
  SetGameSpeed(GameSpeed::Normal);
  for (const auto& teamParam : f_teamParams) {
    if (teamParam == nullptr) continue;
    teamParam->SyncTotalParam(true);
    teamParam->LockTotalParam(false);
    teamParam->TakeBackPoints();
  }
}

void Game::OnResume() { f_resumed = true; }

void Game::OnPause(bool paused) {
  f_resumed |= !paused;
  SetGameSpeed(paused ? GameSpeed::Normal : static_cast<GameSpeed>(Work().gameSpeed));
}

void Game::OnBackKey() {}

void Game::RunPhase() {
  switch (GetPhase()) {
    case PHASE_TIPS_OPEN: return TipsOpen();
    case PHASE_FIRST_TURN_SELECT: return FirstTurnSelect();
    case PHASE_LOAD: return Load();
    case PHASE_PLAY: return Play();
    case PHASE_TIME_OVER:
    case PHASE_TURN_SKIP: return TimeOver();
    case PHASE_TURN_END_WAIT: return TurnEndWait();
    case PHASE_TURN_CHANGE: return TurnChange();
    case PHASE_HALFTIME_RESULT_CLOSE: return HalfTimeResultClose();
    case PHASE_RESULT: return Result();
    case PHASE_BALL_MOVE:
    case PHASE_BALL_PASS:
    case PHASE_BALL_SHOOT:
    case PHASE_BALL_DRIBBLE:
    case PHASE_BALL_BLOCK:
    case PHASE_BALL_CATCH:
    case PHASE_RIVALRY:
    case PHASE_PASS:
    case PHASE_PASS_COMBO:
    case PHASE_PASS_CUT:
    case PHASE_SHOOT_CHAIN:
    case PHASE_BLOWOFF_END_WAIT:
    case PHASE_POSITION_CORRECT:
    case PHASE_PASS_COURSE_SEARCH:
    case PHASE_EFFECT_END_WAIT:
    case PHASE_GIMMICK_MOVE:
    case PHASE_SPECIAL_MOVE_PLAY:
    case PHASE_TACTICS_PLAY:
    case PHASE_GOAL_PERFORMANCE_PLAY:
    case PHASE_TUTORIAL_CHARACTER_RESET:
    case PHASE_FIRST_CHANGE_MEDAL_TO_FIGURE:
    case PHASE_SPECIAL_MOVE_SELECT:
    case PHASE_MATCH_TALK:
    case PHASE_TUTORIAL:
    case PHASE_COUNTER_SHOOT: return RunContactPhase();
    default: return PassShow();
  }
}

void Game::TipsOpen() {
  if (f_nextPhase == -1) return Exit();
  SetPhase(f_nextPhase);
}

void Game::FirstTurnSelect() {
  using ValueType = CharacterParam::ValueType;
  TurnState& turn = Match().turn;
  // In a story the player begins.
  if (Work().gameInfo->IsPlayingStory() && !IsTutorial()) f_forcedFirstTeam = Team::Left;
  turn.firstPlayTeam = f_forcedFirstTeam;
  if (f_forcedFirstTeam == Team::None) {
    const auto Sum = [&](Team team, ValueType type) { return GetTeamParam(team)->CalcCaracterParamValueTotal(type); };
    const Team mine = Work().myTeam, theirs = Turns::Opponent(mine);
    const int32_t chance = 50 + Sum(mine, ValueType::FirstTurnRate) - Sum(mine, ValueType::SecondTurnRate) -
                           Sum(theirs, ValueType::FirstTurnRate) + Sum(theirs, ValueType::SecondTurnRate);
    turn.firstPlayTeam = chance > Random::NextInt(100, 0) ? Team::Left : Team::Right;
  }
  SetPhase(PHASE_LOAD);
}

void Game::Load() {
  Match().random.SetSeed(f_randomSeed);
  const GameInfo& gameInfo = *Work().gameInfo;
  MatchClock& clock = Match().clock;
  for (const Team team : {Team::Left, Team::Right}) {
    Match().side(team).characterNum = GetNumTeamMembers(team, Member::Main);
    f_playTimers[static_cast<size_t>(+team)] = AddTask(MakeTask<PlayTimer>(team));
  }
  Work().scoreBoard = AddTask(MakeTask<ScoreBoard>());
  clock.mode = Clocks::ToMode(gameInfo.formMatchInfo, gameInfo.victoryConditionInfo.type, clock.mode);
  if (gameInfo.IsPlayingStory()) {
    clock.maxAdvancePlayingTime = Data::GetDefineParam(Define::ParamType::StoryModeMaxAdvancePlayingTime);
  }
  Reset();
  SetPhase(PHASE_TIPS_CLOSE);
}

void Game::Reset() {
  const GameInfo& gameInfo = *Work().gameInfo;
  Clocks::StartHalf(Match().clock, GetHalf(), gameInfo.formMatchInfo, gameInfo.victoryConditionInfo);
  Match().turn.playCount = Match().turn.turnChangeCount = 0;
}

void Game::Result() {
  SetExitCode(EXIT_CODE_PLAYEND);
  f_nextPhase = -1;
  SetPhase(PHASE_TIPS_OPEN);
}

}  // namespace Orvane
