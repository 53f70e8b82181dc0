/*
 * Checks the list of belongings and the request that exchanges them for coins, both against a
 * small, known stock. The fixture replaces the player's items and equipment. BelongingList then
 * filters that stock by page and remembers what is chosen, while ItemRecycle gets its entries
 * directly from the tests. Both work on the same session.player, so changes made by one test step
 * show in the next. Session.Load() at the end proves that an exchange was also saved.
 */
#include "../repository/NewGame.h"
#include "backend/requests/ItemRecycle.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/NewPlayer.h"
#include "player/Reward.h"
#include "player/TeamEntity.h"
#include "player/TeamPossessions.h"
#include "screens/belongings/BelongingList.h"

#include <algorithm>

namespace Orvane {

using Network::Connector::ItemRecycle;

struct BelongingsTest : NewGame {
  static constexpr int32_t PLAN = 360500011, BOOK = 360800011, SECRET_BOOK = 360210381, HIGHER_BAR = 360900011, SHOES = 360140011,
                           SILVER_BUTTON = 360300101;

  // Both lists are emptied first so that the counts are exact: five of each stacked item and two
  // single pairs of shoes.
  BelongingsTest() {
    GiveFirstTeam();
    session.player.itemDictionary.clear();
    session.player.equipmentList.clear();
    for (const int32_t ID : {PLAN, BOOK, SECRET_BOOK, HIGHER_BAR, SILVER_BUTTON}) Reward::Add(RewardRoute::Init, ID, 5);
    Reward::Add(RewardRoute::Init, SHOES, 2);
    session.Save();
  }

  // Also called only for its effect, since Update() refreshes the list that the tests read
  // afterwards.
  std::vector<int32_t> IDsOf(int32_t pageNo, bool exchange = false) {
    list.Update(pageNo, {}, exchange);
    std::vector<int32_t> IDs;
    for (const auto& item : list.items()) IDs.push_back(item->ID);
    return IDs;
  }
  int32_t Refusal(std::vector<ItemRecycle::Item> items) {
    const auto request = session.Send<ItemRecycle>(std::move(items));
    // Gives -1 where nothing failed. The code is read before the message is confirmed, and
    // confirming it clears the way for the next request.
    const int32_t code = request->GetFailure() != nullptr ? request->GetFailure()->info.code.number : -1;
    session.Press("button_ok");
    return code;
  }
  static int32_t Count(int32_t ID) { return Reward::GetNumPossessions(ID); }

  BelongingList list;
};

TEST_F(BelongingsTest, EachPageShowsItsKindsAndTheExchangeWhatIsWorthCoins) {
  EXPECT_EQ(IDsOf(BelongingList::PAGE_FILTER), std::vector<int32_t>{SECRET_BOOK});
  const auto all = IDsOf(BelongingList::PAGE_ALL), others = IDsOf(BelongingList::PAGE_ITEM);
  // Equipment is listed piece by piece, so two pairs of shoes make two entries, while five plans
  // make one.
  for (const int32_t ID : {PLAN, BOOK, SECRET_BOOK, HIGHER_BAR, SHOES, SILVER_BUTTON})
    EXPECT_EQ(std::ranges::count(all, ID), ID == SHOES ? 2 : 1) << ID;
  EXPECT_EQ(std::ranges::count(others, SILVER_BUTTON), 1);
  EXPECT_EQ(std::ranges::count(others, PLAN), 0);
  const auto exchanged = IDsOf(BelongingList::PAGE_ALL, true);
  EXPECT_EQ(std::ranges::count(exchanged, PLAN), 1);
  EXPECT_EQ(std::ranges::count(exchanged, HIGHER_BAR), 0);

  // What is chosen stays so on other pages.
  const auto plan = std::ranges::find(list.items(), PLAN, [](const auto& item) { return item->ID; });
  (*plan)->seleced = true;
  (*plan)->numRecycles = 3;
  // This page does not show the plan, yet its three pieces must still count towards the coins.
  IDsOf(BelongingList::PAGE_FILTER, true);
  EXPECT_EQ(list.CountCoins(BelongingList::COIN_ID), 3 * Data::GetItemInfo(PLAN)->recycleItemNum);
  // Five less four leaves one, so the three chosen before must shrink to one at the next update.
  Reward::Consume(RewardRoute::Shop, PLAN, 4);
  IDsOf(BelongingList::PAGE_ALL, true);
  EXPECT_EQ(list.GetSelected().front()->numRecycles, 1) << "no more than there is";
}

TEST_F(BelongingsTest, AnExchangeGivesCoinsForEverythingOrNothing) {
  const int32_t coins = Count(BelongingList::COIN_ID), worth = Data::GetItemInfo(PLAN)->recycleItemNum;
  EXPECT_EQ(Refusal({{PLAN, 1}, {HIGHER_BAR, 1}}), ItemRecycle::CUSTOM_ERROR_ID_CAN_NOT_EXCHANGE_ITEM);
  // Each entry alone is within the stock of five, but together they ask for six. The request has
  // to add up entries of the same item.
  EXPECT_EQ(Refusal({{PLAN, 3}, {PLAN, 3}}), ItemRecycle::CUSTOM_ERROR_ID_RECYCLE_ITEM_SHORTAGE);
  const auto piece = session.player.equipmentList.front();
  // Two pairs are owned, so the number would do. It is refused because both entries name the same
  // piece.
  EXPECT_EQ(Refusal({{SHOES, 1, piece}, {SHOES, 1, piece}}), ItemRecycle::CUSTOM_ERROR_ID_RECYCLE_ITEM_SHORTAGE);
  EXPECT_EQ(Count(PLAN), 5);
  EXPECT_EQ(Count(SHOES), 2);
  EXPECT_EQ(Count(BelongingList::COIN_ID), coins);

  // A piece that somebody wears is taken off.
  ASSERT_NE(piece->uniqueID, -1);
  TeamEntity& team = *(*session.player.teamDictionary.begin()).second;
  team.SetEquipmentUniqueID(piece->uniqueID, 0, 0);
  EXPECT_TRUE(BelongingList::IsEquipped(*piece));
  const auto request = session.Send<ItemRecycle>(std::vector<ItemRecycle::Item>{{PLAN, 4}, {SHOES, 1, piece}});
  ASSERT_TRUE(request->IsSuccess());
  const int32_t gain = 4 * worth + Data::GetItemInfo(SHOES)->recycleItemNum;
  ASSERT_EQ(request->exchangedItemList.size(), 1u);
  // The coins for the four plans and for the shoes come as one sum in a single entry.
  EXPECT_EQ(request->exchangedItemList.front().itemNum, gain);
  // An empty slot holds -1, which is why the piece was checked above to have another ID.
  EXPECT_EQ(team.GetEquipmentUniqueID(0, 0), -1);
  session.Load();
  EXPECT_EQ(Count(BelongingList::COIN_ID), coins + gain);
  EXPECT_EQ(Count(PLAN), 1);
  EXPECT_EQ(Count(SHOES), 1);
}

}  // namespace Orvane
