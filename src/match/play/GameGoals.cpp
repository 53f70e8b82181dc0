// Goals, the two halves, and how a match ends.
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "rules/Choices.h"

#include "assets/SoundPlayers.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/NetworkManager.h"
#include "framework/WorkArea.h"
#include "masterdata/Fields.h"
#include "match/clips/GoalScenes.h"
#include "match/core/Clocks.h"
#include "match/core/Scores.h"
#include "match/gimmicks/GameItemGimmick.h"
#include "match/gimmicks/Gimmick.h"
#include "match/hud/CharacterChange.h"
#include "match/hud/EnemySpecialMenu.h"
#include "match/hud/GameFooter.h"
#include "match/hud/CharacterGauge.h"
#include "match/hud/GamePowerMenu.h"
#include "match/hud/HalfTime.h"
#include "match/hud/PlayTimer.h"
#include "match/hud/ScoreBoard.h"
#include "match/play/Ball.h"
#include "match/play/Character.h"
#include "match/play/Field.h"
#include "match/play/Player.h"
#include "match/play/Tactics.h"
#include "match/play/ZqDynamicWorld.h"
#include "match/show/Announcer.h"
#include "match/show/GameCamera.h"
#include "player/GameSaveData.h"
#include "player/NetworkPlayer.h"
#include "player/records/RecordManager.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "screens/result/GameResult.h"

