// The marks at home: what waits behind a button before the player has opened it.
#include "../repository/NewGame.h"
#include "backend/requests/FriendRequests.h"
#include "backend/requests/ShopRequests.h"
#include "framework/Define.h"
#include "masterdata/Gachas.h"
#include "player/FriendEntities.h"
#include "player/ItemEntities.h"
#include "rules/Flags.h"
#include "screens/home/Badge.h"

namespace Orvane {

using Network::Connector::ShopItemGet;

// One Badge is both added to the session, which steps it, and entered in Work(). The tests poll it
// through the member.
struct BadgeTest : NewGame {
  BadgeTest() { Work().badge = badge = session.Add<Badge>(); }

  Badge* badge = nullptr;
};

TEST_F(BadgeTest, GoodsAreNewUntilTheirShopHasBeenVisited) {
  constexpr int32_t SHOP = Define::SHOP_ID_VELQUINMART;
  EXPECT_EQ(badge->GetNumNewShopItems(SHOP), 0) << "nobody knows yet what it sells";
  badge->EnableAsyncSereverConnection();
  // The count stays 0 until connections are enabled and an answer has come in, so it is polled
  // rather than read once.
  ASSERT_TRUE(session.StepUntil([&] { return badge->GetNumNewShopItems(SHOP) > 0; }));
  const int32_t before = badge->GetNumNewShopItems(SHOP);
  const auto shop = session.Send<ShopItemGet>(SHOP);
  ASSERT_TRUE(shop->IsSuccess());
  int32_t sold = 0;
  for (const auto& category : shop->response.shopItemCategoryList)
    for (const auto& item : category.shopItemList) {
      // No step lies between clearing these flags and the last expectation, so the count has to
      // follow the flags at once, without asking the backend again.
      item->entity->brandNew = false;
      ++sold;
    }
  EXPECT_EQ(before, sold) << "what the shop does not list could never be looked at";
  EXPECT_EQ(badge->GetNumNewShopItems(SHOP), 0);
}

TEST_F(BadgeTest, EachHourTheBackendIsAskedForRequestsOfOthers) {
  badge->EnableAsyncSereverConnection();
  // Five serves as a marker: as soon as the number is something else, an answer has overwritten
  // it.
  badge->SetNumReceivedFriendRequests(5);
  ASSERT_TRUE(session.StepUntil([&] { return badge->GetNumReceivedFriendRequests() != 5; }));
  badge->SetNumReceivedFriendRequests(5);
  session.world.Step(60, 60);
  EXPECT_EQ(badge->GetNumReceivedFriendRequests(), 5) << "not again in the same hour";
  // A whole hour is added, so the clock lands in the next one whatever the minute: 10:20 becomes
  // 11:20.
  Work().SetUnixTime(Work().GetUnixTime() + 3600);
  EXPECT_TRUE(session.StepUntil([&] { return badge->GetNumReceivedFriendRequests() != 5; }));
}

TEST_F(BadgeTest, EachMinuteTheBackendIsAskedForInvitations) {
  Flags().friendInviteReleased = true;
  badge->EnableAsyncSereverConnection();
  // These steps use up the question of this minute while the list is still empty. The invitation
  // added below therefore has to wait for the next minute.
  session.world.Step(90, 90);
  EXPECT_FALSE(badge->IsFriendInvitationMessageReceived());
  auto& waiting = session.player.friendInvitationMessageList;
  waiting.push_back(std::make_shared<FriendInvitationMessageEntity>());
  session.world.Step(90, 90);
  EXPECT_FALSE(badge->IsFriendInvitationMessageReceived()) << "not again in the same minute";
  Work().SetUnixTime(Work().GetUnixTime() + 60);
  EXPECT_TRUE(session.StepUntil([&] { return badge->IsFriendInvitationMessageReceived(); }));
  waiting.clear();
  Work().SetUnixTime(Work().GetUnixTime() + 60);
  EXPECT_TRUE(session.StepUntil([&] { return !badge->IsFriendInvitationMessageReceived(); })) << "it has been answered elsewhere";
}

}  // namespace Orvane
