/*
 * Plays through purchases, first of coins for real money and then of goods for coins, points and
 * recycled items. Most tests send a listing request, keep it in the fixture and hand an entry of
 * it to a purchase request, then compare what the player owns. The platform library is replaced by
 * a BadRoad, which can lose calls or answers of the payment on demand. Other tests open the shop
 * screens and press their buttons, with Press() waiting for the right dialog. The last two check
 * plain calculations of times and texts.
 */
#include "../repository/BadRoad.h"
#include "../repository/NewGame.h"
#include "backend/requests/AccountRequests.h"
#include "backend/requests/GameStart.h"
#include "backend/requests/ShopRequests.h"
#include "backend/requests/StoreRequests.h"
#include "match/play/Playing.h"
#include "player/LocalSaveData.h"
#include "player/NewPlayer.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "rules/GameInfo.h"
#include "screens/coinshop/RealMoneyShop.h"
#include "screens/coinshop/ShopItemListDialog.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/shop/Shop.h"
#include "screens/shop/ShopGoods.h"

using namespace Orvane;
using Define::PurchaseAgeType;
using Network::Connector::ShopItemGet;
using Network::Connector::ShopItemRecover;
using Network::Connector::StorePurchase;

namespace {

// As the tests reckon them, a handful is 10 coins for 120 and a boot 180 coins for 1960. The third
// pack can be bought a single time.
constexpr int32_t HANDFUL = 10010001, BOOT = 10010004, ONCE = 10010011;

class CoinShopTest : public NewGame {
 protected:
  CoinShopTest() {
    session.player.SetItemInfoList(Data::GetItemInfoList());
    session.Send<Network::Connector::GameMoneyGet>();
    auto bad = std::make_unique<BadRoad>("TalliskPlatformPaymentPurchase");
    // The pointer is taken before ownership moves to the library. It stays valid only as long as
    // this BadRoad is the current one.
    road = bad.get();
    KvSystem::TalliskLibrary::SetCurrent(std::move(bad));
  }
  static int32_t coins() { return Reward::GetNumPossessions(Define::ITEM_ID_CHAGED_GAME_MONEY); }
  // The listing is fetched anew for each purchase and kept in the fixture, so a test can still
  // read it when the purchase is done.
  engine::Own<StorePurchase> Buy(int32_t pack, PurchaseAgeType age = PurchaseAgeType::Over20) {
    shop = session.Send<ShopItemGet>(Define::SHOP_ID_REAL_MONEY);
    return session.Send<StorePurchase>(shop, shop->response.Find(pack), age);
  }
  /// In the foremost dialog that has such a button, once it can be pressed.
  bool Press(std::string_view button) {
    // The whole list is searched and the last match wins, which is the foremost dialog. Whether
    // the button is enabled is asked only of sprites that have such a part.
    const auto find = [&] {
      MenuSprite* found = nullptr;
      for (const auto& sprite : Work().menuSpriteList)
        if (sprite && sprite->IsShown() && sprite->GetGameObject(button) != nullptr && sprite->IsButtonEnabled(button))
          found = sprite;
      return found;
    };
    if (!session.StepUntil([&] { return find() != nullptr; })) return false;
    session.world.Step(20, 20);
    // Sought again, as another dialog may have come to the front during the steps before.
    find()->SetButtonStatus(ButtonStatus::Decided, button);
    session.world.Step(30, 30);
    return true;
  }

