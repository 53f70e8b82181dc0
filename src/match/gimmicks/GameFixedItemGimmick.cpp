/*
 * Places the gifts of one fixed item list on the pitch. Initialize has to run first: it looks up
 * the list and makes one counter entry per usable ID; without a list AddItem does nothing. AddItem
 * then goes through the slots of the list and lets EntryItems place each kind within its limits.
 * Store and Restore carry the counters over an interruption, together with what lies on the pitch.
 */
#include "match/gimmicks/GameFixedItemGimmick.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Fields.h"
#include "masterdata/Items.h"
#include "match/gimmicks/Gimmick.h"
#include "match/play/Match.h"
#include "match/play/Playing.h"
#include "player/GameSaveData.h"

#include <algorithm>

namespace Orvane {

void GameFixedItemGimmick::Initialize(int32_t fixedItemListID) {
  f_list = Data::GetFixedItemListInfo(fixedItemListID);
  if (f_list == nullptr) return;
  for (const int32_t ID : f_list->gimmickIDs) {
    const GimmickInfo* info = Data::GetGimmickInfo(ID);
    // An ID listed twice gets one entry, so both of its slots count against the same limits.
    if (info == nullptr || info->type != Define::GimmickType::FixedItem ||
        std::ranges::count(f_items, ID, &ItemData::itemID) != 0)
      continue;
    f_items.push_back({ID});
    LoadItem(ID);
  }
}

void GameFixedItemGimmick::AddItem() {
  if (f_list == nullptr) return;
  for (size_t i = 0; i < f_list->gimmickIDs.size(); ++i) {
    if (f_list->gimmickIDs[i] == -1) continue;
    const int32_t min = f_list->popCountMin[i], max = f_list->popCountMax[i];
    // With equal bounds nothing is drawn, so the shared random sequence does not move on.
    const int32_t count = min == max ? min : Match().gimmickRandom.NextInt(max, min);
    const auto item = std::ranges::find(f_items, f_list->gimmickIDs[i], &ItemData::itemID);
    if (item != f_items.end()) EntryItems(*item, count);
  }
}

/// A try that finds no room counts as well.
void GameFixedItemGimmick::EntryItems(ItemData& item, int32_t entryCount) {
  const FixedItemListInfo::ItemData rule = f_list->GetItemData(item.itemID);
  auto onPitch = static_cast<int32_t>(std::ranges::count(Match().gimmicks, item.itemID, &GimmickState::ID));
  UpdateLottery();
  // Three bounds hold at once. With an entryCount of 3, a popCountLimit of 4 and 3 already on the
  // pitch, one is placed and the loop ends.
  for (int32_t i = 0; i < entryCount && onPitch < rule.popCountLimit && item.entryCount < rule.entryCountLimit; ++i) {
    if (Enter(item.itemID) == -1) continue;
    ++item.entryCount;
    ++onPitch;
  }
}

void GameFixedItemGimmick::AddGainCount(int32_t itemID) {
  const auto item = std::ranges::find(f_items, itemID, &ItemData::itemID);
  if (item != f_items.end()) ++item->gainCount;
}

void GameFixedItemGimmick::Store(GameSnapshot& snapshot) const {
  Playing().gimmick->Store(snapshot.pointItemInfos, {Define::GimmickType::Point, Define::GimmickType::FixedItem});
  for (size_t i = 0; i < f_items.size(); ++i) {
    snapshot.fixedItemEntryCounts[i] = f_items[i].entryCount;
    snapshot.fixedItemGainCounts[i] = f_items[i].gainCount;
  }
}

void GameFixedItemGimmick::Restore(const GameSnapshot& snapshot) {
  Playing().gimmick->Restore(snapshot.pointItemInfos);
  // Counters are matched by index alone, so Initialize must have built f_items from the same list
  // before.
  for (size_t i = 0; i < f_items.size(); ++i) {
    f_items[i].entryCount = snapshot.fixedItemEntryCounts[i];
    f_items[i].gainCount = snapshot.fixedItemGainCounts[i];
  }
}

}  // namespace Orvane
