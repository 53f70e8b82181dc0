// What a match costs, and what it gives.
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "analytics/GameLog.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/MailRequests.h"
#include "engine/Device.h"
#include "framework/Define.h"
#include "masterdata/Areas.h"
#include "masterdata/Data.h"
#include "masterdata/Stages.h"
#include "match/play/AchievementChecker.h"
#include "match/play/Game.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"
#include "player/HomeEntities.h"
#include "player/Item.h"
#include "player/LocalSaveData.h"
#include "player/MailEntities.h"
#include "player/NetworkPlayer.h"
#include "player/NewPlayer.h"
#include "player/Ranking.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/StageEntities.h"
#include "player/records/RecordManager.h"
#include "player/strength/CharacterStatus.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "rules/StageProgress.h"
#include "screens/startup/GameRestartConfirm.h"
#include "ui/Dialog.h"
#include "ui/Wipe.h"

using namespace Orvane;
using namespace Orvane::Network::Connector;
using Network::ServerConnector;
using Network::Session;

namespace {

constexpr int32_t STAGE = 290070101, NEXT_STAGE = 290070102;

// Each test starts with a player who has a team, has entered the area of the stage, and is saved
// on the backend. Calling Begin within a test starts the game again from that file, so what was
// changed in memory and not sent is lost. Tests use this both to check what was kept and to get
// back to a known state.
class MatchRewardsTest : public testing::Test {
 protected:
  // Begin comes first, because it sets the session and the stage that the other steps use. The new
  // player is made only here and not in Begin, which would otherwise overwrite what the backend
  // returns.
  MatchRewardsTest() {
    Begin();
    CreateNewPlayer(Work().GetUnixTime());
    GiveFirstTeam();
    StageProgress::Enter(*Data::GetAreaInfo(stage->areaID));
    session->Save();
  }
  ~MatchRewardsTest() override {
    session = nullptr;
    CharacterStatus::totalParamAutoCalculated = false;
  }

  /// Whatever ran before is killed.
  void Begin() {
    // The old session must be gone before the new one is made. Assigning directly would construct
    // the new one first, and the destructor of the old would then take away the backend's file
    // that the new one had set.
    session = nullptr;
    session = std::make_unique<Session>(folder.path + "backend.db");
    session->player.EndLoad();
    CharacterStatus::totalParamAutoCalculated = true;
    // Looked up anew, since each Session loads the master data again.
    stage = Data::GetStageInfo(STAGE, Define::DifficultyLevel::Lv1);
    Work().gameInfo = std::make_shared<GameInfo>(STAGE, Define::DifficultyLevel::Lv1);
  }
  TeamEntity& Team() { return *session->player.teamDictionary.begin()->second; }
  // Reads without a check, so the player must already have an entity for this stage.
  StageEntity& Stage(int32_t ID) { return *session->player.stageDictionary[ID][Define::DifficultyLevel::Lv1]; }

  /// The result of one match on the stage.
  std::unique_ptr<MatchRewards> Play(bool cleared) {
    // Team and achievements are kept in the fixture, not in locals, so that they are still there
    // when the caller reads the rewards. The next call replaces them. GameEnd is not sent here; a
    // test that needs the backend to know of the match sends it with the earned part.
    team = std::make_unique<TeamParam>(session->player.GetSelectedTeamNo());
    achievements = std::make_unique<AchievementChecker>(*stage);
    auto rewards = std::make_unique<MatchRewards>(MatchRewards::Match{*stage, *team, 5000, cleared, *achievements});
    rewards->GrantExperience();
    rewards->SaveClearData();
    rewards->GrantItems();
    return rewards;
  }

  const TemporaryFolder folder;
  std::unique_ptr<Session> session;
  StageInfo* stage = nullptr;
  std::unique_ptr<TeamParam> team;
  std::unique_ptr<AchievementChecker> achievements;
};

}  // namespace

