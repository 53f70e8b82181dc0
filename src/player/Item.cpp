/*
 * Starts boosts and tells which one is running. Item::Use picks the events of a boost and hands
 * each to UseIn, which rewrites an entry with the same effect type or adds one to
 * boostItemDictionary. The questions go through FindWorking, which looks only under the first
 * event of the item. Nothing is saved here.
 */
#include "player/Item.h"

#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr int32_t EVERYWHERE = -1;
constexpr int64_t EFFECT_TIME_MAX = 24 * 60 * 60;

// The parameter holds minutes: 30 gives 1800 seconds. Multiplied in 64 bits and clamped, so a
// negative value becomes 0 and a huge one INT32_MAX.
int32_t EffectTimeOf(const ItemInfo& boost) {
  return static_cast<int32_t>(
      std::clamp<int64_t>(int64_t{boost.itemEffectTypeParam[BoostItemEntity::INDEX_BOOST_TIME]} * 60, 0, INT32_MAX));
}

const ItemInfo* FindBoost(int32_t itemID) {
  const ItemInfo* info = Data::GetItemInfo(itemID);
  return info != nullptr && info->type == Define::ItemType::Boost ? info : nullptr;
}

/// What has the same effect there, over or not.
template <class Suits>
BoostItemEntity* FindUse(int32_t eventID, const ItemInfo& boost, Suits suits) {
  const auto* uses = Work().serverSaveData->boostItemDictionary.Find(eventID);
  if (uses == nullptr) return nullptr;
  const auto found = std::ranges::find_if(*uses, [&](const auto& use) {
    // A use whose item has no master data has no known effect type and is passed over.
    return use->itemInfo() != nullptr && use->itemInfo()->itemEffectType == boost.itemEffectType && suits(*use);
  });
  return found != uses->end() ? found->get() : nullptr;
}

void UseIn(int32_t eventID, const ItemInfo& boost, int64_t now) {
  const int32_t effectTime = EffectTimeOf(boost);
  // The condition accepts every use, so one that is over is filled again instead of a second being
  // added.
  BoostItemEntity* use = FindUse(eventID, boost, [](const auto&) { return true; });
  if (use == nullptr) {
    Work().serverSaveData->boostItemDictionary[eventID].push_back(
        std::make_shared<BoostItemEntity>(eventID, boost.ID, now, effectTime, -1));
    return;
  }
  // Must be read before the item and date are overwritten. With 600 seconds left, the same item
  // carries 600 over, another item 0.
  const int32_t left = use->itemID() == boost.ID ? use->GetRemainingEffectTime(now) : 0;
  use->SetItemID(boost.ID);
  use->effectTime = engine::Wrap::Saturated(left, effectTime);
  use->usedDate = now;
}

}  // namespace

const BoostItemEntity* Item::FindWorking(int32_t itemID, int64_t unixTime) {
  const ItemInfo* boost = FindBoost(itemID);
  if (boost == nullptr) return nullptr;
  return FindUse(boost->eventIDs[0], *boost, [unixTime](const BoostItemEntity& use) { return use.IsInEffect(unixTime); });
}

void Item::Use(int32_t itemID, int64_t unixTime) {
  const ItemInfo* boost = FindBoost(itemID);
  if (boost == nullptr) return;
  const int64_t now = unixTime != 0 ? unixTime : Work().GetUnixTime();
  // Only a list made up entirely of -1 means everywhere; in a mixed list the -1 entries are just
  // empty places.
  if (std::ranges::all_of(boost->eventIDs, [](int32_t eventID) { return eventID == -1; })) return UseIn(EVERYWHERE, *boost, now);
  for (const int32_t eventID : boost->eventIDs)
    if (eventID != -1) UseIn(eventID, *boost, now);
}

Item::BoostItemStatus Item::GetBoostItemStatus(int32_t itemID, int64_t unixTime) {
  const BoostItemEntity* use = FindWorking(itemID, unixTime);
  if (use == nullptr) return BoostItemStatus::None;
  return use->itemID() == itemID ? BoostItemStatus::UsingSame : BoostItemStatus::UsingDifferent;
}

bool Item::IsEffetTimeExcessOfBoostItem(int32_t itemID, int64_t unixTime) {
  if (GetBoostItemStatus(itemID) != BoostItemStatus::UsingSame) return false;
  const ItemInfo& boost = *Data::GetItemInfo(itemID);
  const BoostItemEntity* use = FindWorking(itemID, unixTime);
  // The limit itself is allowed: 79200 left and 7200 more make 86400, which is false; one second
  // more is true.
  return use != nullptr && int64_t{use->GetRemainingEffectTime(unixTime)} + EffectTimeOf(boost) > EFFECT_TIME_MAX;
}

}  // namespace Orvane
