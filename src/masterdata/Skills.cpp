/*
 * Fills skill records from their sheets and maps status conditions to image numbers. A usual skill
 * is read by its column declarations alone; a special one reuses that read for the shared columns
 * and picks its effects cell by cell.
 */
#include "masterdata/Skills.h"

namespace Orvane {

void SkillInfo::SetData(Rows& row) {
  // A vector starts empty, so its two entries must exist before the read fills them.
  effects.resize(EFFECT_NUM);
  row.Read(this, USUAL);
}

bool SkillInfo::CanUse(int64_t unixTime) const { return HasBegun(unixTime, filterOnUnixTime()); }

void SpecialSkillInfo::Create(RecordList<SpecialSkillInfo>& list) {
  list.clear();
  ReadTable(GetSheetName(DataType::SpecialSkillInfo), Columns(), [&](Rows& row) {
    auto* skill = MakeRecord<SpecialSkillInfo>();
    skill->SetData(row);
    list.push_back(skill);
  });
}

void SpecialSkillInfo::SetData(Rows& row) {
  // The SPECIAL mask shuts out the USUAL columns, so the effects stay empty for the loop below.
  row.Read(static_cast<SkillInfo*>(this), SPECIAL);
  activateCondition = static_cast<Define::SpecialSkillActivateCondition>(row.Integer("ACTIVATE_CONDITION"));
  target = Define::SkillTarget::Mine;
  // Makes 3 * 4 = 12 flat entries. Entry 5 takes effect type 5 / 4 = 1, but target range and value
  // number 5.
  for (int32_t n = 0; n < EFFECT_NUM * EFFECT_VALUE_NUM; ++n) {
    Effect& effect = effects.emplace_back();
    effect.type = static_cast<Define::SkillEffectType>(row.Integer("EFFECT_TYPE", n / EFFECT_VALUE_NUM));
    effect.targetRange = row.Integer("TARGET_RANGE", n);
    // A negative cell counts as 0.
    effect.value = std::max(row.Integer("EFFECT_VALUE", n), 0);
  }
}

int32_t StatusConditionInfo::GetStatusConditionImageID(Define::StatusCondition condition) {
  using enum Define::StatusCondition;
  switch (condition) {
    case Paralysis: return 2051000;
    case Burn: return 2061000;
    case Freeze: return 2071000;
    case Slow: return 2081000;
    case Fear: return 2091000;
    case Confusion: return 2101000;
    case Darkness: return 2111000;
    case Stun: return 2041000;
    case Kavir: return 2112000;
    // Conditions without an image give -1, which callers must check for.
    default: return -1;
  }
}

}  // namespace Orvane