TEST_F(MatchRewardsTest, AMatchIsPaidOnceAndKnownAfterAKill) {
  Work().gameInfo->cost = 3;
  const auto start = [this] { return session->Send<GameStart>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo)); };
  ASSERT_TRUE(start()->IsSuccess());
  // The player begins with 5, so a cost of 3 leaves 2.
  EXPECT_EQ(session->player.home->stamina(), 2);
  const int32_t gameID = session->player.battle->gameID;
  EXPECT_GE(gameID, 1'000'000'000);
  EXPECT_EQ(Work().gameSaveData->gameInfo.gameID, gameID);
  Begin();
  EXPECT_EQ(session->player.home->stamina(), 2);
  EXPECT_EQ(session->player.battle->gameID, gameID);
  EXPECT_EQ(session->player.battle->stageID, STAGE);

  // It does not take place after all: no more comes back than there was.
  Work().gameInfo->cost = 3;
  // Giving back 3 on top of 4 would make 7; the value from before the match limits it to 5.
  Work().gameInfo->valueBeforeConsumeCost = 5;
  session->player.home->SetStamina(4);
  ASSERT_TRUE(session->Send<GameCancel>(Work().gameInfo)->IsSuccess());
  EXPECT_EQ(session->player.home->stamina(), 5);
  EXPECT_EQ(session->player.battle->gameID, -1);
}

TEST_F(MatchRewardsTest, WhoCannotPlayPaysNothing) {
  const int32_t bench = Team().memberIDs[5], captain = Team().captainID;
  // Each row spoils one condition and expects its own error. A cost of 6 is more than the 5 the
  // player has, -1 leaves a place empty, and 1 as captain is nobody in the team. Storage is ample
  // unless a row names less.
  const struct {
    const char* what;
    int32_t cost, bench, captain;
    int32_t error;
    float megabytes = 1000;
  } CASES[] = {
      {"stamina", 6, bench, captain, ServerConnector::CUSTOM_ERROR_ID_SHORTAGE_STAMINA},
      {"a free place", 1, -1, -1, ServerConnector::CUSTOM_ERROR_ID_SHORTAGE_MEMBER},
      {"no captain", 1, bench, 1, ServerConnector::CUSTOM_ERROR_ID_NOT_SET_CAPTAIN},
      {"a full phone", 1, bench, captain, GameStart::CUSTOM_ERROR_ID_STORAGE_FULL, 50},
  };
  for (const auto& c : CASES) {
    SCOPED_TRACE(c.what);
    // Starts from the saved team again, so that the changes of the case before do not add to this
    // one.
    Begin();
    Work().gameInfo->cost = c.cost;
    Team().memberIDs[5] = c.bench;
    Team().captainID = c.captain;
    engine::Device::Current().freeStorage = c.megabytes;
    const auto request = session->Send<GameStart>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo));
    ASSERT_NE(request->GetFailure(), nullptr);
    EXPECT_EQ(request->GetFailure()->info.code, Network::ErrorCode::Custom(c.error));
    // The refusal has to come before anything is paid or a match is noted.
    EXPECT_EQ(session->player.home->stamina(), 5);
    EXPECT_EQ(session->player.battle->gameID, -1);
  }
}

TEST_F(MatchRewardsTest, AMatchOfTheLastSeasonCountsInNeither) {
  constexpr int32_t CUP = 500040100, CUP_STAGE = 510000401;
  const auto season = std::make_shared<Ranking>();
  season->ID = CUP;
  season->openDate = Work().GetUnixTime();
  Ranking::List() = {season};
  BattleEntity& battle = *session->player.battle;
  // The number serves as offset and as expected count. With 0 the match began one second before
  // the season opened and does not count; with 1 it began in the first second of the season and
  // does.
  for (const int32_t plays : {0, 1}) {
    battle.stageID = CUP_STAGE;
    battle.eventID = CUP;
    battle.startDate = season->openDate - 1 + plays;
    ASSERT_TRUE(session->Send<GameRetire>(false, 0)->IsSuccess());
    EXPECT_EQ(RecordManager::GetRankingRecord(CUP).numRandomMatchPlays[0], plays);
    // The same for one that goes on to its end.
    RecordManager().RecordGameFinished(*battle.CreateGameInfo(), 1, 0, false, &Team());
    // Giving up and finishing add one each, so the second round ends at 2 and the first still at
    // 0.
    EXPECT_EQ(RecordManager::GetRankingRecord(CUP).numRandomMatchPlays[0], 2 * plays);
  }
}

