// The training ground: what is left of it each day.
#include "../repository/NewGame.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/ShopRequests.h"
#include "framework/Define.h"
#include "masterdata/Areas.h"
#include "match/play/AchievementChecker.h"
#include "player/BattleRecords.h"
#include "player/NewPlayer.h"
#include "player/Reward.h"
#include "player/StageEntities.h"
#include "player/strength/TeamParam.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/MatchRewards.h"
#include "rules/StageProgress.h"
#include "rules/TrainingProgress.h"
#include "screens/stage/StageDetail.h"

namespace Orvane {

using namespace Network::Connector;

// Every test begins on the same Wednesday with the area already entered, which is what gives the
// stages and the ground the entities that the helpers look up.
struct TrainingGroundTest : NewGame {
  static constexpr int32_t AREA = 530000100, FIRST = 540000100, OFFENSE = 540000101, PHYSICAL = 540000103,
                           SPECIAL_MOVE = 540000104, HARDER = 540000105, BOX = 540000107;
  /// A Wednesday morning.
  static constexpr int64_t DAY = 86400, MORNING = 1'700'000'000 - 1'700'000'000 % DAY + DAY + 2 * 3600;

  // 1'700'000'000 lies 80000 seconds into its UTC day. Cutting those off and adding a day and two
  // hours gives 1'700'013'600, a Wednesday at 02:00 UTC.
  TrainingGroundTest() : NewGame(MORNING) { TrainingProgress::Enter(*Data::GetAreaInfo(AREA)); }
  // Dereferences what it finds without a check, so it is only for stages that have an entity. It
  // looks the entity up anew at each call, and being a reference it can be written to.
  StageEntity& Entity(int32_t ID) { return *StageEntity::Find(*Data::GetStageInfo(ID, Define::DifficultyLevel::Lv1)); }
  TrainingGroundEntity& Ground() { return *session.player.trainingGroundDictionary[Define::ITEM_ID_TRAINING_GROUND_TICKET]; }
};

// Sets the ground up as if it had been played on, then crosses the day's boundary once and
// compares what is reset with what is kept.
TEST_F(TrainingGroundTest, EachDayBeginsWithItsOwnStagesAndNewTickets) {
  ASSERT_EQ(+Work().GetDayOfWeekToToday(), 3);
  EXPECT_TRUE(Choices().stageFirstCleared);
  EXPECT_GT(Entity(OFFENSE).unlockDate, 0);
  EXPECT_GT(Entity(PHYSICAL).unlockDate, 0);
  EXPECT_GT(Entity(SPECIAL_MOVE).releaseDate, 0);
  EXPECT_EQ(Entity(SPECIAL_MOVE).unlockDate, 0) << "not on a Wednesday";
  EXPECT_EQ(Entity(HARDER).releaseDate, 0);
  EXPECT_EQ(TrainingProgress::GetRemainingChallengesToday(AREA), 3);

  // Three kinds of date get a value here, because each fares differently at the change of day: the
  // first clear and the unlocking go, the release stays.
  Entity(OFFENSE).firstClearDate = Entity(HARDER).releaseDate = Entity(HARDER).unlockDate = MORNING;
  Ground().freeChallenges = 0;
  Ground().paidChallenges = 2;
  Ground().unlockStageIDs[0] = PHYSICAL;
  // No free tries, two paid ones and one stage on the unlock list: 0 + 2 + 1 = 3.
  EXPECT_EQ(TrainingProgress::GetRemainingChallengesToday(AREA), 3) << "what is paid for needs no ticket";

  // The game's days begin at 15:00 UTC.
  constexpr int64_t MIDNIGHT = MORNING + 13 * 3600;
  // One second too early: it answers false and leaves the tries as they are.
  EXPECT_FALSE(TrainingProgress::InitTrainingGroundEntityEveryDay(MIDNIGHT - 1));
  EXPECT_EQ(Ground().freeChallenges, 0);
  // The clock of the work area is moved as well, so that it agrees with the time that is handed
  // over.
  Work().SetUnixTime(MIDNIGHT);
  EXPECT_TRUE(TrainingProgress::InitTrainingGroundEntityEveryDay(MIDNIGHT));
  // The same day counts once. Five seconds later there is nothing left to reset, and the answer is
  // false again.
  EXPECT_FALSE(TrainingProgress::InitTrainingGroundEntityEveryDay(MIDNIGHT + 5));
  EXPECT_EQ(Ground().freeChallenges, 3);
  // Only the free tries are filled up to 3. Paid ones are carried over, neither lost nor added to.
  EXPECT_EQ(Ground().paidChallenges, 2);
  EXPECT_EQ(Ground().unlockStageIDs[0], 0);
  EXPECT_EQ(Entity(OFFENSE).firstClearDate, 0);
  EXPECT_EQ(Entity(HARDER).releaseDate, MORNING) << "an opened square stays open";
  EXPECT_EQ(Entity(HARDER).unlockDate, 0);
  // It was open on Wednesday and is not among Thursday's stages, and its place on the unlock list
  // has been emptied too.
  EXPECT_EQ(Entity(PHYSICAL).unlockDate, 0);
  EXPECT_EQ(Entity(SPECIAL_MOVE).unlockDate, MIDNIGHT) << "Thursday";
  EXPECT_GT(Entity(FIRST).firstClearDate, 0);
}

// Buys tries and a closed stage with free coins, then starts the opened stage to see which of the
// two purchases it uses up.
TEST_F(TrainingGroundTest, TicketsAndClosedStagesCanBeBought) {
  session.player.SetItemInfoList(Data::GetItemInfoList());
  ASSERT_TRUE(session.Send<GameMoneyGet>()->IsSuccess());
  const auto shop = session.Send<ShopItemGet>(Define::SHOP_ID_OTHER);
  ASSERT_TRUE(shop->IsSuccess());
  // Gives the first item of the first category that matches and has something in it, or an empty
  // pointer, which the assertion below catches.
  const auto find = [&](Define::ShopItemCategory category) {
    for (const auto& each : shop->response.shopItemCategoryList)
      if (each.info.category == category && !each.shopItemList.empty()) return each.shopItemList.front();
    return std::shared_ptr<ShopListing::ShopItem>();
  };
  const auto ticket = find(Define::ShopItemCategory::TrainingGroundChallengeAdd),
             key = find(Define::ShopItemCategory::TrainingGroundStageUnlock);
  ASSERT_TRUE(ticket != nullptr && key != nullptr);
  const int32_t coins = Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY);
  const auto added = session.Send<TrainingGroundChallengeAdd>(ticket, Define::MoneyType::FreeGameMoney, AREA, 4);
  ASSERT_TRUE(added->IsSuccess()) << added->GetFailure()->info.textID;
  EXPECT_EQ(Ground().paidChallenges, 4);
  // Four tries for eight coins, so two coins each.
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY), coins - 8);
  ASSERT_TRUE(session.Send<TrainingGroundStageUnlock>(key, Define::MoneyType::FreeGameMoney, SPECIAL_MOVE)->IsSuccess());
  EXPECT_GT(Entity(SPECIAL_MOVE).unlockDate, 0);
  EXPECT_EQ(Ground().unlockStageIDs[0], SPECIAL_MOVE);
  EXPECT_EQ(Ground().paidChallenges, 4) << "a ticket is not part of it";

  // Its match costs nothing, and takes it off the list.
  Work().gameInfo = std::make_shared<GameInfo>(SPECIAL_MOVE, Define::DifficultyLevel::Lv1);
  ASSERT_TRUE(session.Send<GameStartTrainingGround>(Work().gameInfo, nullptr)->IsSuccess());
  EXPECT_EQ(Ground().unlockStageIDs[0], 0);
  // Three free tries and the four paid ones are untouched, and the unlock list no longer adds one:
  // 3 + 4 + 0 = 7.
  EXPECT_EQ(Ground().remainingChallenges(), 7);
}

