/*
 * Fills coach and manager records from their sheets and puts their numbers into the texts that
 * describe them. Base staff and the staff of the computer's teams come from separate sheets but
 * also share a common list. A fixed record starts out with little more than a baseID and gets the
 * rest in SetReference, so both sheets must be read before that. The text functions work from the
 * arrays filled here, indexed by limit-break count.
 */
#include "masterdata/Staff.h"

#include "engine/Numbers.h"
#include "engine/Wrap.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"

using engine::ToText;

namespace Orvane {

namespace {
// Clears only the list of this sheet. The shared list is left alone because the base and the fixed
// sheet both add to it, and clearing it here would drop the records of whichever was read first.
template <class T>
void CreateStaff(DataType dataType, void (T::*read)(Rows&), RecordList<T>& own, RecordList<T>& all) {
  own.clear();
  ReadTable(GetSheetName(dataType), T::Columns(), [&](Rows& row) {
    auto* record = MakeRecord<T>();
    (record->*read)(row);
    Enter(row, record, own, all);
  });
}

/// Gives the same person to a team of the computer, with limit breaks of its own.
template <class T>
void TakeOver(T& record, const T& base) {
  // Works on a copy of the base, so that the three fields belonging to the fixed record can still
  // be read before it is overwritten. A new field that only the fixed sheet fills must be restored
  // here too, or the base value replaces it.
  T own = base;
  own.ID = record.ID;
  own.baseID = record.baseID;
  own.limitBreakCount = record.limitBreakCount;
  record = std::move(own);
}

// Adds up a running total over the rows, so the sheet has to list them in ascending order. With
// 100, 150 and 200 required, the totals become 0, 100 and 250.
template <class T>
void CreateExpTable(DataType dataType, RecordMap<T>& dictionary) {
  dictionary.clear();
  const T* before = nullptr;
  ReadTable(GetSheetName(dataType), T::Columns(), [&](Rows& row) {
    auto* record = MakeRecord<T>();
    row.Read(record);
    if (before != nullptr) record->totaldExp = engine::Wrap::Add(before->totaldExp, before->requiredExp);
    Enter(row, record, dictionary);
    before = record;
  });
}
}  // namespace

// Coaches

void CoachInfo::CreateBase(RecordList<CoachInfo>& baseCoachInfoList, RecordList<CoachInfo>& coachInfoList) {
  CreateStaff(DataType::CoachInfo, &CoachInfo::SetData, baseCoachInfoList, coachInfoList);
}
void CoachInfo::CreateFixed(RecordList<CoachInfo>& fixedCoachInfoList, RecordList<CoachInfo>& coachInfoList) {
  CreateStaff(DataType::EnemyCoachInfo, &CoachInfo::SetDataOfEnemy, fixedCoachInfoList, coachInfoList);
}

// A -1 in the values is turned into 0, so texts show 0 for it. The limits in valueLimits are not
// changed.
void CoachInfo::SetData(Rows& row) {
  row.Read(this, BASE);
  for (Effect& effect : effects)
    for (auto& values : effect.values) std::ranges::replace(values, -1, 0);
}

// A record whose baseID finds no coach stays as it was read.
void CoachInfo::SetReference(const RecordList<CoachInfo>& list) {
  for (CoachInfo* record : list)
    if (const CoachInfo* base = Data::GetCoachInfo(record->baseID)) TakeOver(*record, *base);
}

// Throws std::out_of_range for an index beyond 3 or a limit-break count beyond 9.
int32_t CoachInfo::Effect::GetValue(int32_t index, int32_t limitBreakCount) const {
  return values.at(index).at(limitBreakCount);
}

// Effect e owns five placeholders from 5 * e: first the name of its condition, then its four
// values. The limits use the same numbers plus 10. For the second effect, value 2 goes to
// placeholder 8 and its limit to 18.
std::string CoachInfo::ReplaceTextByEffect(std::string text, int32_t limitBreakCount) const {
  constexpr int32_t LIMITS = 10;  // further on stand the limits of the same values
  for (int32_t e = 0; e < EFFECT_NUM; ++e) {
    const Effect& effect = effects[e];
    const int32_t first = e * EFFECT_COLUMN_NUM;
    switch (effect.condition) {
      using enum Define::CoachEffectCondition;
      case ProperFormation: text = Data::ReplaceText(text, first, "FORMATION_NAME", effect.conditionValue); break;
      case FieldPosition:
        text = Data::ReplaceText(text, first, DataListType::FieldPosition, effect.conditionValue);
        break;
      case Sex: text = Data::ReplaceText(text, first, DataListType::Sex, effect.conditionValue); break;
      case Attribute: text = Data::ReplaceText(text, first, DataListType::Attribute, effect.conditionValue); break;
      case Affiliation:
        // An unknown affiliation leaves its placeholder in the text.
        if (const AffiliationInfo* affiliation = Data::GetAffiliationInfo(effect.conditionValue))
          text = Data::ReplaceText(text, first, affiliation->name);
        break;
      default: break;
    }
    for (int32_t n = 0; n < EFFECT_VALUE_NUM; ++n) {
      text = Data::ReplaceText(text, first + n + 1, ToText(effect.GetValue(n, limitBreakCount)));
      text = Data::ReplaceText(text, first + n + 1 + LIMITS, ToText(effect.valueLimits[n]));
    }
  }
  return text;
}

void CoachExpTableInfo::Create(RecordMap<CoachExpTableInfo>& dictionary) {
  CreateExpTable(DataType::CoachExpTableInfo, dictionary);
}

// Managers

void ManagerInfo::CreateBase(RecordList<ManagerInfo>& baseManagerInfoList, RecordList<ManagerInfo>& managerInfoList) {
  CreateStaff(DataType::ManagerInfo, &ManagerInfo::SetData, baseManagerInfoList, managerInfoList);
}
void ManagerInfo::CreateFixed(RecordList<ManagerInfo>& fixedManagerInfoList, RecordList<ManagerInfo>& managerInfoList) {
  CreateStaff(DataType::EnemyManagerInfo, &ManagerInfo::SetDataOfEnemy, fixedManagerInfoList, managerInfoList);
}

namespace {
/// "15" is a flat bonus, "15 %" one by what the character has. Anything else is none.
void ReadBonus(const Rows& row, SheetEx::ColumnInfo column, int32_t& flat, int32_t& rate) {
  // Blanks go first, so "15 %" and "15%" are read alike.
  const std::string text = engine::Replace(row.Text(column), " ", "");
  // Only the chosen field is written; the other keeps its value.
  int32_t& bonus = text.find('%') == text.npos ? flat : rate;
  bonus = engine::ParseNumber<int32_t>(engine::Replace(text, "%", "")).value_or(0);
}
}  // namespace

// The recovery columns are read by hand because the arrays are nested by limit break first and
// kind second: RECOVERY_TP number 3 ends up in effects[3].recoveryRates[1].
void ManagerInfo::SetData(Rows& row) {
  constexpr SheetEx::ColumnInfo LEAST[] = {"RECOVERY_GP", "RECOVERY_TP",  "RECOVERY_KP",
                                           "RECOVERY_SP", "RECOVERY_TTP", "RECOVERY_OKP"};
  constexpr SheetEx::ColumnInfo MOST[] = {"RECOVERY_MAX_GP", "RECOVERY_MAX_TP",  "RECOVERY_MAX_KP",
                                          "RECOVERY_MAX_SP", "RECOVERY_MAX_TTP", "RECOVERY_MAX_OKP"};
  row.Read(this, BASE);
  for (int32_t count = 0; count < LIMIT_BREAK_NUM; ++count) {
    for (size_t n = 0; n < std::size(LEAST); ++n) {
      effects[count].recoveryRates[n] = row.Integer(LEAST[n], count);
      effectsMax[count].recoveryRates[n] = row.Integer(MOST[n], count);
    }
  }
  ReadBonus(row, "AFFILIATION_GP", affiliationMatchGP, affiliationMatchRateGP);
  ReadBonus(row, "AFFILIATION_TP", affiliationMatchTP, affiliationMatchRateTP);
}

void ManagerInfo::SetReference(const RecordList<ManagerInfo>& list) {
  for (ManagerInfo* record : list)
    if (const ManagerInfo* base = Data::GetManagerInfo(record->baseID)) TakeOver(*record, *base);
}

// An effect ID of -1 marks an empty slot and gives null, so callers have to check the result.
const ManagerEffectInfo* ManagerInfo::GetAdditionalEffects(int32_t index) const {
  const int32_t effectID = additionalEffectIDs.at(index);
  return effectID == -1 ? nullptr : Data::GetManagerEffectInfo(effectID);
}

// Kind n fills placeholder 2n with the least and 2n + 1 with the most, so KP at index 2 uses 4 and
// 5.
std::string ManagerInfo::ReplaceTextByEffect(std::string text, int32_t limitBreakCount) const {
  const auto &least = effects.at(limitBreakCount).recoveryRates, &most = effectsMax.at(limitBreakCount).recoveryRates;
  for (int32_t n = 0; n < std::ssize(least); ++n) {
    text = Data::ReplaceText(text, 2 * n, ToText(least[n]));
    text = Data::ReplaceText(text, 2 * n + 1, ToText(most[n]));
  }
  return text;
}

// Number count of column PARAM_n belongs to one limit break: PARAM_2 number 3 goes to
// effects[3].effectParams[1].
void ManagerEffectInfo::SetData(Rows& row) {
  constexpr SheetEx::ColumnInfo COLUMNS[PARAM_NUM] = {"PARAM_1", "PARAM_2", "PARAM_3", "PARAM_4"};
  row.Read(this);
  for (int32_t count = 0; count < std::ssize(effects); ++count)
    for (int32_t n = 0; n < PARAM_NUM; ++n) effects[count].effectParams[n] = row.Integer(COLUMNS[n], count);
}

void ManagerExpTableInfo::Create(RecordMap<ManagerExpTableInfo>& dictionary) {
  CreateExpTable(DataType::ManagerExpTableInfo, dictionary);
}

}  // namespace Orvane