TEST_F(MatchRewardsTest, TheResultPromisesWhatComes) {
  constexpr int32_t PIGGY_BANK = 360700021;
  // In use during the match, it adds half to the points that are paid directly: 50 on top of 100.
  // The 300 of the first victory come by mail and get no addition.
  Item::Use(PIGGY_BANK);
  stage->firstClearItems[0].ID = Define::ITEM_ID_POINT;
  stage->firstClearItems[0].num = 300;
  const auto rewards = Play(true);
  // Rewards are told apart by their number, so the 300 set above must not occur a second time.
  const auto find = [&rewards](int32_t num) { return std::ranges::find(rewards->getItemList, num, &ResultReward::numItems); };
  ASSERT_NE(find(300), rewards->getItemList.end());
  EXPECT_EQ(find(300)->addItems, 0) << "the backend hands it out as it is";
  EXPECT_TRUE(find(300)->mailed);
  ASSERT_NE(find(100), rewards->getItemList.end());
  EXPECT_EQ(find(100)->addItems, 50);
  EXPECT_FALSE(find(100)->mailed);
}

TEST_F(MatchRewardsTest, TheFirstVictoryGivesOnceAndOpensTheNextStage) {
  EXPECT_EQ(Stage(NEXT_STAGE).releaseDate, 0);
  const auto presents = [this] { return session->Send<MailGet>(MailGet::Type::MailListGet)->mailList.size(); };
  const size_t before = presents();
  const auto first = Play(true);
  ASSERT_FALSE(first->earned.firstClearItems.empty());
  EXPECT_GT(Stage(STAGE).firstClearDate, 0);
  EXPECT_GT(Stage(NEXT_STAGE).releaseDate, 0);
  ASSERT_TRUE(session->Send<GameEnd>(Work().gameInfo, first->earned)->IsSuccess());
  Begin();
  // Read after a restart, so the presents come from the backend: one for each item of the first
  // victory.
  EXPECT_EQ(presents(), before + first->earned.firstClearItems.size());
  EXPECT_GT(Stage(STAGE).firstClearDate, 0);
  EXPECT_TRUE(Play(true)->earned.firstClearItems.empty());
}

TEST_F(MatchRewardsTest, NobodyMissesASecretThatIsStillToBeFound) {
  constexpr int32_t SECRET = 290070110;
  stage = Data::GetStageInfo(290070106, Define::DifficultyLevel::Lv1);
  const AreaInfo& area = *Data::GetAreaInfo(stage->areaID);
  // With all other stages won, the secret is the only thing that can still change the progress of
  // the area.
  for (const StageInfo* each : StageProgress::GetStages(area))
    if (each->type != Define::StageType::Secret) Stage(each->ID).firstClearDate = 1;
  const auto progress = [&area] { return Work().GetAreaProgress(area, Define::DifficultyLevel::Lv1); };
  Play(false);
  // As long as the secret has not been found, the area counts as cleared. Once it is found but not
  // yet won, the progress falls back to Playing, as the check after the victory shows.
  EXPECT_EQ(progress(), Define::MapProgress::Cleared);
  EXPECT_EQ(Stage(SECRET).releaseDate, 0);
  // It asks for a victory without special moves, and nobody makes one here.
  Play(true);
  EXPECT_GT(Stage(SECRET).unlockDate, 0);
  EXPECT_EQ(Stage(stage->ID).clearSecretAchievementStageIDs[0], SECRET);
  EXPECT_EQ(progress(), Define::MapProgress::Playing);
  // The map tells of it once, even when the game has ended before it could.
  session->player.areaDictionary[area.ID]->releaseDate = 1;
  // Both choices are emptied first, so that the result shows what this entry alone has set.
  const auto enter = [&area] {
    Choices().unlockConditionSatisfiedStageID = Choices().selectedTrekkalStageID = 0;
    StageProgress::Enter(area);
    return Choices().unlockConditionSatisfiedStageID;
  };
  EXPECT_EQ(enter(), SECRET);
  // The map points to the stage whose victory uncovered the secret, not to the secret itself.
  EXPECT_EQ(Choices().selectedTrekkalStageID, stage->ID);
  StageProgress::ForgetUntold(area);
  EXPECT_EQ(enter(), 0);
}

