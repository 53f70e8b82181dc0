// A score attack: the player takes part in one level at a time, and the best match counts.
#include "EventFixture.h"
#include "backend/requests/GameEnd.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/RankingRequests.h"
#include "backend/requests/ShopRequests.h"
#include "framework/Define.h"
#include "masterdata/Stages.h"
#include "player/RankingEntities.h"
#include "player/TeamEntity.h"
#include "rules/Choices.h"
#include "rules/GameInfo.h"
#include "rules/LeagueProgress.h"
#include "screens/league/BoostGuides.h"
#include "screens/league/RankingRewardDisp.h"
#include "screens/scoreattack/ScoreAttack.h"
#include "screens/startup/GameRestartConfirm.h"
#include "ui/Dialog.h"
#include "ui/MenuSprite.h"
#include "ui/Wipe.h"

namespace Orvane {

using namespace Network::Connector;
using LeagueProgress::PlayError;

// Plays a score attack whose levels are joined one at a time, and follows its points, tickets,
// shop and prizes through the service. The usual order is ReadyUp, Join, then Start or Play:
// ReadyUp makes the rankings known, Join picks the level, and Start loads the opponent and reports
// the match as begun. Play is Start followed by a score and the end of the match. The running
// match lies in Work().gameInfo, where Start puts it and where the tests of a broken-off match
// find it again.
struct ScoreAttackTest : EventTest {
  static constexpr int32_t KITES = 500020100, BREEZE = 500020101, STORM = 500020103;
  /// What its shop sells.
  static constexpr int32_t TICKET = 40020101, WAX = 40020108;

