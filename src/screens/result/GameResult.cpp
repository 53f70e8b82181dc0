/*
 * Takes a finished match from its rewards to the way out: it reports the end to the server, then
 * leads through the pages for score, rewards, event and experience, and may offer a retry. OnAwake
 * builds the rewards while the match still exists, ItemCheck sends them, and Load goes on only
 * after the server has agreed. From then on each page sets the next phase when it is left. Phases
 * that aren't handled here belong to ResultPages. Time 0 of a phase serves as its entry, so code
 * that returns to a page sets a later time.
 */
#include "screens/result/GameResult.h"

#include "analytics/GameLog.h"
#include "assets/Resource.h"
#include "assets/SoundPlayers.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Wrap.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Rankings.h"
#include "masterdata/Teams.h"
#include "match/gimmicks/GameFixedItemGimmick.h"
#include "match/hud/GameFooter.h"
#include "match/hud/ScoreBoard.h"
#include "match/hud/StampMenu.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Game.h"
#include "match/play/GameView.h"
#include "match/play/GameScoreAttack.h"
#include "match/play/MatchDisplay.h"
#include "match/play/Playing.h"
#include "match/play/SpecialRewardChecker.h"
#include "match/show/Announcer.h"
#include "match/clips/LineupClip.h"
#include "player/GameSaveData.h"
#include "player/LocalSaveData.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "screens/home/Header.h"
#include "screens/league/LeagueResult.h"
#include "screens/character/CharacterGet.h"
#include "screens/result/ConfettiEffect.h"
#include "screens/result/FanGetEffect.h"
#include "screens/result/GameAdviceDialog.h"
#include "screens/result/GameResultMenu.h"
#include "screens/result/ResultExtras.h"
#include "screens/result/ScoreAttackResult.h"
#include "screens/result/WeakenOffer.h"
#include "screens/stage/StageDetail.h"
#include "screens/training/TrainingGroundHeader.h"
#include "script/tutorial/TutorialPlayer.h"
#include "ui/Dialog.h"
#include "ui/Screens.h"
#include "ui/Wipe.h"

