// The tournament: a first round for everybody, and a second one for those with a pass; the others cheer.
#include "EventFixture.h"
#include "backend/requests/RankingRequests.h"
#include "player/ItemEntities.h"
#include "player/MailEntities.h"
#include "player/NetworkPlayer.h"
#include "player/RankingEntities.h"
#include "player/Reward.h"
#include "screens/rivalcrest/CheerSetting.h"
#include "screens/rivalcrest/CheeredPlayers.h"
#include "screens/rivalcrest/RivalcrestQualify.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using namespace Network::Connector;

// Walks through the second round of the tournament: entry with a pass, cheering for up to three
// players, and the reward that cheering earns once the season is over. The constructor sends
// RankingReadyUp before it touches the ranking entry, which it dereferences at once. Open adds the
// screen and waits until it is no longer busy; Press then sets a button to Decided and steps the
// world so that the screen can react. Cheers, mails and flags live in the session's player, so
// they outlast a single screen or request.
struct RivalcrestTest : EventTest {
  static constexpr int32_t SECOND = 500030200, PASS = 360300161;

  RivalcrestTest() {
    EXPECT_TRUE(session.Send<RankingReadyUp>(SECOND)->IsSuccess());
    // The stories have been heard.
    using Flag = RankingEntity::FlagType;
    for (const Flag heard : {Flag::FirstMoviePlayed, Flag::FinishMoviePlayed})
      session.player.rankingDictionary[SECOND]->EnableFlag(heard);
  }
  RivalcrestQualify2nd* Open() {
    auto* round = session.Add<RivalcrestQualify2nd>(*Data::GetLeagueMatchInfo(SECOND));
    EXPECT_TRUE(session.StepUntil([&] { return !round->IsBusy(); }));
    return round;
  }
  static MenuSprite& BoardOf(const Menu& round) { return *round.GetMenuSprites().front(); }
  void Press(Menu& menu, std::string_view button) {
    BoardOf(menu).SetButtonStatus(ButtonStatus::Decided, button);
    session.world.Step(40, 40);
  }
  /// The players around, the best first.
  std::vector<RankingRankGet::Rank> Others() {
    const auto request = session.Send<RankingTopRankGet>(SECOND, 1);
    EXPECT_TRUE(request->IsSuccess());
    return request->ranks;
  }
  // Moves the world's clock, which counts in microseconds, and the game's time in seconds by the
  // same 85 days, so that both agree that the round is over. The second is set from FIRST_DAY and
  // not added to, so calling this twice would pull the two apart.
  void EndSeason() {
    constexpr int64_t AFTER = 85 * DAY;
    static_cast<engine::VirtualClock&>(engine::World::Current().clock().source()).Advance(AFTER * 1'000'000);
    Work().SetUnixTime(KvSystem::Backend::FIRST_DAY + AFTER);
  }
};

TEST_F(RivalcrestTest, OnlyAPassOpensTheSecondRound) {
  auto* without = Open();
  EXPECT_TRUE(BoardOf(*without).IsButtonInvalidated("button_entry"));
  EXPECT_FALSE(BoardOf(*without).IsButtonInvalidated("button_cheer"));
  Press(*without, "button_entry");
  EXPECT_TRUE(BoardOf(*without).IsShown("gate"));
  // The first screen gets a few steps to leave before another one is opened.
  without->Exit();
  session.world.Step(5, 5);

  Reward::Add(RewardRoute::Mail, PASS, 1);
  auto* with = Open();
  EXPECT_FALSE(BoardOf(*with).IsButtonInvalidated("button_entry"));
  EXPECT_TRUE(BoardOf(*with).IsButtonInvalidated("button_cheer"));
  Press(*with, "button_entry");
  EXPECT_TRUE(BoardOf(*with).IsShown("field"));
  EXPECT_FALSE(BoardOf(*with).IsShown("gate"));
}