TEST_F(MatchRewardsTest, TwoSecretsOfAStageAreFoundOneAfterTheOther) {
  stage = Data::GetStageInfo(290070106, Define::DifficultyLevel::Lv1);
  StageInfo& first = *Data::GetStageInfo(290070110, Define::DifficultyLevel::Lv1);
  StageInfo& second = *Data::GetStageInfo(290070111, Define::DifficultyLevel::Lv1);
  // With the same type and conditions as the first, the second secret could be uncovered by the
  // very same victory. Each victory must still open only one of them, in the order of the list.
  second.type = first.type;
  second.releaseConditionInfos = first.releaseConditionInfos;
  stage->unlockStageInfoList.push_back(&second);
  const auto play = [&] {
    Play(true);
    return std::pair(Stage(first.ID).releaseDate > 0, Stage(second.ID).releaseDate > 0);
  };
  EXPECT_EQ(play(), std::pair(true, false));
  EXPECT_EQ(play(), std::pair(true, true));
}

TEST_F(MatchRewardsTest, ADefeatTeachesHalfAndGivesNothing) {
  // The two matches run in this order on the same player, so the experience of the defeat comes on
  // top of that of the victory.
  const auto won = Play(true), lost = Play(false);
  for (size_t i = 0; i < won->getExperiences.size(); ++i) {
    // With 1 the half would be 0, and a defeat that teaches nothing would pass unnoticed.
    EXPECT_GT(won->getExperiences[i], 1);
    EXPECT_EQ(lost->getExperiences[i], won->getExperiences[i] / 2);
  }
  EXPECT_TRUE(lost->getItemList.empty());
  // The page counts up to what the members have by now.
  while (!won->CountUpExperience()) {}
  // The entity on the page stops at the state after the victory, while the player's own has
  // learned from the defeat as well. The difference is exactly what the defeat gave.
  const auto& member = won->characterEntities[0];
  const auto learner = session->player.GetCharacterEntity(member->ID());
  EXPECT_EQ(member->exp() + lost->getExperiences[0], learner->exp());
  // Whoever is full learns nothing more, and is not told that he has.
  learner->SetExp(learner->maxExp());
  EXPECT_EQ(Play(true)->getExperiences[0], 0);
}

TEST_F(MatchRewardsTest, AnEventFavoursThoseWhoBelongTogether) {
  const int32_t usual = Play(true)->getExperiences[0];
  // The stage belongs to the master data, so its category is kept here and put back at the end.
  const StageCategory category = std::exchange(stage->category, StageCategory::Pickup);
  stage->expAddAffiliationNo = session->player.GetCharacterEntity(Team().memberIDs[1])->info()->affiliationNo;
  // A percentage: 50 turns 100 points of experience into 150.
  stage->addExp = 50;
  EXPECT_EQ(Play(true)->getExperiences[0], usual + usual / 2);
  stage->expAddAffiliationNo = 999;
  EXPECT_EQ(Play(true)->getExperiences[0], usual);
  stage->category = category;
}

TEST_F(MatchRewardsTest, OnlyTheResultOfABattleOutlivesAKill) {
  constexpr int32_t STADIUM = 310000101, GAME_ID = 1'234'567'890;
  Playing().opponent = std::make_shared<Network::Player>(1, 0, 0, engine::Json());
  BattleEntity& battle = *session->player.battle;
  // The same number goes into the snapshot below, so that the saved game and the battle known to
  // the player belong together.
  battle.gameID = GAME_ID;
  battle.stageID = STADIUM;
  const auto restart = [&](int32_t savePhase) {
    GameSaveData& snapshot = *Work().gameSaveData;
    snapshot.Init();
    snapshot.gameInfo.gameID = GAME_ID;
    snapshot.gameInfo.savePhase = savePhase;
    snapshot.gameInfo.gameStarted = true;
    snapshot.Save(true);
    const engine::Own<GameRestartConfirm> task = MakeTask<GameRestartConfirm>();
    session->main->AddTask(task);
    session->world.Step(10, 10);
    return task;
  };
  // Returns the phase that the restart has reached, then ends the task and gives it a step to
  // leave, so that the next call does not meet it.
  const auto confirm = [&](int32_t savePhase) {
    const auto task = restart(savePhase);
    const int32_t phase = task->GetPhase();
    task->Exit();
    session->world.Step(1, 1);
    return phase;
  };
  EXPECT_EQ(confirm(Game::PHASE_RESULT), GameRestartConfirm::PHASE_SELECT) << "the player is asked";
  EXPECT_EQ(confirm(Game::PHASE_PLAY), GameRestartConfirm::PHASE_NETWORK_BATTLE_FORCE_END);

  constexpr int32_t AMONG_FRIENDS = 319900101, AREA = 280010100;
  battle.stageID = AMONG_FRIENDS;
  Work().wipe = session->main->AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
  Work().localSaveData->area.selectedAreaID() = AREA;
  const auto task = restart(Game::PHASE_RESULT);
  // Skips the question and goes straight to the loading that follows, which has 300 steps to
  // finish.
  task->SetPhase(GameRestartConfirm::PHASE_STAGE_DATA_LOAD);
  for (int32_t i = 0; i < 300 && !task->IsExited(); ++i) session->world.Step(1, 1);
  EXPECT_TRUE(task->IsExited());
  EXPECT_EQ(Work().localSaveData->area.selectedAreaID(), AREA) << "friends meet nowhere on the map";
}