  // Gives -1 as long as the player has no entry for the score attack, so ReadyUp can be sent
  // before any level is joined.
  int32_t joined() {
    const auto* entity = session.player.scoreAttackDictionary.Find(KITES);
    return entity == nullptr ? -1 : (*entity)->participatedRankingID.value();
  }
  engine::Own<RankingReadyUp> ReadyUp() {
    const auto request = session.Send<RankingReadyUp>(joined(), BREEZE);
    EXPECT_TRUE(request->IsSuccess());
    return request;
  }
  void Join(int32_t rankingID) {
    EXPECT_TRUE(session.Send<RankingParticipation>(KITES, rankingID, RankingParticipation::Type::Normal)->IsSuccess());
    EXPECT_EQ(joined(), rankingID);
  }
  // ASSERT leaves only the function it stands in. Callers therefore wrap this in
  // ASSERT_NO_FATAL_FAILURE, or they would go on without a match.
  void Start(int32_t rankingID) {
    Data::LoadGroupOfRankingBossTeam(rankingID, 0);
    // The stage is asked for only after loading has finished, because its enemy team is needed
    // below.
    StepUntilLoaded();
    const StageInfo* stage = Data::GetRankingBossStageInfo();
    ASSERT_TRUE(stage != nullptr && stage->enemyTeamInfo != nullptr);
    const auto game = Work().gameInfo = std::make_shared<GameInfo>(stage->ID, Define::DifficultyLevel::Lv1);
    game->rankingID = rankingID;
    game->cost = 1;
    ASSERT_TRUE(session.Send<GameStartRanking>(game, GameStartRanking::TeamOf(*game))->IsSuccess());
  }
  /// `restarted`: the game was closed during the match, and knows of no ranking.
  void Play(int32_t rankingID, int32_t score, bool restarted = false) {
    ASSERT_NO_FATAL_FAILURE(Start(rankingID));
    const auto game = Work().gameInfo;
    game->rankingAcquiredScore = score;
    // With the list emptied between start and end, the score has to be counted without the ranking
    // the client knew.
    if (restarted) Ranking::List().clear();
    EXPECT_TRUE(session.Send<GameEnd>(game, GameEnd::Earned())->IsSuccess());
  }
  bool Buy(int32_t shopItemID) {
    constexpr int32_t SHOP = 40020100;
    session.player.SetItemInfoList(Data::GetItemInfoList());
    // The item comes from the shop's own reply, so a missing item fails here and a refused
    // purchase shows in the result.
    const auto item = session.Send<ShopItemGet>(SHOP)->response.Find(shopItemID);
    EXPECT_NE(item, nullptr);
    return session.Send<ShopItemPurchase>(SHOP, item, 1, Define::MoneyType::EventMoney)->IsSuccess();
  }
};

TEST_F(ScoreAttackTest, TheBestMatchCountsUntilTheLevelChanges) {
  EXPECT_FALSE(ReadyUp()->rank) << "nobody has to enter a level to look at it";
  ASSERT_NE(Ranking::Find(BREEZE), nullptr);
  EXPECT_EQ(Ranking::Find(BREEZE)->rankingEntity, nullptr);

  Join(BREEZE);
  Play(BREEZE, 1500);
  // The second match is worse on purpose: the best stays 1500, while the total grows to 1500 + 900
  // = 2400.
  Play(BREEZE, 900, true);
  const auto first = ReadyUp();
  ASSERT_TRUE(first->rank);
  EXPECT_EQ(first->rank->score, 1500);
  EXPECT_EQ(first->totalScore, 2400);
  EXPECT_EQ(first->scoreRewardList.size(), 1u) << "all matches together earn the rewards";
  auto* rewards = session.Add<RankingRewardDisp>(Ranking::Find(BREEZE), Data::GetScoreAttackInfo(KITES));
  ASSERT_TRUE(session.StepUntil([&] { return rewards->IsOpened(); }));
  EXPECT_EQ(rewards->GetMenuSprites().front()->GetText("text_point"), "2,400");

  const int32_t tickets = Ranking::Find(BREEZE)->rankingEntity->GetStamina(true);
  EXPECT_EQ(tickets, 3);
  Join(STORM);
  EXPECT_EQ(Ranking::Find(STORM)->rankingEntity->GetStamina(true), tickets) << "the levels share them";
  const auto changed = ReadyUp();
  // The best match belongs to a level and is gone after the change; the total belongs to the whole
  // score attack and stays.
  EXPECT_TRUE(!changed->rank || changed->rank->score == 0);
  EXPECT_EQ(changed->totalScore, 2400);

  // What points have earned is shown for the level that is joined, what places earn for all.
  rewards = session.Add<RankingRewardDisp>(Ranking::Find(STORM), Data::GetScoreAttackInfo(KITES));
  ASSERT_TRUE(session.StepUntil([&] { return rewards->IsOpened(); }));
  MenuSprite& list = *rewards->GetMenuSprites().front();
  EXPECT_FALSE(list.IsShown("button_tab_easy"));
  const auto press = [&](std::string_view button) {
    list.SetButtonStatus(ButtonStatus::Decided, button);
    session.world.Step(20, 20);
  };
  press("button_tab_1");
  // Choosing a level must leave the level tabs standing; going back to "button_tab_0" is what
  // hides them.
  press("button_tab_easy");
  EXPECT_TRUE(list.IsShown("button_tab_easy"));
  press("button_tab_0");
  EXPECT_FALSE(list.IsShown("button_tab_easy"));
  EXPECT_EQ(list.GetText("text_point"), "2,400");

  Join(BREEZE);
  // The request brings the ranking up to date. A rank below 1 means no place, so returning to
  // BREEZE does not revive the 1500 points.
  session.Send<RankingTopRankGet>(BREEZE, 1);
  EXPECT_LT(Ranking::Find(BREEZE)->rank, 1) << "what he had there has gone";
}

TEST_F(ScoreAttackTest, AfterTheSeasonTheBoardHandsOutTheReward) {
  ReadyUp();
  Join(BREEZE);
  Play(BREEZE, 500);
  // This one is cut off.
  ASSERT_NO_FATAL_FAILURE(Start(BREEZE));
  // These points must not turn up in the total later on.
  Work().gameInfo->rankingAcquiredScore = 900;
  // The service takes a longer leap for a wrong clock.
  constexpr int64_t VISITS = 17, PAUSE = 5 * DAY;
  // The 17 visits of 5 days add up to 85 days. On each one the world's clock advances and the
  // game's time is set to the same moment, and ReadyUp lets the service see every step.
  for (int64_t visit = 1; visit <= VISITS; ++visit) {
    static_cast<engine::VirtualClock&>(engine::World::Current().clock().source()).Advance(PAUSE * 1'000'000);
    Work().SetUnixTime(KvSystem::Backend::FIRST_DAY + visit * PAUSE);
    ReadyUp();
  }
  const engine::Own<GameRestartConfirm> restart = MakeTask<GameRestartConfirm>();
  session.main->AddTask(restart);
  session.world.Step(10, 10);
  EXPECT_EQ(restart->GetPhase(), GameRestartConfirm::PHASE_SELECT) << "the player is asked";
  // The question stays unanswered; the match is ended by a request instead.
  restart->Exit();
  // The late end is accepted and reports that the ranking has closed. The total stays 500 instead
  // of 500 + 900 = 1400.
  const auto end = session.Send<GameEnd>(Work().gameInfo, GameEnd::Earned());
  EXPECT_TRUE(end->IsSuccess() && end->rankingClosed);
  EXPECT_EQ(end->rankingTotalScore, 500) << "it gives its prizes, and no points";

  auto* board = session.Add<ScoreAttack>(KITES);
  ASSERT_TRUE(session.StepUntil([&] { return !board->IsBusy(); }));
  MenuSprite& sprite = *board->GetMenuSprites().front();
  EXPECT_FALSE(sprite.IsShown("button_battle_0"));
  EXPECT_TRUE(sprite.IsShown("button_center"));
  sprite.SetButtonStatus(ButtonStatus::Decided, "button_center");
  // The mark on the ranking and the label on the board are awaited one after the other, as the
  // board may follow some steps later.
  EXPECT_TRUE(session.StepUntil(
      [&] { return session.player.rankingDictionary[BREEZE]->IsFlagEnabled(RankingEntity::FlagType::RankRewardSent); }));
  EXPECT_TRUE(session.StepUntil([&] { return !sprite.IsShown({"take", "label_prize"}); })) << "once";
}

TEST_F(ScoreAttackTest, WhatBringsMorePointsOutlivesAKillBeforeTheKickOff) {
  ReadyUp();
  Join(BREEZE);
  // The choices are made before Start, since the beginning of the match is the last moment at
  // which they can be kept.
  Choices().rankingGameStartTime = NOW;
  Choices().rankingGameBoostItemRate = 20;
  ASSERT_NO_FATAL_FAILURE(Start(BREEZE));
  // Emptied as after a kill, so the values expected at the end can only come from what was kept at
  // the start.
  Choices() = {};
  Work().wipe = session.main->AddTask(MakeTask<Wipe>(Define::RENDER_LAYER_UI, 1600, true));
  const engine::Own<GameRestartConfirm> task = MakeTask<GameRestartConfirm>();
  session.main->AddTask(task);
  session.world.Step(10, 10);
  // Sets the phase by hand in place of the player's answer, which leads straight to loading the
  // stage.
  task->SetPhase(GameRestartConfirm::PHASE_STAGE_DATA_LOAD);
  // The limit of 300 steps keeps a restart that does not finish from hanging the test.
  for (int32_t i = 0; i < 300 && !task->IsExited(); ++i) session.world.Step(1, 1);
  EXPECT_EQ(Choices().rankingGameStartTime, NOW);
  EXPECT_EQ(Choices().rankingGameBoostItemRate, 20);
}

TEST_F(ScoreAttackTest, ItsShopServesAllLevels) {
  ReadyUp();
  Join(STORM);
  RankingEntity& entity = *session.player.rankingDictionary[STORM];
  entity.SetMoney(RankingEntity::MoneyType::Event, 12, true);
  entity.SetStamina(3, true);
  EXPECT_TRUE(Buy(TICKET));
  // The ticket costs 10 and brings one more try: 12 - 10 = 2 and 3 + 1 = 4.
  EXPECT_EQ(entity.GetMoney(RankingEntity::MoneyType::Event, true), 2);
  EXPECT_EQ(entity.GetStamina(true), 4);
  entity.SetMoney(RankingEntity::MoneyType::Event, 15, true);
  EXPECT_TRUE(Buy(WAX));
  // Bought while STORM is joined, the item is found for BREEZE as well.
  for (const int32_t level : {BREEZE, STORM}) EXPECT_EQ(BoostGuides::GetItemID("button_item_b0", level), 360700032);
}

TEST_F(ScoreAttackTest, BeforeTheFirstMatchThereIsNothingToPayWith) {
  ReadyUp();
  // Buy still expects the shop to list the ticket; it is the purchase that is refused.
  EXPECT_FALSE(Buy(TICKET));
}

TEST_F(ScoreAttackTest, ATeamHasToFitTheLevel) {
  TeamEntity& team = *session.player.teamDictionary[0];
  // After the team come its power and the lowest and highest power allowed. Both limits are
  // inclusive: 15000 fits a range from 15000 to 15000, while 14999 is under and 15001 is over.
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 14999, 15000, 0), PlayError::ProhibitionUnder);
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 15000, 15000, 15000), PlayError::None);
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 15001, 0, 15000), PlayError::ProhibitionOver);
  // -1 marks an empty place.
  team.memberIDs[5] = -1;
  EXPECT_EQ(LeagueProgress::CheckTeam(team, 15000, 0, 0), PlayError::ShortageMainTeam) << "the bench counts as well";
}

}  // namespace Orvane
