// A league: who may play, whom a team meets, what a match is worth, and when the rivals come.
#include "EventFixture.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/RankingRequests.h"
#include "backend/requests/ShopRequests.h"
#include "framework/Define.h"
#include "masterdata/Teams.h"
#include "match/play/Playing.h"
#include "player/CharacterEntity.h"
#include "player/LocalSaveData.h"
#include "player/NetworkPlayer.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "player/TeamEntity.h"
#include "player/strength/TeamParam.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"
#include "screens/league/BoostGuides.h"
#include "screens/league/RankingBattle.h"
#include "screens/league/RankingBoard.h"
#include "screens/league/RankingRewardDisp.h"
#include "screens/result/ResultExtras.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using namespace Network::Connector;
using LeagueProgress::BossCall;
using LeagueProgress::PlayError;

// Each test starts with the league announced to the backend and its teams loaded. Match prepares a
// game for the requests, and OpenBoard brings up the league's screen. Time is set through
// Work().SetUnixTime, with NOW as the point from which the tests reckon.
struct LeagueTest : EventTest {
  static constexpr int32_t LEAGUE = 500010100, CANDLE = 510000101, BEACON = 510000103;

  LeagueTest() {
    EXPECT_TRUE(session.Send<RankingReadyUp>(LEAGUE)->IsSuccess());
    // Both groups of teams are asked for first and waited for together. The tests read enemy teams
    // and their captains straight from the stage data, so loading has to be over before a test
    // body runs.
    Data::LoadGroupOfTeam(StageCategory::Ranking, -1);
    Data::LoadGroupOfRankingBossTeam(LEAGUE, 0);
    StepUntilLoaded();
  }

  static const StageInfo& Stage(int32_t ID) { return *Data::GetStageInfo(ID, Define::DifficultyLevel::Lv1); }
  // Entity and Team dereference their entry without a check, so the league and team 0 must be in
  // the player's dictionaries before either is called.
  RankingEntity& Entity() { return *session.player.rankingDictionary[LEAGUE]; }
  TeamEntity& Team() { return *session.player.teamDictionary[0]; }
  /// The stories have been heard, and nothing is asked any more.
  RankingBattle* OpenBoard() {
    using Flag = RankingEntity::FlagType;
    // Both stories count as heard and the play style as confirmed before the board is added;
    // otherwise it could stop at them and stay busy.
    for (const Flag heard : {Flag::FirstMoviePlayed, Flag::FinishMoviePlayed}) Entity().EnableFlag(heard);
    Work().localSaveData->config.playStyleConfirmed = true;
    auto* board = session.Add<RankingBattle>(LEAGUE);
    // EXPECT rather than ASSERT, because ASSERT returns without a value and cannot stand in a
    // function that returns one.
    EXPECT_TRUE(session.StepUntil([&] { return !board->IsBusy(); }));
    return board;
  }
  // The same object goes to the caller and into Work().gameInfo, so a score the test sets later is
  // also seen by code that reads the current match there.
  std::shared_ptr<GameInfo> Match(int32_t stageID, int32_t cost) {
    const auto game = std::make_shared<GameInfo>(stageID, Define::DifficultyLevel::Lv1);
    game->rankingID = LEAGUE;
    game->cost = cost;
    return Work().gameInfo = game;
  }
};

TEST_F(LeagueTest, TheRivalsShowWhatAMatchHasTakenAndSpeak) {
  const StageInfo* rivals = Data::GetRankingBossStageInfo();
  ASSERT_TRUE(rivals != nullptr && rivals->enemyTeamInfo != nullptr && rivals->enemyTeamInfo->captainInfo != nullptr);
  // A Ref is kept instead of a plain pointer, because the end of the test waits for it to turn
  // null once the page is gone.
  const engine::Ref<RivalResult> page =
      session.main->AddTask(MakeTask<RivalResult>(*rivals, Define::GameResult::Lose, RivalPower{800, 300, 1000}));
  ASSERT_TRUE(session.StepUntil([&] { return page->IsOpened(); }));
  // Opened and finished are two states: the page is already open while it still shows what the
  // match has taken, and it stays busy until that is over.
  EXPECT_TRUE(page->IsBusy());
  ASSERT_TRUE(session.StepUntil([&] { return !page->IsBusy(); }));
  page->Close();
  EXPECT_TRUE(session.StepUntil([&] { return page == nullptr; }));
}

