/*
 * Follows a gift from its posting to its arrival, and checks which local notifications remain
 * after items and settings change. Both tests run on a session with a database in a temporary
 * folder and write their starting state straight into the player's data or the device. The first
 * saves the gift before the express requests and loads again afterwards, so the arrival is judged
 * by what was stored.
 */
#include "../TemporaryFolder.h"
#include "../repository/Session.h"
#include "backend/requests/ShopRequests.h"
#include "engine/Device.h"
#include "player/K4LocalNotification.h"
#include "player/LocalSaveData.h"
#include "player/Reward.h"
#include "player/TeamPossessions.h"
#include "screens/home/GiftBar.h"

#include <algorithm>

using namespace Orvane;
using Network::Connector::GiftExpressChange;
using Network::Connector::ShopItemGet;

TEST(GiftsTest, AParcelOfTheFansArrivesAfterAWhileOrAtOnceForATicket) {
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  session.Begin();
  const int64_t now = Work().GetUnixTime();
  auto& gift = session.player.club->gifts.front();
  gift.SetID(1);
  gift.postDate = now;
  session.Save();
  EXPECT_EQ(gift.GetArrivalTime(), now + 3600);
  // The arrival time itself is still too early: the gift is there only from the second after it.
  EXPECT_FALSE(gift.IsArrived(now + 3600));
  EXPECT_TRUE(gift.IsArrived(now + 3601));
  // The text counts down from the present: 7509 seconds ahead read as 2:05:09, and a time already
  // past stays at zero instead of going negative.
  EXPECT_EQ(GiftBar::TimeTextTo(now + 2 * 3600 + 5 * 60 + 9), "2:05:09");
  EXPECT_EQ(GiftBar::TimeTextTo(now - 9), "00:00");

  const auto shop = session.Send<ShopItemGet>(Define::SHOP_ID_OTHER);
  ASSERT_TRUE(shop->IsSuccess());
  const auto& categories = shop->response.shopItemCategoryList;
  const auto express = std::ranges::find(categories, Define::ShopItemCategory::ExpressOfNoraml,
                                         [](const auto& category) { return category.info.category; });
  ASSERT_NE(express, categories.end());
  const auto& ways = express->shopItemList;
  ASSERT_EQ(ways.size(), 3u) << "a ticket, points, coins";
  // Exactly one ticket, so that the same request fails when it is sent a second time.
  Reward::Add(Reward::Route::Init, Define::ITEM_ID_EXPRESS_TICKET, 1);
  ASSERT_TRUE(session.Send<GiftExpressChange>(ways.front(), 0, Define::MoneyType::Item)->IsSuccess());
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_EXPRESS_TICKET), 0);
  session.Load();
  // Fetched anew, since the reference taken before the load may no longer belong to the loaded
  // player.
  EXPECT_TRUE(session.player.club->gifts.front().IsArrived(now));
  EXPECT_FALSE(session.Send<GiftExpressChange>(ways.front(), 0, Define::MoneyType::Item)->IsSuccess()) << "without a ticket";
}

TEST(GiftsTest, NoticesThatAreOutOfDateAreTakenBack) {
  const TemporaryFolder folder;
  Network::Session session(folder.path + "backend.db");
  session.Begin();
  engine::Device& device = engine::Device::Current();
  constexpr int32_t STAMINA = 10000, TICKETS = 20000;
  for (const int32_t ID : {STAMINA, TICKETS}) device.notifications[ID].message = "Come and play";
  // Spending stamina is enough to drop its notice; no call for the notification is made here.
  Reward::Consume(Reward::Route::Init, Define::ITEM_ID_STAMINA, 1);
  EXPECT_FALSE(device.notifications.contains(STAMINA));
  EXPECT_EQ(device.notificationChannels.size(), 3u);
  Work().localSaveData->config.recoveryNotifyEnabled = false;
  K4LocalNotification::RemoveEventTicketFilledNotification();
  EXPECT_TRUE(device.notifications.contains(TICKETS)) << "switched off, nothing is touched";
  // Unlike the removal above, this works although the setting is off.
  K4LocalNotification::CancelAllNotification();
  EXPECT_TRUE(device.notifications.empty());
}