namespace Orvane {

using Category = StageCategory;
using Button = Footer::Button;

GameResult::GameResult() = default;
GameResult::~GameResult() = default;

void GameResult::OnAwake() {
  ResultPages::OnAwake();
  SetName("GameResult");

  const Game& game = *Playing().game;
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  f_losed = !game.IsGameCleared();
  // The header may already exist, as it is shared through Work(). A new one is added under main
  // instead of under this result.
  if (Work().header == nullptr) Work().header = AddTask(MakeTask<Header>(), Work().main);
  const StageSettingInfo* setting = Data::GetStageSettingInfo(stage.ID, Define::DifficultyLevel::Lv1);
  const bool battle = setting != nullptr && setting->formMatchInfo != nullptr &&
                      setting->formMatchInfo->type == Define::FormMatchType::SoccerBattle;
  const auto members = battle ? TeamParam::MemberCategory::Main : TeamParam::MemberCategory::All;
  const auto scoreOf = [](GameTeam team) { return Match().side(team).points.score(); };
  TeamParam& myTeam = *game.GetTeamParam(WorkArea::GetMyTeam());
  // Some skills make more of a match.
  myTeam.CalcCorrectionSkill();
  if (Playing().specialRewardChecker != nullptr) Playing().specialRewardChecker->DetermineSpecialReawerdCount();
  // Built after the skill correction and the special rewards above, because the powers and counts
  // read here depend on what those calls have settled.
  f_rewards = std::make_unique<MatchRewards>(MatchRewards::Match{
      .stage = stage,
      .myTeam = myTeam,
      .enemyPower = game.GetTeamParam(WorkArea::GetEnemyTeam())->CalcTeamPower(members, true),
      .cleared = !f_losed,
      .achievements = *Playing().achievementChecker,
      .myPower = myTeam.CalcTeamPower(members, true),
      .score = scoreOf(WorkArea::GetMyTeam()),
      .draw = scoreOf(WorkArea::GetMyTeam()) == scoreOf(WorkArea::GetEnemyTeam()),
      .soccerBattle = battle,
      .fixedItems = game.GetFixedItemGimmick()->items(),
  });
  f_rewards->GrantExperience();
  if (stage.category == Category::TrainingGround) AddTrainingGroundHeader();
  CountLosses();
  // Saved after the experience is granted; the items follow later, in ItemCheck.
  f_rewards->SaveClearData();
}

/// Whoever loses a stage of the story again and again is helped.
void GameResult::CountLosses() const {
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  // A win, or any stage outside the story, breaks the series. Two losses in stage A count 2, a
  // loss in B then starts at 1, and so does a return to A.
  if (!f_losed || stage.category != Category::Normal) {
    Playing().loseRetryCount = 0;
  } else if (Playing().loseRetryStageID == stage.ID) {
    ++Playing().loseRetryCount;
  } else {
    Playing().loseRetryStageID = stage.ID;
    Playing().loseRetryCount = 1;
  }
}

void GameResult::RunPhase() {
  switch (GetPhase()) {
    case PHASE_ITEM_CHECK: return ItemCheck();
    case PHASE_LOAD: return Load();
    case PHASE_SCORE: return Score();
    case PHASE_RANKING: return League();
    case PHASE_RANKING_BOSS: return Rivals();
    case PHASE_REWARD: return Reward();
    case PHASE_ADVICE: return Advice();
    case PHASE_CONFIRM_WEAKEN: return OfferWeakening();
    case PHASE_CONFIRM_RETRY: return ConfirmRetry();
    // This phase does nothing on its own and lasts until a call from elsewhere sets another.
    case PHASE_RETRY_CONNECT: return;
    case PHASE_RETRY_WIPEOUT: return WipeOutForRetry();
    case PHASE_EVENT_ENDED: return EndEvent();
    case PHASE_STOP_REPEAT: return StopRepeat();
    default: return ResultPages::RunPhase();
  }
}

void GameResult::OnDestroy() {
  EndConfetti();
  Resource::UnloadUnusedAssets();
}

// What the match was for

/// Null in every other match. A mini convention counts with it, too, but its points are those of a league.
const GameScoreAttack* GameResult::GetScoreAttack() {
  const RankingInfo* ranking = Data::GetRankingInfo(Work().gameInfo->rankingID);
  return ranking != nullptr && ranking->type == Define::RankingType::ScoreAttack ? Playing().game->GetScoreAttack() : nullptr;
}

namespace {
/// What the log is to know, before the end is reported.
void TellOfResult(const LeagueScore& score, const GameScoreAttack* scoreAttack) {
  GameLog& log = GameLog::Current();
  log.comWeakenEnabled = Playing().game->IsWeakened();
  log.restartAutoEnabled = Work().gameInfo->autoRestartCount > 0;
  // The score attack is asked first, because ItemCheck finds it within a league, too. The bonus of
  // a league is what remains: a total of 1300 with 1000 from the match and 100 from items leaves
  // 200. Outside both, the scores aren't touched.
  if (scoreAttack != nullptr)
    log.rankingScores = {
        .base = engine::Wrap::Saturated(scoreAttack->CalcAddScoreTotalPoints(), scoreAttack->CalcRateScoreTotalPoints()),
        .bonus = scoreAttack->CalcSkillBonusPoints(),
        .item = scoreAttack->GetItemBoostPoint()};
  else if (LeagueScore::IsLeague())
    log.rankingScores = {.base = score.match(), .bonus = score.total() - score.match() - score.items, .item = score.items};
}
}  // namespace

void GameResult::ItemCheck() {
  if (Work().header->IsLoading()) return;
  // The items have to be granted before the request is made below, since that takes
  // f_rewards->earned.
  f_rewards->GrantItems();
  if (LeagueScore::IsLeague()) {
    f_leagueScore = LeagueScore::Count(*Playing().game);
    const GameScoreAttack* scoreAttack = GetScoreAttack();
    Work().gameInfo->rankingAcquiredScore = scoreAttack != nullptr ? scoreAttack->CalcTotalScorePoints() : f_leagueScore.total();
    // Kept for the page of the rivals, which Rivals() opens much later.
    f_rivalPower = LeagueScore::SaveBossDamage(*Playing().game);
  }
  // The log has to be complete before the request that reports the end.
  TellOfResult(f_leagueScore, GetScoreAttack());
  Work().network->EnableConnect();
  f_gameEnd = Network::MakeRequest<Network::Connector::GameEnd>(Work().gameInfo, f_rewards->earned);
  Work().network->RequestToServer(f_gameEnd, Network::IconType::Small, false);
  // The menu loads while the request is under way, and Load() waits for both.
  f_resultMenu = AddTask(MakeTask<GameResultMenu>(*f_rewards));
  LoadBenchFigure();
  SetPhase(PHASE_LOAD);
}

void GameResult::Load() {
  // The first page opens with it.
  if (f_lineupClipDirector != nullptr) return;
  // Neither the menu, the answer nor a telop may be pending when the lineup starts.
  if (f_resultMenu->IsLoading() || f_gameEnd->IsConnecting() || Hud().IsTelopPlaying()) return;
  if (!f_gameEnd->IsSuccess()) {
    // Nothing was saved: the match can be resumed, and earns the same again. A repeated one would take its place.
    Work().gameInfo->autoRestartCount = 0;
    return SetPhase(PHASE_EXIT);
  }
  // Deleted only after a success, since after a failure the save is what the match is resumed
  // from.
  Work().gameSaveData->Delete();
  if (TutorialPlayer* tutorial = Screens().tutorialPlayer) tutorial->OnGameEndConnect();
  // The phase stays PHASE_LOAD, and the check at the top keeps the lineup from being started a
  // second time.
  StartLineup();
}

void GameResult::OpenResult() {
  SOUND::BGM().PLAY(f_losed ? Define::BGM::Lose : Define::BGM::Win, 2, true);
  Playing().scoreBoard->Close();
  Playing().gameFooter->Close();
  Work().header->Open();
  Work().header->DisableButton(Header::Button::Num);
  Footer& footer = *Work().footer;
  footer.SetButtonLabel(Button::Center, Data::GetText("BUTTON_NEXT", true));
  footer.Open();
  footer.Open(Button::Center, 0, true);
  const Define::FormMatchType format = Work().gameInfo->formMatchInfo.type;
  // Soccer battles and training have no page for goals and go straight to the rewards, unless the
  // stage is a network battle.
  const bool goalsCount = format != Define::FormMatchType::SoccerBattle && format != Define::FormMatchType::Training;
  SetPhase(goalsCount || Work().gameInfo->stageInfo()->IsNetworkBattle() ? PHASE_SCORE : PHASE_REWARD);
}

// Pages

void GameResult::Score() {
  StampMenu* stamps = Playing().stampMenu;
  if (GetPhaseTime() == 0) {
    f_resultMenu->OpenMenu(GameResultMenu::MENU_SCORE);
    if (stamps != nullptr) stamps->Offer(StampDecks::Scene::Result);
    using Voice = Define::AnnouncerVoice;
    // Compared by the logged score, so a draw is announced as one whether or not it cleared the
    // stage.
    const bool draw = GameLog::Current().myScore == GameLog::Current().enemyScore;
    Announcer::Say(draw                         ? Voice::ResultTying
                   : Random::NextInt(2, 0) != 0 ? Voice::ResultGeneralPurpose2
                                                : Voice::ResultGeneralPurpose1);
    Announcer::Say(Voice::ResultEnd);
  }
  AutoSended();
  if (!IsCenterDecidedEnd()) return;
  // The next page has to begin its own count, or it would be sent on too early.
  f_autoSendingCounter = 0;
  if (stamps != nullptr) stamps->Close();
  f_resultMenu->CloseMenu(GameResultMenu::MENU_SCORE);
  SetPhase(PHASE_REWARD);
}

/// The feats of this match light up one by one; a touch lights them all.
void GameResult::Reward() {
  constexpr int32_t LIT = 10, ENDED = 15;
  const Category category = Work().gameInfo->stageInfo()->category;
  if (GetPhaseTime() == 0) {
    f_resultMenu->HideAutomationGuide();
    f_resultMenu->OpenMenu(GameResultMenu::MENU_REWARD);
    if (category == Category::Normal || category == Category::Pickup || category == Category::EventNoDifficulty ||
        category == Category::StrongEnemy)
      f_resultMenu->OpenMenu(GameResultMenu::MENU_MISSION);
    // Without new feats to light up, the phase changes on its first tick.
    if (f_losed || category == Category::Tutorial || category == Category::Training) return SetPhase(PHASE_ITEM_GET);
  }
  const auto light = [this] {
    // The index moves on even if the feat isn't new, so both callers have to check it against
    // ACHIEVEMENT_NUM first.
    const bool cleared = f_rewards->newAchieved[static_cast<size_t>(f_rewardCount)];
    if (cleared) f_resultMenu->SetLightningOn(f_rewardCount);
    ++f_rewardCount;
    return cleared;
  };
  if (input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::Began) {
    bool lit = false;
    while (f_rewardCount < MatchRewards::ACHIEVEMENT_NUM) lit |= light();
    if (lit) SOUND::SE().PLAY(Define::SE::MinigameBonusB);
    return SetPhase(PHASE_ITEM_GET);
  }
  if (GetPhaseTime() == LIT && f_rewardCount < MatchRewards::ACHIEVEMENT_NUM) {
    const bool lit = light();
    if (lit) SOUND::SE().PLAY(Define::SE::MinigameBonusB);
    // After a lit feat the time goes back to 1, which leaves a pause before the next. Otherwise it
    // goes to 9, so the next feat has its turn right away. It never goes back to 0, which would
    // open the menus again. Once all are done, the time runs on to 15 and ends the phase.
    return SetPhaseTime(lit ? 1 : LIT - 1);
  }
  if (GetPhaseTime() >= ENDED) SetPhase(PHASE_ITEM_GET);
}

void GameResult::OnRewardsShown() { LeagueScore::IsLeague() ? SetPhase(PHASE_RANKING) : ResultPages::OnRewardsShown(); }

/// What the match has meant to the player's place in its event.
void GameResult::League() {
  const StageInfo& stage = *Work().gameInfo->stageInfo();
  if (GetPhaseTime() == 0) {
    // A score attack has its own page with its own points; each other event of this kind shows the
    // league score counted in ItemCheck.
    const GameScoreAttack* scoreAttack = GetScoreAttack();
    if (scoreAttack != nullptr)
      OpenEventResult(MakeTask<ScoreAttackResult>(*scoreAttack, *Data::GetRankingInfo(Work().gameInfo->rankingID), *f_gameEnd));
    else OpenEventResult(MakeTask<LeagueResult>(f_leagueScore, *f_gameEnd));
  }
  if (!IsEventResultLeft()) return;
  // In a score attack they are as strong as ever in the next match.
  const bool rivals = stage.category == Category::RankingBoss && GetScoreAttack() == nullptr &&
                      stage.enemyTeamInfo != nullptr && stage.enemyTeamInfo->captainInfo != nullptr;
  SetPhase(rivals ? int32_t{PHASE_RANKING_BOSS} : PHASE_LEVELUP);
}

/// What the match has meant to the rivals who came to the event.
void GameResult::Rivals() {
  if (GetPhaseTime() == 0) {
    // A cleared match is always shown as a win. Otherwise the logged result tells a draw from a
    // defeat, and the cheers below follow it.
    const Define::GameResult result = f_losed ? GameLog::Current().gameResult : Define::GameResult::Win;
    SOUND::SE().PLAY(Define::SE::Specialmove);
    SOUND::SE().PLAY(!f_losed                             ? Define::SE::CheerHigh
                     : result == Define::GameResult::Draw ? Define::SE::Cheer
                                                          : Define::SE::CheerLow);
    OpenEventResult(MakeTask<RivalResult>(*Work().gameInfo->stageInfo(), result, f_rivalPower));
  }
  if (IsEventResultLeft()) SetPhase(PHASE_LEVELUP);
}

void GameResult::OpenEventResult(engine::Own<Menu> page) {
  f_resultMenu->HideAutomationGuide();
  // The member keeps the page reachable for IsEventResultLeft(), which asks it on each tick.
  f_eventResult = std::move(page);
  AddTask(f_eventResult);
}

bool GameResult::IsEventResultLeft() {
  if (!f_eventResult->IsOpened()) return false;
  // A busy page doesn't count towards going on by itself, but the player's own press is accepted
  // below even then.
  if (!f_eventResult->IsBusy()) AutoSended();
  if (!IsCenterDecidedEnd()) return false;
  f_autoSendingCounter = 0;
  // The closing is only started here. The caller changes the phase on true, so the next page
  // doesn't wait for it.
  f_eventResult->Close();
  return true;
}

void GameResult::LevelUp() {
  // Advice() returns to this phase with time 1, so the retry button isn't opened twice.
  if (GetPhaseTime() == 0 && CanRetry()) {
    Work().footer->SetButtonLabel(Button::Retry, Data::GetText(f_losed ? "BUTTON_RETRY" : "BUTTON_AGAIN", true));
    Work().footer->Open(Button::Retry, 0, true);
  }
  if (!ShowExperience()) return;
  // Comes before advice and buttons: a repeated run halts as soon as a character has reached its
  // level cap.
  if (IsRepeating() && f_rewards->ExistLevelcapCharacter()) return SetPhase(PHASE_STOP_REPEAT);
  const bool advised = f_losed && !IsRepeating() && Work().localSaveData->config.gameAdviceEnabled && GameAdviceDialog::Exists();
  // The flag is set in the same step that reads it, and only if advice is due, so it is given once
  // for each result.
  if (advised && !std::exchange(f_adviceGiven, true)) return SetPhase(PHASE_ADVICE);
  if (IsCenterDecidedEnd()) Leave();
  else if (Work().footer->IsButtonDecidedEnd(Button::Retry)) IsWeakenOffered() ? SetPhase(PHASE_CONFIRM_WEAKEN) : StartRetry();
}

/// After a defeat.
void GameResult::Advice() {
  if (GetPhaseTime() == 0) {
    Work().footer->DisableAllButton();
    f_gameAdviceDialog = MakeTask<GameAdviceDialog>();
    AddTask(f_gameAdviceDialog);
  }
  if (!f_gameAdviceDialog->IsExited()) return;
  f_gameAdviceDialog = nullptr;
  // The footer stays disabled on this way; only the return to the experience page enables it here.
  if (IsWeakenOffered()) return SetPhase(PHASE_CONFIRM_WEAKEN);
  Work().footer->EnableAllButton();
  SetPhase(PHASE_LEVELUP);
  // Skips the first tick of the experience page, which has been run before.
  SetPhaseTime(1);
}

bool GameResult::IsNoticeRead(std::string_view textName) {
  // Made to be called on every tick: the first call opens the dialog, and later ones ignore the
  // text and wait. After it is read the reference is cleared, so that another notice can follow.
  if (f_OKDialog == nullptr) {
    f_OKDialog = MakeTask<OKDialog>(Data::GetText(textName, true));
    f_OKDialog->SetOpenSound(Define::SE::Alarm);
    AddTask(f_OKDialog);
  }
  if (!f_OKDialog->IsExited()) return false;
  f_OKDialog = nullptr;
  return true;
}

void GameResult::End(int32_t exitCode) {
  // The stadium goes on with the next match by itself.
  GameInfo& match = *Work().gameInfo;
  // The stage and the remaining count must be stored before the block below sets autoRestartCount
  // to 0.
  if (exitCode == EXIT_CODE_EXIT && IsRepeating() && match.stageInfo()->category == Category::Stadium) {
    Choices().interruptedStageID = match.stageInfo()->ID;
    Choices().stadiumBattleAutoPlayCount = match.autoRestartCount;
  }
  // A retry keeps the repeat count, the continues and the chosen event, because the same match
  // starts again.
  if (exitCode != EXIT_CODE_RETRY) {
    match.autoRestartCount = GameLog::Current().continuedCount = 0;
    Choices().selectedEventID = -1;
  }
  // Null if the server's answer was a failure, since Load() then leaves without a lineup.
  if (f_lineupClipDirector != nullptr) f_lineupClipDirector->Exit();
  Work().footer->Close();
  Work().header->Close();
  HideBaseAll();
  // An event that has ended overrides every exit code, even a retry, while the steps above still
  // went by the code passed in.
  SetExitCode(f_eventEnded ? EXIT_CODE_HOME : exitCode);
  Exit();
}

}  // namespace Orvane