TEST_F(LeagueTest, AMatchBringsAPlaceInTheTable) {
  ASSERT_EQ(Entity().GetStamina(true), 5);
  // One ticket is the price here, so the start request must bring the five down to four.
  const auto game = Match(CANDLE, 1);
  ASSERT_TRUE(session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess());
  EXPECT_EQ(Entity().GetStamina(true), 4);
  EXPECT_NE(Entity().GetLastStaminaRecoveryDate(true), 0) << "the ticket comes back";
  // The start request leaves the opponent in Playing(), which outlives this test. That is why it
  // is set back to null on the last line.
  ASSERT_NE(Playing().opponent, nullptr);
  EXPECT_GT(TeamParam(*Playing().opponent, nullptr).CalcTeamPower(TeamParam::MemberCategory::Main, true), 0);

  game->rankingAcquiredScore = 2500;
  const auto end = session.Send<GameEnd>(game, GameEnd::Earned());
  ASSERT_TRUE(end->IsSuccess());
  EXPECT_EQ(end->rankingTotalScore, 2500);
  const auto ready = session.Send<RankingReadyUp>(LEAGUE);
  ASSERT_TRUE(ready->IsSuccess() && ready->rank);
  EXPECT_EQ(ready->rank->score, 2500);
  EXPECT_GT(ready->rank->no, 0);
  // With 2500 points one reward has been reached, the one at 1000.
  ASSERT_EQ(ready->scoreRewardList.size(), 1u);
  EXPECT_EQ(ready->scoreRewardList[0].score, 1000);

  // The game was closed before the ranking had heard of that match.
  Ranking::Find(LEAGUE)->score = 0;
  game->rankingAcquiredScore = 4000;
  // The 2500 of the first match still count although the ranking's own score was just set to 0:
  // 2500 + 4000 = 6500.
  EXPECT_EQ(session.Send<GameEnd>(game, GameEnd::Earned())->rankingTotalScore, 6500);
  const auto further = session.Send<RankingReadyUp>(LEAGUE);
  ASSERT_TRUE(further->IsSuccess());
  EXPECT_EQ(further->scoreRewardList.size(), 2u);
  const auto around = session.Send<RankingAroundSelfRankGet>(LEAGUE);
  EXPECT_GE(around->ranks.size(), 10u);
  Playing().opponent = nullptr;
}

TEST_F(LeagueTest, WhoBringsMorePointsIsKnownBeforeTheMatch) {
  constexpr int32_t BEGINNER = 490000400, LENA = 490000700;
  // Team 0 of the starting player already has the beginner in it, so one bonus member is found
  // before anything is changed.
  EXPECT_EQ(LeagueProgress::FindBonusMembers(LEAGUE, Stage(CANDLE), 0), std::vector{BEGINNER});
  // The character has to belong to the player before a slot of the team can name her.
  session.player.AddCharacter(std::make_shared<CharacterEntity>(LENA));
  Team().memberIDs[3] = LENA;
  // The result lists the beginner first and the newcomer after. The extra parentheses keep the
  // comma inside the braces from splitting the macro's arguments.
  EXPECT_EQ(LeagueProgress::FindBonusMembers(LEAGUE, Stage(CANDLE), 0), (std::vector{BEGINNER, LENA}));
}

TEST_F(LeagueTest, NoTicketIsTakenAfterTheSeason) {
  // The season ended one second ago. The start request has to fail, and a request that fails must
  // leave all five tickets.
  Ranking::Find(LEAGUE)->closeDate = NOW - 1;
  const auto game = Match(CANDLE, 1);
  EXPECT_FALSE(session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess());
  EXPECT_EQ(Entity().GetStamina(true), 5);
}