  // Not owned; the platform library holds the object.
  BadRoad* road;
  engine::Own<ShopItemGet> shop;
};

TEST_F(CoinShopTest, APackIsPaidForOnceWhateverGetsLost) {
  using enum BadRoad::Lost;
  int32_t bought = 0;
  // One round with nothing lost, then a lost call, a lost answer, and both. When only the answer
  // is lost, the payment may have gone through unheard, and trying again must not pay a second
  // time.
  for (const auto& lost : std::vector<std::deque<BadRoad::Lost>>{{}, {Call}, {Answer}, {Call, Answer}}) {
    road->lost = lost;
    EXPECT_TRUE(Buy(HANDFUL)->IsSuccess());
    EXPECT_EQ(coins(), 10 * ++bought) << lost.size() << " lost";
  }
  // A fresh listing shows that the backend has counted the same: four purchases, 480 paid and 40
  // coins to refund.
  shop = session.Send<ShopItemGet>(Define::SHOP_ID_REAL_MONEY);
  EXPECT_EQ(shop->response.Find(HANDFUL)->numTotalPurchases, bought);
  EXPECT_EQ(shop->response.paidMoney, 120 * bought);
  // What is left at the end of the service is paid back.
  EXPECT_EQ(session.Send<Network::Connector::RefundReadyUp>()->numChargedMoneies, 10 * bought);
}

TEST_F(CoinShopTest, WhatWasPaidForArrivesAfterTheGameWasKilled) {
  // The store has the money, and nothing else has happened.
  KvSystem::TalliskLibrary::Current().Call("StorePay", 0, R"({"sku":"coins.handful"})");
  // The payment left open comes first, so the new purchase fails. The coins owed arrive only once
  // the message has been confirmed.
  EXPECT_FALSE(Buy(BOOT)->IsSuccess());
  EXPECT_EQ(coins(), 0);
  EXPECT_TRUE(session.Press("button_ok"));
  EXPECT_EQ(coins(), 10) << "the handful, and no boot";

  KvSystem::TalliskLibrary::Current().Call("StorePay", 0, R"({"sku":"coins.boot"})");
  // The first recovery adds the 180 of the boot to the 10 already there. The second finds nothing
  // left to deliver and the sum stays at 190.
  for (const int32_t expected : {190, 190}) {
    session.network->CancelConnect();
    const auto recovery = session.Send<ShopItemRecover>(ShopItemRecover::Type::ForcedRecovery);
    // Unlike above, the coins are counted before the message is confirmed, and the request is
    // asked about its success after that.
    EXPECT_EQ(coins(), expected) << "nothing arrives twice";
    EXPECT_TRUE(session.Press("button_ok"));
    EXPECT_TRUE(recovery->IsSuccess());
  }
}

TEST_F(CoinShopTest, TheYoungSpendOnlySoMuchAMonth) {
  for (int32_t i = 0; i < 2; ++i) EXPECT_TRUE(Buy(BOOT, PurchaseAgeType::Under16)->IsSuccess());
  // The listing was fetched before the second purchase, yet it already knows of both, so a
  // purchase also updates the shop it was given. What is left is 5000 - 3920 = 1080, too little
  // for a third boot at 1960.
  EXPECT_EQ(shop->response.GetAvailableMoney(PurchaseAgeType::Under16), 5000 - 2 * 1960);
  // Here -1 stands for no limit.
  EXPECT_EQ(shop->response.GetAvailableMoney(PurchaseAgeType::Over20), -1);
  EXPECT_FALSE(Buy(BOOT, PurchaseAgeType::Under16)->IsSuccess());
  EXPECT_EQ(coins(), 2 * 180);
}

TEST_F(CoinShopTest, AVisitLeadsFromTheAgeToThePacksAndOut) {
  // The test shares ownership of the screen, so it can still ask whether it has exited after the
  // session has let go of it.
  const auto visit = MakeTask<RealMoneyShop>(true);
  session.main->AddTask(visit);
  EXPECT_TRUE(Press("button_under_0"));
  EXPECT_TRUE(Press("button_yes"));
  EXPECT_TRUE(Press("button_money_info"));
  EXPECT_TRUE(Press("button_ok")) << "the coins";
  // The store asks first.
  for (const std::string_view answer : {"button_no", "button_yes"}) {
    // Checked in both rounds: in the second it proves that the answer no has bought nothing.
    EXPECT_EQ(coins(), 0);
    EXPECT_TRUE(Press("button_ticket"));
    EXPECT_TRUE(Press(answer));
  }
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(session.StepUntil([&] { return visit->IsExited(); }));
  EXPECT_EQ(coins(), 30) << "of the lowest pack of the kind that he has looked at all the time";
}

TEST_F(CoinShopTest, APackForEverybodyOnceIsNotSoldTwice) {
  const auto icon = [this] {
    const auto best = session.Send<Network::Connector::ShopItemIconGet>();
    // With -1 for no icon at all, the later check holds both when another pack is shown and when
    // none is.
    return best->icon != nullptr ? best->icon->shopItemID : -1;
  };
  EXPECT_EQ(icon(), ONCE);
  EXPECT_TRUE(Buy(ONCE)->IsSuccess());
  EXPECT_NE(icon(), ONCE) << "home shows what can still be bought";
  // The request itself has to refuse, not just the icon at home disappear.
  EXPECT_FALSE(Buy(ONCE)->IsSuccess());
}

TEST_F(CoinShopTest, ABookIsShownWithTheTeamThatCouldReadIt) {
  GiveFirstTeam();
  auto* books = session.Add<Shop>(Define::SHOP_ID_HIHOUDO);
  const auto member = [] {
    return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) {
      return sprite && sprite->IsShown() && sprite->GetGameObject("button_member_1") != nullptr;
    });
  };
  // The shop opens before its goods have arrived, so the wait also covers the connection.
  ASSERT_TRUE(session.StepUntil([&] { return books->IsOpened() && !Work().network->IsConnecting(); }));
  // Looked for before the card is pressed as well, since otherwise a team that was visible from
  // the start would pass.
  EXPECT_FALSE(member());
  EXPECT_TRUE(Press("button_card"));
  EXPECT_TRUE(member());
}