namespace Orvane {

using Voice = Define::AnnouncerVoice;

// Goals

void Game::Goal() {
  if (GetPhaseTime() == 0) return StartGoal();
  if (goalClipPlayEnabled) {
    if (f_goalMoment->IsPlaying() || (!f_goalMomentClipPlayed && GetPhaseTime() < 5)) return;
    if (f_goalMomentClipPlayed) {
      Playing().gameCamera->PlayShake(0.25f, 5);
    } else {
      Playing().gameCamera->PlayShake(4, 32);
      SOUND::SE().PLAY(Define::SE::Impact);
    }
    f_specialMoves[SpecialMoveType::Shoot] = nullptr;
    return SetPhase(PHASE_GOAL_PERFORMANCE_PLAY);
  }
  if (GetPhaseTime() < 15) return;
  Announcer::Say(Voice::NormalShootGoal);
  characterChangeEnable = false;
  Playing().gameFooter->Close();
  ResetFieldGoalAfter();
  SetPhase(PHASE_TURN_END_WAIT);
}

void Game::StartGoal() {
  MatchState& match = Match();
  TurnState& turn = match.turn;
  turn.previousPassed = NO_OBJECT;
  HideStatusConditionIcon();
  f_goalMomentClipPlayed = false;
  const bool foul = IsFaul();
  if (!foul) {
    AddScore();
    if (Clocks::CountsTurns(match.clock)) ++match.clock.gameTurn;
    for (const Team team : {Team::Left, Team::Right}) {
      ResetRestCount(team);
      match.side(team).remainingPlayCount = 0;
      match.side(team).remainingPlayCountUpdated = false;
    }
    turn.onceAgainReset = turn.itemTurnContinue = false;
    f_goalKickOff = true;
    if (goalClipPlayEnabled) {
      match.clock.started = false;
      Playing().scoreBoard->Close();
      Playing().gameFooter->Close();
      Playing().gamePowerMenu->ClosePanel(Team::None);
      Playing().ball->HideGuideEffect();
      Playing().countDownEffect->Hide();
      Playing().field->HideOhajikiGroundEffect();
      EachCharacter([](Character& character) { character.GetCharacterGuage()->QuickClose(); });
      CloseSideGauge();
      if (IsOwnGoal()) {
        Announcer::Say(Voice::OwnGoal);
      } else {
        PlayGoalMoment();
        CallGoal();
        CallScore();
      }
      if (f_goalMomentClipPlayed) return;
    }
  }
  SetViewMode(ViewMode::Figure, true);
  FocusOnBall();
  if (!foul && goalClipPlayEnabled) return;
  for (SideState& side : match.sides) {
    side.points.SetAddTTP(0);
    side.points.SetAddOhajikiPoint(0);
  }
  if (foul) SetPhase(turn.foulCount++ >= 2 ? PHASE_THREE_FOUL : PHASE_FOUL);
}

/// Of goals that are worth a second look.
void Game::PlayGoalMoment() {
  constexpr float FAST = 30;
  const Character* shooter = GetLastShootedCharacter();
  const bool special = f_specialMoves[SpecialMoveType::Shoot] != nullptr;
  if (shooter == nullptr || (!special && f_speedWhenBallEntersGoal < FAST)) return;
  using enum GoalMoment::ShootType;
  f_goalMoment->Play(*shooter, shooter->GetTeam(), special ? SpecialMove : IsOhajikiModeEnabled() ? Ohajiki : Normal);
  f_goalMomentClipPlayed = true;
}

void Game::CallGoal() {
  const Character* shooter = GetLastShootedCharacter();
  const bool special = f_specialMoves[SpecialMoveType::Shoot] != nullptr;
  const bool chained = special && shooter != nullptr && GetCharacterSpecialMoveUseTiming(shooter) == SpecialMoveUseTiming::ShootChain;
  Announcer::Say(chained ? Voice::ShootChainGoal : special ? Voice::SpecialMoveShootGoal : Voice::NormalShootGoal);
}

/// What the goal has changed. The announcer reminds of special moves only after a while without one.
void Game::CallScore() {
  constexpr int32_t GREAT_DIFFERENCE = 5;
  f_freeCountOfSpecialMove = 0;
  const int32_t left = Match().side(Team::Left).points.score(), right = Match().side(Team::Right).points.score();
  const int32_t lead = left - right;
  if ((f_leadTeam == Team::Right && lead > 0) || (f_leadTeam == Team::Left && lead < 0)) Announcer::Say(Voice::ReversalGoal);
  else if (lead == 0) Announcer::Say(Voice::TieGoal);
  else if (left + right == 1) Announcer::Say(Voice::FirstGoal);
  else if (std::abs(lead) >= GREAT_DIFFERENCE) Announcer::Say(Voice::GreatDifference);
  if (left != right) f_leadTeam = left > right ? Team::Left : Team::Right;
}

void Game::AddScore() {
  if (!goalScoreAdditionEnabled) return;
  const Team scored = Scores::AddGoal(Match());
  const Character* shooter = GetLastShootedCharacter();
  GoalHistory goal{.team = shooter == nullptr ? scored : shooter->GetTeam(), .half = GetHalf()};
  if (shooter != nullptr) goal.characterID = shooter->GetID();
  const MatchClock& clock = Match().clock;
  const bool battle = Work().gameInfo->formMatchInfo.type == Define::FormMatchType::SoccerBattle;
  goal.gameTime = battle ? Clocks::ElapsedSeconds(clock) : Clocks::DisplayTime(clock);
  goal.ownGoal = goal.team != scored;
  f_goalHistoryList.push_back(goal);
  if (shooter != nullptr) ++Match().character(shooter->no()).goalCount;
  UpdateContestsOfSides();
  OnScored();
  EachCharacter([&](Character& character) {
    character.PlayEvent(character.GetTeam() == goal.team ? GameEvent::AddPoint : GameEvent::LostPoint);
  });
  Playing().gameFooter->UpdateCharacterAllStatus(true);
}

/// The goal fell from the first play after a restart: it counts for nobody.
void Game::Foul() {
  if (GetPhaseTime() == 0) {
    characterChangeEnable = false;
    Playing().gameFooter->Close();
    PlayTelop(GetPhase() == PHASE_FOUL ? TelopType::Foul : TelopType::ThreeFoul);
    Announcer::Say(Voice::Foul);
  } else if (!IsTelopPlaying()) {
    ResetField(FieldResetType::Default);
    SetPhase(GetPhase() == PHASE_FOUL ? PHASE_TURN_CHANGE : PHASE_GIMMICK_MOVE);
  }
}

bool Game::IsGameFinished() {
  const Scores::Verdict verdict = Scores::JudgeGoal(Match(), Work().gameInfo->victoryConditionInfo, WorkArea::GetMyTeam());
  f_gameCleared = verdict.cleared;
  return verdict.finished;
}

// The end of a half

void Game::FinishGame() {
  f_lastSpecialMoveBattleWinTeam = Team::None;
  HideStatusConditionIcon();
  Playing().countDownEffect->Hide();
  Playing().scoreBoard->DisableTimeCountEffect();
  for (SideState& side : Match().sides) side.playClock.started = false;
  const Scores::Verdict verdict = Scores::JudgeTimeUp(Match(), Work().gameInfo->victoryConditionInfo, Playing().myTeam);
  f_gameCleared |= verdict.cleared;
  if (verdict.finished) return SetPhase(PHASE_GAME_SET);
  PlayTelop(TelopType::FirstHalfEnd);
  SetPhase(PHASE_HALF_TIME);
}

void Game::ResetStatusCondition() {
  EachCharacter([](Character& character) { character.GetStatusCondition().Reset(); });
}

/// Nobody acts and nothing moves any more.
void Game::CleanUp() {
  CloseFooterScreens();
  Playing().gameFooter->DisableButton();
  Playing().gameFooter->HideTurnEffect();
  for (const engine::Ref<Player>& player : f_players) {
    player->CancelControl({});
    player->ChangeScene(PlayerScene::Wait, false);
    player->EndTurn();
  }
  ResetOhajikiPoint();
  Playing().field->GetDynamicWorld()->Disable();
  characterChangeEnable = false;
  Playing().ball->HideGuideEffect();
  for (const Team team : {Team::Left, Team::Right}) {
    SetVisibleOfCharacterGuidEffect(team, false, false);
    Playing().scoreBoard->HideTacticsButton(team);
  }
  CancelEffectAll();
  HideStatusConditionIcon();
  Playing().gameCamera->StopShake();
  f_tactics->ResetTacticsEffect(Tactics::EffectType::All);
  CloseSideGauge();
  DisableOhajikiMode();
  ResetStatusCondition();
  f_tacticsPlayed = false;
  Match().turn.previousPassed = NO_OBJECT;
  Match().turn.previousPassedTurn = 0;
}

void Game::EndFirstHalf() {
  if (GetPhaseTime() == 0) {
    ResetMovieGameSpeed();
    CleanUp();
    Playing().scoreBoard->Open();
    SOUND::BGM().STOP();
    SOUND::SE().PLAY(Define::SE::EndOfFirstHalf);
    Announcer::Tell(Announcer::Type::FirstTimeEnd, Announcer::CloseMode::Auto);
    Announcer::Say(Voice::FirstHalfSession, true);
  } else if (!IsTelopPlaying()) {
    Playing().gameFooter->Close();
    SetPhase(PHASE_HALFTIME_RESULT_OPEN);
  }
}

void Game::HalfTimeResultOpen() {
  if (GetPhaseTime() > 0) {
    if (!f_halfTime) SetPhase(PHASE_HALFTIME_RESULT_CLOSE);
    return;
  }
  SetViewMode(ViewMode::Field, true);
  Playing().gameCamera->Demo(GameCamera::DemoType::Random);
  ResetSpecialMoveMotion();
  Playing().ball->Hide();
  HideCharacters();
  // What has appeared during play goes, what belongs to the stage stays.
  for (const engine::Ref<GimmickObject>& object : Playing().gimmick->GetGimmickObjects()) {
    if (object != nullptr && (object->info().type == Define::GimmickType::Item || object->info().type == Define::GimmickType::FixedItem)) object->Exit();
  }
  Playing().gimmick->Hide();
  f_gameItemGimmick->Reset();
  Playing().scoreBoard->Close();
  SetBallPosition();
  f_halfTime = AddTask(MakeTask<HalfTime>());
}

void Game::HalfTimeResultClose() {
  Playing().ball->Show();
  Playing().gimmick->Show();
  Turns::StartSecondHalf(Match());
  ReverseEnds();
  Match().clock.started = false;
  ShowCharacters();
  for (const engine::Ref<Player>& player : f_players) player->Init();
  Reset();
  SetPhase(PHASE_VS);
}

void Game::ReverseEnds() {
  Playing().cameraDirection = Playing().cameraFirstDirection = WorkArea::ReverseDirection(Playing().cameraDirection);
  ReflectCameraDirectionToFieldObject();
}

// The end of the match

void Game::GameSet() {
  if (GetPhaseTime() == 0) {
    SetGameSpeed(GameSpeed::Normal);
    CleanUp();
    f_gameFinished = true;
    Playing().scoreBoard->Open();
    SOUND::BGM().STOP();
    const GameInfo& gameInfo = *Work().gameInfo;
    const bool battle = gameInfo.formMatchInfo.type == Define::FormMatchType::SoccerBattle;
    if (IsTutorial() && battle && gameInfo.victoryConditionInfo.type != Define::VictoryCondition::None) f_gameCleared = true;
    OnGameFinished();
    if (battle) {
      SOUND::SE().PLAY(Define::SE::EndOfFirstHalf);
      return;
    }
    PlayTelop(TelopType::SecondHalfEnd);
    Announcer::Say(Voice::GameOver, true);
    SetPhase(PHASE_RESULT);
  } else if (GetPhaseTime() == 30) {
    const bool draw = Match().sides[0].points.score() == Match().sides[1].points.score() && Work().gameInfo->stageInfo()->IsNetworkBattle();
    PlayTelop(draw ? TelopType::Draw : f_gameCleared ? TelopType::Win : TelopType::Lose);
    SetPhase(PHASE_RESULT);
  }
}

/// The player has given up: once the backend knows it, nothing is left to resume.
void Game::EndConnect() {
  if (GetPhaseTime() == 0) {
    // Before anything is saved, the player's characters are themselves again.
    TeamParam& own = *GetTeamParam(WorkArea::GetMyTeam());
    own.DisableFriendBattleRule();
    own.DisableBoostItem();
    own.DisableRankingTicketCorrection();
  }
  if (Work().network != nullptr && f_gameRetire == nullptr) {
    const Team mine = WorkArea::GetMyTeam();
    const bool losing = Match().side(mine).points.score() < Match().side(Turns::Opponent(mine)).points.score();
    if (Work().recordManager != nullptr) Work().recordManager->RecordGameRetired(*Work().gameInfo);
    const bool person = Work().gameInfo->stageInfo()->IsNetworkBattle() && Playing().opponent != nullptr;
    f_gameRetire = Network::MakeRequest<Network::Connector::GameRetire>(losing, person ? Playing().opponent->numTrophies : 0);
    Work().network->RequestToServer(f_gameRetire, Network::IconType::Small, true);
  }
  if (f_gameRetire != nullptr && !f_gameRetire->IsSuccess()) return;
  Work().gameSaveData->Delete();
  Exit();
}

void Game::Result() {
  // Whoever has put the device away by now may find it asleep.
  if (GetPhaseTime() == DEVICE_SLEEP_DISABLE_TIME_BY_RESULT) KeepScreenOn(false);
  if (f_result == nullptr) {
    if (IsTelopPlaying()) return;
    SaveGameData();
    ResetSpecialMoveMotion();
    CancelEffectAll();
    HideStatusConditionIcon();
    Playing().gimmick->Hide();
    CloseSideGauge();
    TeamParam& mine = *GetTeamParam(WorkArea::GetMyTeam());
    mine.DisableFriendBattleRule();
    mine.DisableBoostItem();
    mine.DisableRankingTicketCorrection();
    // A match on trial is played for nothing.
    if (Work().network == nullptr) return EndResult(EXIT_CODE_PLAYEND);
    f_result = MakeTask<GameResult>();
    Playing().result = AddTask(f_result);
  } else if (f_result->IsExited()) {
    EndResult(std::exchange(f_result, nullptr)->GetExitCode());
  }
}

/// The result has the same codes.
void Game::EndResult(int32_t exitCode) {
  if (exitCode == EXIT_CODE_PLAYEND || exitCode == EXIT_CODE_PLAYEND_HOME) {
    SOUND::BGM().PLAY(Choices().lastHomePlayedBGM, 2, true);
  } else {
    SOUND::SE().STOP_ALL(2);
    SOUND::BGM().PLAY(Define::BGM::Trekkal, 2, true);
  }
  SetExitCode(exitCode);
  f_nextPhase = -1;
  SetPhase(PHASE_TIPS_OPEN);
}

}  // namespace Orvane