TEST_F(LeagueTest, ATeamHasToFit) {
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), Stage(CANDLE), Team(), 1), PlayError::None);
  // The last argument is the strength of the team. This stage asks for 24000, and the limit itself
  // is enough: 23999 is refused and 24000 passes.
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), Stage(BEACON), Team(), 23999), PlayError::ProhibitionUnder);
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), Stage(BEACON), Team(), 24000), PlayError::None);
  // With no tickets left, two errors hold at once from here on, and the checks show which one is
  // reported.
  Entity().SetStamina(0, true);
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), Stage(BEACON), Team(), 1), PlayError::ProhibitionUnder)
      << "tells of the team first";
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), Stage(CANDLE), Team(), 1), PlayError::ShortageTicket);
  // A slot of -1 is empty. There are still no tickets, so this also shows that a gap in the main
  // team is reported before the missing ticket.
  Team().memberIDs[5] = -1;
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), Stage(CANDLE), Team(), 1), PlayError::ShortageMainTeam);
}

TEST_F(LeagueTest, TheRivalsComeAndStayForAnHour) {
  const StageInfo* rivals = Data::GetRankingBossStageInfo();
  ASSERT_TRUE(rivals != nullptr && rivals->enemyTeamInfo != nullptr);
  // The check stands before each piece is added, so it proves that no smaller number than all
  // COLLECTION_NUM pieces is enough.
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i) {
    EXPECT_FALSE(LeagueProgress::HoldsCollections(Entity()));
    Entity().SetCollection(i, 1, true);
  }
  EXPECT_TRUE(LeagueProgress::HoldsCollections(Entity()));
  // Two ways to call the rivals: the free call leaves the pieces and marks itself as used, and the
  // call with pieces takes them all.
  LeagueProgress::OccurreBossBattle(Entity(), BossCall::Free, *rivals, NOW);
  EXPECT_TRUE(LeagueProgress::HoldsCollections(Entity())) << "a call costs no glass";
  EXPECT_TRUE(LeagueProgress::IsFreeCallUsed(Entity()));
  // The call also fills in the strength the rivals start with.
  EXPECT_GT(Entity().bossCharacterGPs[0], 0);
  LeagueProgress::OccurreBossBattle(Entity(), BossCall::Collected, *rivals, NOW);
  EXPECT_FALSE(LeagueProgress::HoldsCollections(Entity()));

  // The last second counts: 3600 seconds after the call the rivals can still be played, and at
  // 3601 they are gone.
  Work().SetUnixTime(NOW + 3600);
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), *rivals, Team(), 1), PlayError::None);
  Work().SetUnixTime(NOW + 3601);
  EXPECT_EQ(LeagueProgress::CheckError(Entity(), *rivals, Team(), 1), PlayError::BossBattleClosed);
  // A full day after the call the free one can be used again.
  Work().SetUnixTime(NOW + DAY);
  EXPECT_FALSE(LeagueProgress::IsFreeCallUsed(Entity()));
  // This match costs three tickets, which leaves two of the five.
  const auto game = Match(rivals->ID, 3);
  EXPECT_TRUE(session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess());
  EXPECT_EQ(Entity().GetStamina(true), 2);
}