TEST_F(CoinShopTest, APackCanLiftTheAccountToARankWhichBringsSomething) {
  EXPECT_TRUE(Buy(BOOT)->q7iDRewardList.empty()) << "without an account";
  session.Send<Network::Connector::Q7iDReadyUp>();
  ASSERT_TRUE(session.Send<Network::Connector::Q7iDAutoLinkDevice>("Lantern", "street lamps", true)->refusal.empty());
  // The keys are read from the local save data after the device has been linked, and then tie this
  // player to the account.
  const auto& keys = Work().localSaveData->cooperation;
  ASSERT_TRUE(session.Send<Network::Connector::VintPlayerKeyLink>(keys.udKey, keys.zqKey)->IsSuccess());
  const size_t mails = session.player.mailList.size();
  const auto purchase = Buy(HANDFUL);
  EXPECT_TRUE(purchase->IsSuccess());
  EXPECT_FALSE(purchase->q7iDRewardList.empty());
  // Each reward in the answer must also have arrived as one mail.
  EXPECT_EQ(session.player.mailList.size(), mails + purchase->q7iDRewardList.size());
  EXPECT_TRUE(Buy(HANDFUL)->q7iDRewardList.empty()) << "each rank once";
}

// What points and other things buy

class ShopTest : public CoinShopTest {
 protected:
  // Null when the shop does not list the item at present. The listing stays in shop for further
  // checks.
  std::shared_ptr<ShopListing::ShopItem> Find(int32_t shopID, int32_t shopItemID) {
    shop = session.Send<ShopItemGet>(shopID);
    return shop->response.Find(shopItemID);
  }
  // Only for goods that are listed now, because the currency is read from the entry found.
  bool Purchase(int32_t shopID, int32_t shopItemID, int32_t num) {
    const auto item = Find(shopID, shopItemID);
    return session.Send<Network::Connector::ShopItemPurchase>(shopID, item, num, item->info->moneyType)->IsSuccess();
  }
};