TEST_F(RivalcrestTest, ThreePlayersAreCheeredAndFoundAgain) {
  const auto others = Others();
  ASSERT_GE(others.size(), 4u);
  CheeredPlayers cheered(SECOND);
  // Player 1 is offered twice but takes one place, so 0, 1 and 2 fill the three places and 3 finds
  // none left.
  for (const size_t i : {0u, 1u, 1u, 2u, 3u}) cheered.Add(others[i]);
  EXPECT_TRUE(cheered.IsCheered(others[2].playerID));
  EXPECT_FALSE(cheered.IsCheered(others[3].playerID)) << "three are enough";
  EXPECT_EQ(cheered.GetRank("button_user_3")->playerID, others[2].playerID);
  EXPECT_EQ(cheered.GetRank("button_user_4"), nullptr);
  // Buttons count from 1 and places from 0, so "button_remove_2" means place 1; a number beyond
  // the third place gives -1.
  EXPECT_EQ(CheeredPlayers::GetRemoved("button_remove_2"), 1);
  EXPECT_EQ(CheeredPlayers::GetRemoved("button_remove_4"), -1);
  // The next player takes the place that was freed, not one at the end: others[3] is found under
  // "button_user_2" later.
  cheered.Remove(1);
  cheered.Add(others[3]);
  session.Save();

  // Emptied first, so that what is found after loading comes from the save and not from memory.
  session.player.leagueWatchDictionary.clear();
  session.Load();
  CheeredPlayers again(SECOND);
  EXPECT_TRUE(again.IsAny());
  // Find tells whether somebody cheered is missing from the given ranks. Players 0, 3 and 2 are
  // cheered; the short list holds only 0 of them, the full one holds all.
  EXPECT_TRUE(again.Find({others[0], others[1]})) << "two of them are not there";
  EXPECT_FALSE(again.Find(others));
  EXPECT_EQ(again.GetRank("button_user_2")->playerID, others[3].playerID);
}

TEST_F(RivalcrestTest, CheeringEarnsItsRewardOnceAfterTheRound) {
  CheeredPlayers(SECOND).Add(Others().front());
  EndSeason();
  auto* round = Open();
  Press(*round, "button_cheer");
  ASSERT_TRUE(session.StepUntil([&] { return BoardOf(*round).IsShown("stands"); }));
  EXPECT_TRUE(BoardOf(*round).IsShown("button_reward_get"));
  const size_t mails = session.player.mailList.size();
  Press(*round, "button_reward_get");
  ASSERT_TRUE(session.StepUntil([&] { return LeagueSupportRewardGet::IsReceived(SECOND); }));
  EXPECT_EQ(session.player.mailList.size(), mails + 2);
  const auto again = session.Send<LeagueSupportRewardGet>(SECOND, std::vector<LeagueSupportRewardGet::ExpectedResult>{{}});
  EXPECT_FALSE(again->IsSuccess());
  // Taking back a refused request must not undo what the earlier, successful one has brought.
  again->TakeBack();
  EXPECT_TRUE(LeagueSupportRewardGet::IsReceived(SECOND)) << "the first one stays";
  EXPECT_EQ(session.player.mailList.size(), mails + 2);
}

TEST_F(RivalcrestTest, ARewardThatIsTakenBackDoesNotComeWithTheNextSave) {
  // Counts by the removal date and not by the size of the list, so a mail that stays in the list
  // with a date counts as gone.
  const auto waiting = [this] {
    return std::ranges::count_if(session.player.mailList, [](const auto& mail) { return mail->removedDate == 0; });
  };
  const auto before = waiting();
  const auto reward = session.Send<LeagueSupportRewardGet>(SECOND, std::vector<LeagueSupportRewardGet::ExpectedResult>{{}});
  EXPECT_EQ(waiting(), before + 2);
  // Saving and loading after the reward is taken back shows that neither the mark nor the two
  // mails got into the save.
  reward->TakeBack();
  session.Save();
  session.Load();
  EXPECT_FALSE(LeagueSupportRewardGet::IsReceived(SECOND));
  EXPECT_EQ(waiting(), before);
}

}  // namespace Orvane