TEST_F(LeagueTest, CoinsCallTheRivalsAndPenniesBuyTickets) {
  session.player.SetItemInfoList(Data::GetItemInfoList());
  ASSERT_TRUE(session.Send<GameMoneyGet>()->IsSuccess());
  // Looks an item up the way the shop screen would, by asking the backend for the shop. The result
  // may be null, so each use checks it first.
  const auto find = [&](int32_t shopID, int32_t itemID) {
    const auto shop = session.Send<ShopItemGet>(shopID);
    EXPECT_TRUE(shop->IsSuccess());
    return shop->response.Find(itemID);
  };
  const auto call = find(Define::SHOP_ID_OTHER, 50010004);
  ASSERT_NE(call, nullptr);
  const int32_t coins = Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY);
  // Paying is a third way to call the rivals. It takes five coins and must not use up the free
  // call of the day.
  ASSERT_TRUE(session.Send<RankingBossCall>(call, LEAGUE, *Data::GetRankingBossStageInfo(), Define::MoneyType::FreeGameMoney)
                  ->IsSuccess());
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY), coins - 5);
  EXPECT_TRUE(LeagueProgress::IsBossPresent(Entity()));
  EXPECT_FALSE(LeagueProgress::IsFreeCallUsed(Entity()));

  const auto ticket = find(40010100, 40010101);
  ASSERT_NE(ticket, nullptr);
  // Twelve pennies less the ten for a ticket leave two. The tickets are set to three so that there
  // is room for the fourth.
  Entity().SetMoney(RankingEntity::MoneyType::Event, 12, true);
  Entity().SetStamina(3, true);
  ASSERT_TRUE(session.Send<ShopItemPurchase>(40010100, ticket, 1, Define::MoneyType::EventMoney)->IsSuccess());
  EXPECT_EQ(Entity().GetMoney(RankingEntity::MoneyType::Event, true), 2);
  EXPECT_EQ(Entity().GetStamina(true), 4);
  const auto oil = find(40010100, 40010110);
  ASSERT_NE(oil, nullptr);
  // The oil is paid out of these 17 and leaves less than ten, so the ticket at the end of the test
  // has to be refused.
  Entity().SetMoney(RankingEntity::MoneyType::Event, 17, true);
  ASSERT_TRUE(session.Send<ShopItemPurchase>(40010100, oil, 1, Define::MoneyType::EventMoney)->IsSuccess());
  // The oil works as soon as it is bought: it adds 50 to the point rate, and the first boost
  // button shows its item. The second button has none and answers -1.
  EXPECT_EQ(TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostRankingPointRate, LEAGUE), 50);
  EXPECT_EQ(BoostGuides::GetItemID("button_item_b0", LEAGUE), 360700031);
  EXPECT_EQ(BoostGuides::GetItemID("button_item_b1", LEAGUE), -1);
  EXPECT_FALSE(session.Send<ShopItemPurchase>(40010100, ticket, 1, Define::MoneyType::EventMoney)->IsSuccess())
      << "a ticket costs ten";
}

TEST_F(LeagueTest, TheRivalsLeaveInFrontOfThePlayer) {
  // Called 3590 seconds ago, the rivals have ten seconds left when the board opens. Moving the
  // clock to NOW + 20 puts them past their hour while the player is looking.
  LeagueProgress::OccurreBossBattle(Entity(), BossCall::Free, *Data::GetRankingBossStageInfo(), NOW - 3590);
  auto* board = OpenBoard();
  EXPECT_TRUE(LeagueProgress::IsBossPresent(Entity()));
  Work().SetUnixTime(NOW + 20);
  // Their leaving is told in a child menu, and by then they no longer count as present.
  ASSERT_TRUE(session.StepUntil([&] { return board->GetNumChildMenus() == 1; }));
  EXPECT_FALSE(LeagueProgress::IsBossPresent(Entity()));
  // All pieces have come together meanwhile: they are back at once.
  for (int32_t i = 0; i < RankingInfo::COLLECTION_NUM; ++i) Entity().SetCollection(i, 1, true);
  // Nobody presses anything here. The board itself turns the full set into a new call, which uses
  // the pieces up.
  ASSERT_TRUE(session.StepUntil([&] { return LeagueProgress::IsBossPresent(Entity()); }));
  EXPECT_FALSE(LeagueProgress::HoldsCollections(Entity()));
  EXPECT_TRUE(session.StepUntil([&] { return !board->IsBusy(); }));
}