TEST_F(ShopTest, WhatArrivesIsToldOnce) {
  constexpr int32_t LIMIT_BREAKER = 20010011, SEVERAL = 20010212;
  Reward::Add(Reward::Route::Debug, Define::ITEM_ID_POINT, 100000);
  EXPECT_EQ(Find(Define::SHOP_ID_VELQUINMART, SEVERAL), nullptr);
  // Buying three of these is what comes between the two searches for the other item: it is missing
  // before and listed after.
  EXPECT_TRUE(Purchase(Define::SHOP_ID_VELQUINMART, LIMIT_BREAKER, 3));
  auto* screen = session.Add<Shop>(Define::SHOP_ID_VELQUINMART);
  // The dialog is recognised by two parts it has together, not by its name.
  const auto told = [] { return std::ranges::any_of(Work().menuSpriteList, [](const auto& sprite) { return sprite && sprite->IsShown() && sprite->GetGameObject("text_item_value") != nullptr && sprite->GetGameObject("side_right") != nullptr; }); };
  EXPECT_TRUE(session.StepUntil(told));
  EXPECT_TRUE(Press("button_ok"));
  EXPECT_TRUE(session.StepUntil([&] { return !told(); }));
  EXPECT_TRUE(session.StepUntil([&] { return screen->GetNumChildMenus() == 0; }));
  // Find() also fetches the listing that the next line reads, so the order matters. Nothing may be
  // left in it as new once the visit has told it.
  EXPECT_NE(Find(Define::SHOP_ID_VELQUINMART, SEVERAL), nullptr);
  EXPECT_TRUE(shop->response.newShopItemInfoList.empty());
}

TEST_F(ShopTest, AnEasierMatchWaitsOnItsStageUntilItBegins) {
  constexpr int32_t STAGE = 290070103, ANOTHER = 290070101;
  GiveFirstTeam();
  // The weakening below is paid for with coins, and the player starts without them.
  EXPECT_TRUE(Buy(HANDFUL)->IsSuccess());
  using Define::DifficultyLevel;
  const auto isEasier = [&](int32_t stageID, bool skipped = false, DifficultyLevel level = DifficultyLevel::Lv2) {
    using Network::Connector::GameStart;
    Work().gameInfo = std::make_shared<GameInfo>(stageID, level);
    EXPECT_TRUE(session.Send<GameStart>(Work().gameInfo, GameStart::TeamOf(*Work().gameInfo), skipped)->IsSuccess());
    // The flag is read and cleared in one go, so that the next start cannot see what this one left
    // behind.
    return std::exchange(Playing().gameWeakened, false);
  };
  const auto item =
      session.Send<ShopItemGet>(Define::SHOP_ID_OTHER)->response.FirstOf(Define::ShopItemCategory::COMDifficultyLevel);
  ASSERT_TRUE(
      session.Send<Network::Connector::OpponentWeakening>(item, Define::MoneyType::ChargedGameMoney, *Data::GetStageInfo(STAGE, DifficultyLevel::Lv2))->IsSuccess());
  session.Load();  // as with a new start of the game
  EXPECT_FALSE(isEasier(ANOTHER));
  EXPECT_FALSE(isEasier(STAGE, true)) << "a ticket took its place";
  EXPECT_FALSE(isEasier(STAGE, false, DifficultyLevel::Lv1)) << "another level";
  // The three starts before did not fit and must not have used up the purchase. This one matches
  // stage and level and uses it, so the same start a second time is no longer easier.
  EXPECT_TRUE(isEasier(STAGE));
  EXPECT_FALSE(isEasier(STAGE));
}

TEST_F(ShopTest, WhatWasRecycledBuysSomethingElse) {
  constexpr int32_t COPPER = 360300131, SKIP_TICKET = 40310001;
  Reward::Add(Reward::Route::Recycle, COPPER, 5000);
  EXPECT_TRUE(Purchase(Define::SHOP_ID_RECYCLE, SKIP_TICKET, 2));
  // The ID in the shop and the ID of the item it gives are different numbers, so the tickets are
  // counted under the latter.
  EXPECT_EQ(Reward::GetNumPossessions(Define::ITEM_ID_UNEARNED_WIN_TICKET), 2);
  // Two tickets at 8 each take 16, which leaves 4984.
  EXPECT_EQ(Reward::GetNumPossessions(COPPER), 5000 - 2 * 8);
}

