/*
 * Derives limit breaks from experience for coaches, managers and equipment, and works out when
 * club gifts arrive. Experience is what is tracked; the count is only a cached result that
 * SetLimitBreakExp brings up to date by walking the table of totals. Equipment totals depend on
 * type and rarity, so SetID has to come before SetLimitBreakExp, and a later SetID does not
 * recount by itself.
 */
#include "player/TeamPossessions.h"

#include "masterdata/Data.h"
#include "masterdata/Home.h"
#include "masterdata/Items.h"
#include "masterdata/Staff.h"

namespace Orvane {

namespace {

// Chosen at compile time. Whatever is not the coach table is looked up as a manager table.
template <class ExpTableInfo>
const ExpTableInfo* GetExpTable(int32_t limitBreakCount) {
  if constexpr (std::is_same_v<ExpTableInfo, CoachExpTableInfo>) return Data::GetCoachExpTableInfo(limitBreakCount);
  else return Data::GetManagerExpTableInfo(limitBreakCount);
}

/// The last count whose experience is reached; `totalOf` answers null past the end of the table.
template <class TotalOf>
int32_t CountLimitBreaks(int32_t limitBreakExp, int32_t max, TotalOf totalOf) {
  // Stops at the first total that is not reached, so totals must rise with the count. With totals
  // 0, 10 and 30, an experience of 29 gives 1 and 30 gives 2.
  int32_t reached = 0;
  for (int32_t count = 0; count <= max; ++count) {
    const int32_t* total = totalOf(count);
    if (total == nullptr || limitBreakExp < *total) break;
    reached = count;
  }
  return reached;
}

// The count starts at 0, so the highest one is one below the number of entries.
constexpr int32_t STAFF_LIMIT_BREAK_MAX = CoachInfo::LIMIT_BREAK_NUM - 1;
constexpr int32_t EQUIPMENT_LIMIT_BREAK_MAX = EquipmentInfo::LIMIT_BREAK_NUM - 1;

// Answers a pointer so that a missing entry differs from a total of 0.
const int32_t* EquipmentTotal(int32_t limitBreakCount, Define::EquipmentType equipmentType, Define::ItemRarity rarity) {
  const EquipmentExpTableInfo* row = Data::GetEquipmentExpTableInfo(limitBreakCount);
  const auto* column = row == nullptr ? nullptr : row->equipmentTypes.At(equipmentType);
  return column == nullptr ? nullptr : column->totaldExps.At(rarity);
}

}  // namespace

template <class Self, class ExpTableInfo>
StaffEntity<Self, ExpTableInfo>::StaffEntity(int32_t ID, int32_t limitBreakExp)
    : ID(this, {.start = ID}), f_limitBreakExp(this, {.min = 0}) {
  // The table may end before the highest count, so this steps back to the last row there is. With
  // rows for 0 to 3 the maximum is the total of 3; with no rows it is 0.
  int32_t last = STAFF_LIMIT_BREAK_MAX;
  while (last > 0 && GetExpTable<ExpTableInfo>(last) == nullptr) --last;
  // The maximum has to stand before the experience is assigned below.
  f_limitBreakExp.maxValue = CalcLimitBreakFromLimitBreakExp(last);
  SetLimitBreakExp(limitBreakExp);
}

template <class Self, class ExpTableInfo>
int32_t StaffEntity<Self, ExpTableInfo>::CalcLimitBreakFromLimitBreakExp(int32_t limitBreakCount) {
  const ExpTableInfo* row = GetExpTable<ExpTableInfo>(limitBreakCount);
  // A count without a row gives 0, so SetNumLimitBreaks with such a count sets the experience back
  // to 0.
  return row == nullptr ? 0 : row->totaldExp;
}

template <class Self, class ExpTableInfo>
void StaffEntity<Self, ExpTableInfo>::SetLimitBreakExp(int32_t limitBreakExp) {
  f_limitBreakExp = limitBreakExp;
  // Counts from the stored field, not from the argument, so that the count fits what was really
  // kept.
  f_limitBreakCount = CountLimitBreaks(f_limitBreakExp, STAFF_LIMIT_BREAK_MAX, [](int32_t count) {
    const ExpTableInfo* row = GetExpTable<ExpTableInfo>(count);
    return row == nullptr ? nullptr : &row->totaldExp;
  });
}

// The member templates are defined in this source file, so each pair in use must be instantiated
// here or it will not link.
template class StaffEntity<CoachEntity, CoachExpTableInfo>;
template class StaffEntity<ManagerEntity, ManagerExpTableInfo>;

EquipmentEntity::EquipmentEntity(int32_t ID, int32_t limitBreakExp, int64_t uniqueID) : uniqueID(this, {.start = uniqueID}) {
  SetID(ID);
  SetLimitBreakExp(limitBreakExp);
}

int32_t EquipmentEntity::CalcLimitBreakFromLimitBreakExp(int32_t limitBreakCount, Define::EquipmentType equipmentType,
                                                         Define::ItemRarity rarity) {
  const int32_t* total = EquipmentTotal(limitBreakCount, equipmentType, rarity);
  return total == nullptr ? 0 : *total;
}

void EquipmentEntity::SetID(int32_t ID) {
  f_ID = ID;
  f_info = Data::GetEquipmentInfo(ID);
  // For an unknown ID the earlier maximum and count stay.
  if (f_info == nullptr) return;
  if (const int32_t* total = EquipmentTotal(EQUIPMENT_LIMIT_BREAK_MAX, f_info->equipmentType, f_info->rarity))
    f_limitBreakExp.maxValue = *total;
}

void EquipmentEntity::SetLimitBreakExp(int32_t limitBreakExp) {
  f_limitBreakExp = limitBreakExp;
  // Type and rarity are unknown without the info, so the count is left as it was.
  if (f_info == nullptr) return;
  f_limitBreakCount = CountLimitBreaks(f_limitBreakExp, EQUIPMENT_LIMIT_BREAK_MAX, [this](int32_t count) {
    return EquipmentTotal(count, f_info->equipmentType, f_info->rarity);
  });
}

void EquipmentEntity::SetNumLimitBreaks(int32_t limitBreakCount) {
  SetLimitBreakExp(f_info == nullptr ? 0
                                     : CalcLimitBreakFromLimitBreakExp(limitBreakCount, f_info->equipmentType, f_info->rarity));
}

// The cached info must follow the ID, because the delivery time depends on it.
void ClubEntity::Gift::SetID(int32_t ID) {
  f_ID = ID;
  f_clubGiftInfo = Data::GetClubGiftInfo(ID);
}

// The comparison is strict: a gift due at 2800 has arrived from 2801 on, unless it was expressed.
bool ClubEntity::Gift::IsArrived(int64_t unixTime) const { return f_ID != -1 && (expressed || GetArrivalTime() < unixTime); }

int64_t ClubEntity::Gift::GetArrivalTime() const {
  const bool rare = f_clubGiftInfo != nullptr && f_clubGiftInfo->rareItem;
  // The parameter is in minutes and postDate in seconds: 30 minutes after 1000 is 2800. A gift
  // without info takes the normal time.
  const int64_t minutes =
      Data::GetDefineParam(rare ? Define::ParamType::DeliveryTimeOfRare : Define::ParamType::DeliveryTimeOfNormal);
  return postDate + minutes * 60;
}

}  // namespace Orvane