TEST_F(LeagueTest, ATableThatDoesNotComeLeavesTheLastOne) {
  // One finished match gives the player a place, so the table has something to show.
  const auto game = Match(CANDLE, 1);
  ASSERT_TRUE(session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess());
  game->rankingAcquiredScore = 2500;
  ASSERT_TRUE(session.Send<GameEnd>(game, GameEnd::Earned())->IsSuccess());
  ASSERT_TRUE(session.Send<RankingReadyUp>(LEAGUE)->IsSuccess());
  Playing().opponent = nullptr;

  auto* board = session.Add<RankingBoard>(LEAGUE);
  ASSERT_TRUE(session.StepUntil([&] { return !board->ranks().empty(); }));
  MenuSprite& table = *board->GetMenuSprites().front();
  // The two tabs are told apart by their mark: button_1 is the player's own surroundings, shown at
  // first, and button_0 the best.
  const PartAddress own("selected", "button_1"), best("selected", "button_0");
  EXPECT_TRUE(table.IsShown(own));
  // The backend knows of no such ranking.
  const int32_t key = Entity().serverUniqueKey;
  // With this key the request for the other tab fails. Pressing the OK button puts the notice
  // away; then the old tab must still be marked and its ranks still there.
  Entity().serverUniqueKey = -2;
  table.SetButtonStatus(ButtonStatus::Decided, "button_0");
  EXPECT_TRUE(session.Press("button_ok"));
  EXPECT_TRUE(table.IsShown(own) && !table.IsShown(best) && !board->ranks().empty());
  // The right key is put back and the same tab pressed again, to show that a failed request does
  // not leave the tabs stuck.
  Entity().serverUniqueKey = key;
  table.SetButtonStatus(ButtonStatus::Decided, "button_0");
  EXPECT_TRUE(session.StepUntil([&] { return table.IsShown(best); })) << "the tab answers again";
}

TEST_F(LeagueTest, OnASecondCallTheBoardAsksForCoins) {
  session.player.SetItemInfoList(Data::GetItemInfoList());
  ASSERT_TRUE(session.Send<GameMoneyGet>()->IsSuccess());
  const int32_t coins = Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY);
  // The free call counts as used today, so the button in the middle has to lead to a question
  // about coins.
  Entity().freeBossBattleOccurredDate = NOW;
  auto* board = OpenBoard();
  board->GetMenuSprites().front()->SetButtonStatus(ButtonStatus::Decided, "button_center");
  ASSERT_TRUE(session.StepUntil([&] { return board->GetNumChildMenus() == 1; }));
  // The question may not be ready at once, so on each round the sprites are searched for an
  // enabled button_item_a, until the rivals are there. The list can hold null entries.
  ASSERT_TRUE(session.StepUntil([&] {
    for (const auto& sprite : Work().menuSpriteList)
      if (sprite && sprite->IsButtonEnabled("button_item_a")) sprite->SetButtonStatus(ButtonStatus::Decided, "button_item_a");
    return LeagueProgress::IsBossPresent(Entity());
  }));
  // The price is waited for rather than checked at once, because the coins may be updated later
  // than the rivals appear.
  EXPECT_TRUE(session.StepUntil([&] { return Reward::GetNumPossessions(Define::ITEM_ID_FREE_GAME_MONEY) == coins - 5; }));
  EXPECT_TRUE(session.StepUntil([&] { return !board->IsBusy(); }));
}

TEST(RankingRewardDispTest, ItemsStandInTheirOrder) {
  // This is the order wanted at the end. The loop below fills the list with the same ten items,
  // shuffled by index.
  constexpr int32_t SHOWN[]{100000009, 100000005, 360400105, 360500681, 360500013, 360600231, Define::ITEM_ID_EXPRESS_TICKET, 360300141, Define::ITEM_ID_STAMINA, Define::ITEM_ID_POINT};
  // An eleventh item goes in that SHOWN does not have. Ten are expected afterwards, so SortItems
  // must drop the training ground ticket as well as sort.
  std::vector<RankingRewardDisp::Item> items{{Define::ITEM_ID_TRAINING_GROUND_TICKET, 1}};
  for (const size_t i : {9u, 1u, 7u, 3u, 8u, 0u, 6u, 2u, 5u, 4u}) items.push_back({SHOWN[i], 1});
  RankingRewardDisp::SortItems(items);
  ASSERT_EQ(items.size(), std::size(SHOWN));
  for (size_t i = 0; i < items.size(); ++i) EXPECT_EQ(items[i].ID, SHOWN[i]);
}

}  // namespace Orvane