TEST_F(ShopTest, AShelfTellsWhenMoreComes) {
  // An empty sign means that nothing is announced. Both shops have goods with and without one, so
  // the sign depends on the entry and not on its shop.
  const struct {
    int32_t shopID, shopItemID;
    std::string_view sign;
  } CASES[] = {{Define::SHOP_ID_VELQUINMART, 20010001, "guide_arrive_daily"}, {Define::SHOP_ID_VELQUINMART, 20010002, "guide_arrive_daily"},
               {Define::SHOP_ID_VELQUINMART, 20010004, ""}, {Define::SHOP_ID_RECYCLE, 40310001, "guide_arrive_weekly"},
               {Define::SHOP_ID_RECYCLE, 40310015, ""}, {Define::SHOP_ID_RECYCLE, 40310021, "guide_arrive_limited"}, {Define::SHOP_ID_RECYCLE, 40310022, "guide_arrive_monthly"}};
  for (const auto& [shopID, shopItemID, sign] : CASES)
    EXPECT_EQ(ShopGoods::GetArrivalSign(*Find(shopID, shopItemID)), sign) << shopItemID;
}

TEST_F(ShopTest, WhoeverLacksPointsForABookIsLedToTheRemediesAndBack) {
  const auto says = [](std::string_view text) {
    // Covered sprites are left out, so a keeper hidden behind another shop does not count as
    // speaking.
    return std::ranges::any_of(Work().menuSpriteList, [&](const auto& sprite) { return sprite && sprite->IsShown() && !sprite->IsCovered() && sprite->GetGameObject("text_talk_right") != nullptr && sprite->GetText("text_talk_right") == text; });
  };
  auto* books = session.Add<Shop>(Define::SHOP_ID_HIHOUDO);
  ASSERT_TRUE(session.StepUntil([&] { return books->IsOpened() && !Work().network->IsConnecting(); }));
  EXPECT_TRUE(Press("button_card"));
  // The footer's button is triggered directly. The first yes answers the purchase and the second
  // the offer to go elsewhere.
  books->OnButtonDecidedEndOfFooter(Footer::Button::Center, 0);
  EXPECT_TRUE(Press("button_yes"));
  EXPECT_TRUE(Press("button_yes")) << "to the corner shop";
  EXPECT_TRUE(session.StepUntil([&] { return says("For tired legs."); }));
  EXPECT_FALSE(says("Every book teaches one move.")) << "the bookseller has gone";
}

// No fixture is needed, as the function gets the present time as an argument.
TEST(ShopListingTest, AWeekBeginsAtMidnightWhereNoHourIsNamed) {
  using Limit = Define::PurchaseLimitType;
  constexpr int64_t HOUR = 3600, SUNDAY = 1'599'318'000;  // 6 September 2020, where the game is at home
  // An hour of -1 means that none is named and has to act like 0. Half an hour before Sunday the
  // last reset is that of the week before, 604800 seconds earlier than SUNDAY. At the very second
  // of midnight the new week has already begun.
  for (const int32_t hour : {-1, 0}) {
    EXPECT_EQ(ShopListing::GetResetUnixTime(Limit::Week, 0, hour, SUNDAY - HOUR / 2), SUNDAY - 7 * 24 * HOUR) << hour;
    EXPECT_EQ(ShopListing::GetResetUnixTime(Limit::Week, 0, hour, SUNDAY), SUNDAY) << hour;
  }
}

// Each case gives the seconds left, added to a present of 1000. Zero still counts as running and
// only -1 is over. From a day on only whole days are told: 90000 seconds are 25 hours, and the odd
// hour is dropped.
TEST_F(CoinShopTest, TheTimeLeftIsToldByTheDayAndThenByTheSecond) {
  const struct {
    int64_t left;
    const char* text;
  } CASES[] = {
      {-1, "Over"},           {0, "0 s left"}, {59, "59 s left"}, {3599, "59 min 59 s left"}, {86399, "23 h 59 min 59 s left"},
      {90000, "Days left: 1"}};
  for (const auto& [left, text] : CASES) EXPECT_EQ(ShopItemListDialog::GetPeriodText(1000 + left, 1000), text);
}

}  // namespace
