/*
 * Trades a list of the player's items for the coins that the master data names for each. Check
 * goes through the whole list without changing anything, and OnStartConnect goes on to Exchange
 * only when it finds no error. The holdings are noted before the first exchange, so that the log
 * can tell before from after. Success is reported once the PlayerDataUpdate child has come back.
 */
#include "backend/requests/ItemRecycle.h"

#include "analytics/HadoopLog.h"
#include "backend/requests/ErrorTables.h"
#include "backend/requests/NetworkManager.h"
#include "backend/requests/PlayerDataRequests.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/RewardHoldings.h"
#include "player/ServerSaveData.h"
#include "player/TeamEntity.h"
#include "player/TeamPossessions.h"

#include <algorithm>
#include <map>
#include <set>

namespace Orvane::Network::Connector {

ErrorInfo::Table ItemRecycle::CustomErrorInfos() {
  static const std::vector<ErrorInfo> ROWS = [] {
    auto rows = RoadErrors({.apiType = ApiType::ItemRecycle, .internalRetry = true});
    const auto add = [&](CustomErrorId id, std::string_view text) {
      rows.push_back({.apiType = ApiType::ItemRecycle, .code = ErrorCode::Custom(id), .textID = text});
    };
    add(CUSTOM_ERROR_ID_EXCHANGE_ITEM_LIMIT_OVER, "NETWORK_ERROR_RECYCLE_EXCHANGE_ITEM_LIMIT_OVER");
    add(CUSTOM_ERROR_ID_CAN_NOT_EXCHANGE_ITEM, "NETWORK_ERROR_RECYCLE_CAN_NOT_EXCHANGE_ITEM");
    add(CUSTOM_ERROR_ID_RECYCLE_ITEM_SHORTAGE, "NETWORK_ERROR_RECYCLE_ITEM_SHORTAGE");
    return rows;
  }();
  return ROWS;
}

// The first loop makes sure that each item has master data with a recycleItemID, so what follows,
// here and in Exchange, uses GetItemInfo without a null check.
std::optional<ItemRecycle::CustomErrorId> ItemRecycle::Check() const {
  for (const Item& item : f_exchangeItemList) {
    const ItemInfo* info = Data::GetItemInfo(item.itemID);
    if (info == nullptr || info->recycleItemID < 1) return CUSTOM_ERROR_ID_CAN_NOT_EXCHANGE_ITEM;
  }
  // Counts are summed by itemID, since one item may stand in several entries: with 5 held, two
  // entries of 3 pass at 3 and fail at 6.
  std::map<int32_t, int64_t> taken;
  std::set<int64_t> pieces;
  for (const Item& item : f_exchangeItemList) {
    if (item.itemNum < 1 || (taken[item.itemID] += item.itemNum) > Reward::GetNumPossessions(item.itemID))
      return CUSTOM_ERROR_ID_RECYCLE_ITEM_SHORTAGE;
    // A piece of equipment can be given only once, so a uniqueID that comes up again is refused.
    if (item.equipmentEntity != nullptr && !pieces.insert(item.equipmentEntity->uniqueID).second)
      return CUSTOM_ERROR_ID_RECYCLE_ITEM_SHORTAGE;
  }
  RewardRoom room;
  for (const Item& item : f_exchangeItemList) {
    const ItemInfo& info = *Data::GetItemInfo(item.itemID);
    // Multiplied in 64 bits: 100,000 coins for each of 30,000 items make 3,000,000,000, more than
    // an int32_t holds.
    if (!room.Take(info.recycleItemID, int64_t{info.recycleItemNum} * item.itemNum))
      return CUSTOM_ERROR_ID_EXCHANGE_ITEM_LIMIT_OVER;
  }
  return std::nullopt;
}

void ItemRecycle::OnStartConnect() {
  exchangedItemList.clear();
  if (const auto error = Check()) return SetError(ErrorCode::Custom(*error));
  // For each item, what there is before, and is left.
  std::map<int32_t, int32_t> given, got;
  for (const Item& item : f_exchangeItemList) {
    given.try_emplace(item.itemID, Reward::GetNumPossessions(item.itemID));
    const int32_t coinID = Data::GetItemInfo(item.itemID)->recycleItemID;
    got.try_emplace(coinID, Reward::GetNumPossessions(coinID));
  }
  for (const Item& item : f_exchangeItemList) Exchange(item);
  std::vector<engine::Json> told;
  // Six objects are logged: before, after and difference for the items given, then the same for
  // the coins. With 10 held and 3 given, the first three say 10, 7 and 3.
  for (const auto* before : {&given, &got}) {
    engine::Json numsBefore = engine::Json::Object(), numsAfter = numsBefore, nums = numsBefore;
    for (const auto& [itemID, num] : *before) {
      const int32_t left = Reward::GetNumPossessions(itemID);
      numsBefore.Set(std::to_string(itemID), num);
      numsAfter.Set(std::to_string(itemID), left);
      nums.Set(std::to_string(itemID), std::abs(num - left));
    }
    for (engine::Json* each : {&numsBefore, &numsAfter, &nums}) told.push_back(std::move(*each));
  }
  HadoopLog::Add(HadoopLogType::ItemRecycle, std::move(told));
  StartChild<PlayerDataUpdate>([this](PlayerDataUpdate&) { SetSuccess(); });
}

void ItemRecycle::Exchange(const Item& item) {
  int64_t uniqueID = -1;
  if (item.equipmentEntity != nullptr) {
    uniqueID = item.equipmentEntity->uniqueID;
    // The piece leaves the teams before it is consumed, so that none of them keeps the ID of a
    // piece that is gone.
    for (const auto& [no, team] : Work().serverSaveData->teamDictionary) team->RemoveEquipment(uniqueID);
  }
  if (!Reward::Consume(RewardRoute::Recycle, item.itemID, item.itemNum, uniqueID)) return;
  const ItemInfo& info = *Data::GetItemInfo(item.itemID);
  const int32_t coins = info.recycleItemNum * item.itemNum;
  Reward::Add(RewardRoute::Recycle, info.recycleItemID, coins);
  // Coins of one kind share an entry: 150 and then 40 leave a single one with 190.
  const auto kind = std::ranges::find(exchangedItemList, info.recycleItemID, &Item::itemID);
  if (kind != exchangedItemList.end()) kind->itemNum += coins;
  else exchangedItemList.push_back({.itemID = info.recycleItemID, .itemNum = coins});
}

}  // namespace Orvane::Network::Connector
