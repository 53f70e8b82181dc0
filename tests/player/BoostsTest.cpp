/*
 * Checks boosts from being taken up to running out, and the backend's rule that a gift is handed
 * out once. The first two tests write durations and event numbers into the master data and move
 * the clock by hand, then read the effect total and the item status back. The last test sends
 * requests through a session with a database file of its own and compares the player's records
 * before and after them. Boosts are kept by event number, with -1 for those bound to no event, and
 * the tests look there directly.
 */
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/MailRequests.h"
#include "backend/requests/ShopRequests.h"
#include "backend/requests/StageItemGet.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/HomeEntities.h"
#include "player/Item.h"
#include "player/ItemEntities.h"
#include "player/Mail.h"
#include "player/StageEntities.h"
#include "player/StarterPlayer.h"
#include "player/strength/TeamParam.h"

using namespace Orvane;
using Network::Connector::MailGet;
using Network::Connector::MailReceive;
using Network::Connector::StageItemGet;
using Status = Item::BoostItemStatus;

namespace {

constexpr int32_t ORANGE_SLICES = 360700011, PIGGY_BANK = 360700021;
constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE;

// The -1 asks for boosts that are bound to no event. A boost limited to events adds nothing here,
// which the second test relies on.
int32_t GetExpBoost() { return TeamParam::CalcBoostItemEffectValueTotal(Define::ItemEffectType::BoostEXPGetRate, -1); }

}  // namespace

using BoostsTest = StarterPlayer;

TEST_F(BoostsTest, ABoostWorksForItsTimeAndIsProlonged) {
  ItemInfo& slices = *Data::GetItemInfo(ORANGE_SLICES);
  const int32_t effect = slices.itemEffectTypeParam[0];
  // With an effect of zero the later comparisons could not tell a running boost from one that has
  // ended.
  ASSERT_GT(effect, 0);
  // The duration is in minutes while the clock counts seconds. Setting it here makes the ends
  // below computable whatever the master data held.
  slices.itemEffectTypeParam[BoostItemEntity::INDEX_BOOST_TIME] = 60;
  const int64_t start = Work().GetUnixTime();

  ASSERT_TRUE(Reward::CanAdd(ORANGE_SLICES, 3));
  Reward::Add(RewardRoute::Mail, ORANGE_SLICES, 3);
  EXPECT_EQ(GetExpBoost(), effect);
  EXPECT_EQ(Reward::GetNumPossessions(ORANGE_SLICES), 0) << "nobody carries a boost";
  EXPECT_EQ(Item::GetBoostItemStatus(ORANGE_SLICES), Status::UsingSame);
  EXPECT_EQ(Item::GetBoostItemStatus(PIGGY_BANK), Status::None) << "another effect";

  // After 30 of the 60 minutes, 30 are left. Using one more adds 60, so the boost ends 90 minutes
  // from now. The three given together at the start therefore counted as one duration, not as
  // three.
  Work().SetUnixTime(start + 30 * MINUTE);
  Item::Use(ORANGE_SLICES);
  Work().SetUnixTime(start + 30 * MINUTE + 90 * MINUTE - 1);
  EXPECT_EQ(GetExpBoost(), effect);
  // The end itself is already outside: the effect holds up to one second before it.
  Work().SetUnixTime(start + 30 * MINUTE + 90 * MINUTE);
  EXPECT_EQ(GetExpBoost(), 0);
  EXPECT_EQ(Item::GetBoostItemStatus(ORANGE_SLICES), Status::None);

  // Another item of the same kind takes its place, whatever time was left.
  Item::Use(ORANGE_SLICES);
  // The second item gets the effect type of the first, which turns its status from None into
  // UsingDifferent. Its 23 hours prepare the check of the daily limit below.
  ItemInfo& other = *Data::GetItemInfo(PIGGY_BANK);
  other.itemEffectType = slices.itemEffectType;
  other.itemEffectTypeParam[BoostItemEntity::INDEX_BOOST_TIME] = 23 * 60;
  EXPECT_EQ(Item::GetBoostItemStatus(PIGGY_BANK), Status::UsingDifferent);
  Item::Use(PIGGY_BANK);
  EXPECT_EQ(Item::GetBoostItemStatus(ORANGE_SLICES), Status::UsingDifferent);
  // The new boost replaced the old one in the list instead of joining it.
  EXPECT_EQ(player.boostItemDictionary[-1].size(), 1u);

  // The clock has not moved since the item was used, so 23 hours are left. Another 60 minutes make
  // exactly 24 hours and pass; 61 go over.
  other.itemEffectTypeParam[BoostItemEntity::INDEX_BOOST_TIME] = 60;
  EXPECT_FALSE(Item::IsEffetTimeExcessOfBoostItem(PIGGY_BANK)) << "a whole day is allowed";
  other.itemEffectTypeParam[BoostItemEntity::INDEX_BOOST_TIME] = 61;
  EXPECT_TRUE(Item::IsEffetTimeExcessOfBoostItem(PIGGY_BANK));
}