// Opens the stage's dialog again and again while one condition after another changes, and reads
// from its buttons whether the win is on offer.
TEST_F(TrainingGroundTest, AMatchWonOnAnotherDayCanBeTakenAsWonForATicket) {
  GiveFirstTeam();
  Reward::Add(Reward::Route::Debug, Define::ITEM_ID_UNEARNED_WIN_TICKET, 1);
  bool grey = false;
  // Each call builds a new dialog from the state of that moment and takes it down again before it
  // returns. It also leaves the state of the play button in `grey`, so a check of `grey` speaks of
  // the last call.
  const auto isOffered = [&] {
    Work().gameInfo = nullptr;
    auto* detail = session.Add<StageDetailDialog>(OFFENSE);
    EXPECT_TRUE(session.StepUntil([&] { return detail->IsOpened(); }));
    const bool offered = detail->GetMenuSprites().front()->IsShown("button_skip");
    grey = Work().footer->IsButtonInvalidated(Footer::Button::Play);
    detail->Exit();
    session.world.Step(10, 10);
    return offered;
  };
  EXPECT_FALSE(isOffered()) << "never won yet";
  const auto record = std::make_shared<TotalBattleRecordEntity>(OFFENSE);
  record->numMatchWins = 1;
  session.player.totalBattleRecordDictionary[OFFENSE] = record;
  EXPECT_TRUE(isOffered());
  // With the win on record and the ticket in hand, the missing tries alone decide here.
  Ground().freeChallenges = 0;
  EXPECT_FALSE(isOffered()) << "no tries left";
  EXPECT_TRUE(grey);
  Ground().unlockStageIDs[0] = OFFENSE;
  EXPECT_TRUE(isOffered()) << "paid for";
  EXPECT_FALSE(grey);

  // It is won for today, and leads on to where the player has been before.
  Entity(HARDER).releaseDate = MORNING;
  const StageInfo& stage = *Data::GetStageInfo(OFFENSE, Define::DifficultyLevel::Lv1);
  const TeamParam team(session.player.GetSelectedTeamNo());
  AchievementChecker achievements(stage);
  MatchRewards rewards({.stage = stage, .myTeam = team, .cleared = true, .achievements = achievements, .skipped = true});
  // The win is granted before the items are, and the items of a first clear are among them
  // although the record already holds a win: a first clear counts by the day.
  rewards.GrantUnearnedWin();
  rewards.GrantItems();
  EXPECT_FALSE(rewards.earned.firstClearItems.empty());
  EXPECT_GT(Entity(HARDER).unlockDate, 0);
  EXPECT_FALSE(isOffered()) << "once a day";
}

}  // namespace Orvane
