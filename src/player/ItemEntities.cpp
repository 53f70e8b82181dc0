/*
 * Fills and reads the records of items, boosts, free plays and transactions, taking limits and
 * effects from master data. A boost is over once its start plus its duration is reached.
 */
#include "player/ItemEntities.h"

#include "engine/Wrap.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "masterdata/Items.h"

namespace Orvane {

namespace {
int32_t MaxNumOf(int32_t itemID) {
  const ItemInfo* info = Data::GetItemInfo(itemID);
  // An ID without master data still gets the common limit.
  if (info == nullptr) return 999;
  switch (info->itemEffectType) {
    case Define::ItemEffectType::TrainingGroundCoin:
    case Define::ItemEffectType::StrongEnemyCoin: return 9999;
    case Define::ItemEffectType::RecycleCoin: return 99999999;
    default: return 999;
  }
}
}  // namespace

ItemEntity::ItemEntity(int32_t ID) : ID(this, {.start = ID}), num(this, {.min = 0, .max = MaxNumOf(ID)}) {}

BoostItemEntity::BoostItemEntity(int32_t eventID, int32_t itemID, int64_t usedDate, int32_t effectTime, int64_t uniqueID)
    : uniqueID(this, {.start = uniqueID}), eventID(this, {.start = eventID}), usedDate(this, {.start = usedDate}),
      effectTime(this, {.start = effectTime}) {
  SetItemID(itemID);
}

// Keeps the ID and the cached master data pointer in step, so change the item only through here.
void BoostItemEntity::SetItemID(int32_t itemID) {
  f_itemID = itemID;
  f_itemInfo = Data::GetItemInfo(itemID);
}

int64_t BoostItemEntity::TimeOrNow(int64_t unixTime) { return unixTime == 0 ? Work().GetUnixTime() : unixTime; }

int32_t BoostItemEntity::GetRemainingEffectTime(int64_t unixTime) const {
  // Used at 1000 for 600 seconds, it has 100 left at 1500 and 0 from 1600 on.
  const int64_t remaining = usedDate + effectTime - TimeOrNow(unixTime);
  return remaining > 0 ? static_cast<int32_t>(remaining) : 0;
}

bool ChanceGameEntity::CanFree() const {
  const ChanceGameInfo* info = Data::GetChanceGameInfo(ID);
  return info != nullptr && freePlayCount < info->freePlayCount;
}

void TransactionEntity::Reset() {
  processing = false;
  // Back to the start value; the ID stays.
  for (TrackedInt& value : intValues) value = -1;
  for (TrackedInt& word : flags) word = 0;
}

}  // namespace Orvane