TEST_F(BoostsTest, ABoostOfEventsWorksInEachOfThemAlone) {
  ItemInfo& slices = *Data::GetItemInfo(ORANGE_SLICES);
  // Slots 0 and 2 are written and slot 1 stays as it was, so the event numbers need not stand side
  // by side.
  slices.eventIDs[0] = 7;
  slices.eventIDs[2] = 9;
  Item::Use(ORANGE_SLICES);
  for (const int32_t eventID : {7, 9}) EXPECT_GT(TeamParam::CalcBoostItemEffectValueTotal(slices.itemEffectType, eventID), 0);
  EXPECT_EQ(TeamParam::CalcBoostItemEffectValueTotal(slices.itemEffectType, 8), 0);
  EXPECT_EQ(GetExpBoost(), 0);
}

TEST(GiftsTest, NothingIsTakenWithoutBeingGivenAndNothingIsGivenTwice) {
  // The folder is declared before the session, so it is destroyed after it and outlives the
  // database inside.
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  session.Begin();
  using Request = Network::ServerConnector;

  // A boost works at once, so the player is asked whether to take another.
  Reward::Add(RewardRoute::Mail, ORANGE_SLICES, 1);
  Mail::CreateClubGift(ORANGE_SLICES, 1);
  Mail::CreateClubGift(Define::ITEM_ID_FREE_GAME_MONEY, 10);
  auto box = session.Send<MailGet>(MailGet::Type::MailListGet);
  // Two mails, not three: the boost added above took effect at once and left no mail, although its
  // route is Mail.
  ASSERT_EQ(box->mailList.size(), 2u);
  const auto boost = std::ranges::find(box->mailList, ORANGE_SLICES, [](const auto& mail) { return mail->itemID; });
  const auto asked = session.Send<MailReceive>(*boost);
  ASSERT_NE(asked->GetFailure(), nullptr);
  EXPECT_EQ(asked->GetFailure()->info.code, Network::ErrorCode::Custom(Request::CUSTOM_ERROR_ID_BOOST_ITEM_USING_SANE));
  // While the question is open the request has a failure but is still connecting, and the mail
  // counts as not received.
  EXPECT_EQ((*boost)->receivedDate, 0);
  const auto* uses = session.player.boostItemDictionary.Find(-1);
  ASSERT_NE(uses, nullptr);
  // Copied before the answer, because saying yes lengthens the running boost.
  const int32_t effectTime = uses->front()->effectTime;
  session.Press("button_yes");
  ASSERT_TRUE(session.StepUntil([&] { return !asked->IsConnecting(); }));
  EXPECT_TRUE(asked->IsSuccess());
  EXPECT_GT((*boost)->receivedDate, 0);
  EXPECT_GT(uses->front()->effectTime, effectTime);

  // Coins are the backend's to give. A mail that promises some stays.
  const auto coins =
      std::ranges::find(box->mailList, Define::ITEM_ID_FREE_GAME_MONEY, [](const auto& mail) { return mail->itemID; });
  EXPECT_FALSE(session.Send<MailReceive>(*coins)->IsSuccess());
  EXPECT_EQ((*coins)->receivedDate, 0);
  session.Press("button_ok");

  // A square's items are given once, however often they are asked for.
  const StageEntity stage(290070101, Define::DifficultyLevel::Lv1);
  session.player.stageDictionary[stage.ID()][stage.difficultyLevel] =
      std::make_shared<StageEntity>(stage.ID(), stage.difficultyLevel);
  const int32_t before = session.player.home->point;
  StageItemGet::Items points(1);
  points.front().ID = Define::ITEM_ID_POINT;
  points.front().num = 100;
  // Both requests succeed, yet the points rise by 100 and not by 200. Asking again is no error; it
  // just brings nothing.
  for (int times = 0; times < 2; ++times)
    EXPECT_TRUE(session.Send<StageItemGet>(stage.ID(), stage.difficultyLevel, points, true)->IsSuccess());
  EXPECT_EQ(session.player.home->point, before + 100);
}