TEST_F(MatchRewardsTest, WhatThePlayerHasNoRoomForComesByMail) {
  // There is room for a single point. The reward is not split to fill it but goes to the mail as a
  // whole, so the balance does not move.
  session->player.home->point = Define::HOME_POINT_MAX - 1;
  const auto rewards = Play(true);
  EXPECT_EQ(session->player.home->point, Define::HOME_POINT_MAX - 1) << "nothing of it is lost";
  ASSERT_FALSE(rewards->earned.exceededDropItemList.empty());
  EXPECT_EQ(rewards->earned.exceededDropItemList.front().ID, Define::ITEM_ID_POINT);
}

TEST_F(MatchRewardsTest, StagesOfAWeekdayOpenNothingAndGiveTheirFirstRewardOnce) {
  const StageCategory category = std::exchange(stage->category, StageCategory::DayOfWeek);
  EXPECT_FALSE(Play(true)->earned.firstClearItems.empty());
  EXPECT_TRUE(Play(true)->earned.firstClearItems.empty());
  // The victory leaves no date for an achievement either, although its first reward is used up.
  EXPECT_EQ(Stage(STAGE).clearAchievementDates[0][0], 0);
  EXPECT_EQ(Stage(NEXT_STAGE).releaseDate, 0);
  stage->category = category;
}

TEST_F(MatchRewardsTest, ATicketWinsWithoutAMatch) {
  int32_t victories = 0;
  const auto skip = [&] {
    // The request calls the function only when the match may be skipped, and takes the rewards
    // from its result. Counting the calls shows whether anything was worked out at all.
    return session->Send<GameSkip>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo), [&] {
      ++victories;
      team = std::make_unique<TeamParam>(session->player.GetSelectedTeamNo());
      achievements = std::make_unique<AchievementChecker>(*stage);
      MatchRewards rewards({.stage = *stage, .myTeam = *team, .enemyPower = 5000, .cleared = true, .achievements = *achievements, .skipped = true});
      rewards.GrantExperience();
      // Takes the place of SaveClearData in a match that was played: the first victory is noted,
      // but the next stage stays closed.
      rewards.GrantUnearnedWin();
      rewards.GrantItems();
      EXPECT_EQ(GameLog::Current().gotItemInfoList.size(), rewards.getItemList.size()) << "the log lists what it gave";
      EXPECT_FALSE(rewards.getItemList.empty());
      return rewards.earned;
    });
  };
  Work().gameInfo->cost = 3;
  EXPECT_FALSE(skip()->IsSuccess());
  EXPECT_EQ(victories, 0) << "without a ticket nothing is earned";

  Begin();
  // Begin has made a new GameInfo, so the cost has to be set again.
  Work().gameInfo->cost = 3;
  Reward::Add(RewardRoute::GameResult, Define::ITEM_ID_UNEARNED_WIN_TICKET, 1);
  const auto fansOf = [this] { return session->player.GetCharacterEntity(Team().memberIDs[0])->numFans.value(); };
  const int32_t fans = fansOf();
  EXPECT_TRUE(skip()->IsSuccess());
  EXPECT_EQ(victories, 1);
  // From here on the values come from the backend. The ticket is used up, and the stamina is paid
  // as well: 5 - 3 = 2.
  Begin();
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_UNEARNED_WIN_TICKET), 0);
  EXPECT_EQ(session->player.home->stamina(), 2);
  EXPECT_EQ(fansOf(), fans + 8);
  EXPECT_GT(Stage(STAGE).firstClearDate, 0) << "its first reward comes once";
  EXPECT_EQ(Stage(NEXT_STAGE).releaseDate, 0) << "the map does not go on by it";
}
