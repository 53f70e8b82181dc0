/*
 * Describes the records for coaches, managers, managers' additional effects and the two experience
 * tables, with the sheet columns that fill them. Coaches and managers use one type for two sheets,
 * and the masks BASE and FIXED choose which columns a read takes. The fixed records name a base by
 * baseID and receive its data in SetReference. Arrays over limit breaks have ten entries, for
 * counts 0 to 9. Fields without a column are worked out after or beside the plain read.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

/// Strengthens a team for the whole match.
struct CoachInfo {
  SHEET(217, CoachInfo, Common, "coach_info")
  SHEET(226, EnemyCoachInfo, Common, "fixed_coach_info")
  using Type = CoachInfoType;
  static constexpr int EFFECT_NUM = 2;
  // Placeholders in the text are numbered by this as well, so changing it moves them.
  static constexpr int EFFECT_VALUE_NUM = 4;
  // One condition name plus the four values, the distance between the placeholders of two effects.
  static constexpr int EFFECT_COLUMN_NUM = 5;
  static constexpr int LIMIT_BREAK_NUM = 10;
  // Masks for row.Read, each a bit of its own so that a column can be told to belong to one sheet
  // or the other.
  static constexpr uint32_t BASE = 1;
  static constexpr uint32_t FIXED = 2;  // coaches of the computer's teams: all else comes from the base coach

  // What conditionValue means depends on condition: a formation, a field position, a sex, an
  // attribute or the ID of an affiliation.
  struct Effect {
    Define::CoachEffectType type = Define::CoachEffectType::None;
    Define::CoachEffectCondition condition = Define::CoachEffectCondition::None;
    int32_t conditionValue = 0;
    std::array<Define::CharacterParameterType, EFFECT_VALUE_NUM> targetRanges{};
    // The outer index is the value, the inner one the limit-break count.
    std::array<std::array<int32_t, LIMIT_BREAK_NUM>, EFFECT_VALUE_NUM> values{};
    // One limit for each value, whatever the limit-break count.
    std::array<int32_t, EFFECT_VALUE_NUM> valueLimits{};

    int32_t GetValue(int32_t index, int32_t limitBreakCount) const;
  };

  static std::span<const Column> Columns();
  static void CreateBase(RecordList<CoachInfo>& baseCoachInfoList, RecordList<CoachInfo>& coachInfoList);
  static void CreateFixed(RecordList<CoachInfo>& fixedCoachInfoList, RecordList<CoachInfo>& coachInfoList);
  // Needs the base coaches to be available through Data, and changes the records of the list in
  // place.
  static void SetReference(const RecordList<CoachInfo>& list);
  void SetData(Rows& row);
  // Leaves name, detail and effects at their defaults until SetReference has copied them from the
  // base.
  void SetDataOfEnemy(Rows& row) { row.Read(this, FIXED); }
  std::string GetReplacedDetail(int32_t limitBreakCount) const { return ReplaceTextByEffect(detail, limitBreakCount); }
  std::string ReplaceTextByEffect(std::string text, int32_t limitBreakCount) const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN_FOR(BASE, SORT) int32_t sort = 0;
  COLUMN_FOR(BASE, NAME) std::string name;
  COLUMN_FOR(BASE, RUBY_NAME) std::string rubyName;
  COLUMN_FOR(BASE, PHONETIC) std::string phonetic;
  COLUMN_FOR(BASE, DETAIL) std::string detail;
  COLUMN_FOR(BASE, DESCRIPTION) std::string description;
  COLUMN_FOR(BASE, TEXTURE_NAME) std::string textureName;
  COLUMN_FOR(BASE, AQUIRE) bool aquire = false;
  COLUMN_FOR(BASE, EFFECT_TYPE, type) COLUMN_FOR(BASE, CONDITION, condition)
  COLUMN_FOR(BASE, CONDITION_VALUE, conditionValue) COLUMN_FOR(BASE, TARGET_RANGE, targetRanges)
  COLUMN_FOR(BASE, EFFECT_VALUE, values) COLUMN_FOR(BASE, EFFECT_VALUE_LIMIT, valueLimits)
  std::array<Effect, EFFECT_NUM> effects;
  // Kept by the fixed record when the base is copied over it, as are ID and limitBreakCount.
  COLUMN_FOR(FIXED, BASE_ID) int32_t baseID = 0;
  COLUMN_FOR(FIXED, LIMIT_BREAK_COUNT) std::array<int32_t, 3> limitBreakCount{};  // by difficulty level
};

/// Experience from one limit break to the next.
struct CoachExpTableInfo {
  TABLE(218, CoachExpTableInfo, Common2, "coach_exp_table_info", GetCoachExpTableInfo[count])
  static void Create(RecordMap<CoachExpTableInfo>& dictionary);
  // The table is looked up by count, so two rows must not have the same one.
  int32_t Key() const { return count; }

  COLUMN(COUNT) int32_t count = 0;
  // What it takes to get from this count to the next; the total of the next row is this one's
  // total plus this.
  COLUMN(EXP) int32_t requiredExp = 0;
  // Has no column. CreateExpTable sets it from the row before, and the first row keeps 0.
  int32_t totaldExp = 0;  // up to this count
};

/// Brings the characters round at half-time.
struct ManagerInfo {
  SHEET(221, ManagerInfo, Common, "manager_info")
  SHEET(227, EnemyManagerInfo, Common, "fixed_manager_info")
  using Type = ManagerInfoType;
  static constexpr int EFFECT_TYPE_NUM = 3;
  static constexpr int AFFILIATION_MATCH_NUM = 2;
  static constexpr int LIMIT_BREAK_NUM = 10;
  static constexpr uint32_t BASE = 1;
  static constexpr uint32_t FIXED = 2;

  /// GP, TP, KP, SP, TTP and OKP.
  struct Effect {
    // The order is set by the column lists in ManagerInfo::SetData, and the placeholders of the
    // text follow it.
    std::array<int32_t, 6> recoveryRates{};
  };

  static std::span<const Column> Columns();
  // These columns have no field bound to them; SetData asks for them by name.
  RULE_COLUMNS(RECOVERY_GP, RECOVERY_TP, RECOVERY_KP, RECOVERY_SP, RECOVERY_TTP, RECOVERY_OKP, RECOVERY_MAX_GP)
  RULE_COLUMNS(RECOVERY_MAX_TP, RECOVERY_MAX_KP, RECOVERY_MAX_SP, RECOVERY_MAX_TTP, RECOVERY_MAX_OKP)
  RULE_COLUMNS(AFFILIATION_GP, AFFILIATION_TP)
  static void CreateBase(RecordList<ManagerInfo>& baseManagerInfoList, RecordList<ManagerInfo>& managerInfoList);
  static void CreateFixed(RecordList<ManagerInfo>& fixedManagerInfoList, RecordList<ManagerInfo>& managerInfoList);
  static void SetReference(const RecordList<ManagerInfo>& list);
  void SetData(Rows& row);
  void SetDataOfEnemy(Rows& row) { row.Read(this, FIXED); }
  // Counts the slots, filled or not, so GetAdditionalEffects may return null for an index below
  // it.
  int32_t GetAdditionalEffectCount() const { return EFFECT_TYPE_NUM; }
  const struct ManagerEffectInfo* GetAdditionalEffects(int32_t index) const;
  std::string GetReplacedDetail(int32_t limitBreakCount) const { return ReplaceTextByEffect(detail, limitBreakCount); }
  std::string ReplaceTextByEffect(std::string text, int32_t limitBreakCount) const;

  COLUMN(ID) int32_t ID = 0;
  COLUMN_FOR(BASE, SORT) int32_t sort = 0;
  COLUMN_FOR(BASE, NAME) std::string name;
  COLUMN_FOR(BASE, RUBY_NAME) std::string rubyName;
  COLUMN_FOR(BASE, PHONETIC) std::string phonetic;
  COLUMN_FOR(BASE, DETAIL) std::string detail;
  COLUMN_FOR(BASE, YELL) std::string yell;
  COLUMN_FOR(BASE, TEXTURE_NAME) std::string textureName;
  COLUMN_FOR(BASE, DESCRIPTION) std::string description;
  COLUMN_FOR(BASE, AQUIRE) bool aquire = false;
  // From the least to the most that is restored, by limit-break count.
  std::array<Effect, LIMIT_BREAK_NUM> effects;
  // Runs parallel to effects: the same limit-break count and kind give the upper end of the range.
  std::array<Effect, LIMIT_BREAK_NUM> effectsMax;
  // -1 stands for an empty slot.
  COLUMN_FOR(BASE, ADDITIONAL_EFFECT_TYPE) std::array<int32_t, EFFECT_TYPE_NUM> additionalEffectIDs{};
  COLUMN_FOR(BASE, AFFILIATION_MATCH) std::array<int32_t, AFFILIATION_MATCH_NUM> affiliationMatchIDs{};
  // What characters of these affiliations get on top, flat and in percent.
  int32_t affiliationMatchGP = 0;
  int32_t affiliationMatchTP = 0;
  // The sheet has one cell for GP and one for TP, and a percent sign decides between flat and
  // rate. After SetData at most one of the two differs from 0 for either kind.
  int32_t affiliationMatchRateGP = 0;
  int32_t affiliationMatchRateTP = 0;
  // Names the base manager whose data SetReference copies into this record.
  COLUMN_FOR(FIXED, BASE_ID) int32_t baseID = 0;
  COLUMN_FOR(FIXED, LIMIT_BREAK_COUNT) std::array<int32_t, 3> limitBreakCount{};  // by difficulty level
};

struct ManagerEffectInfo : Table<ManagerEffectInfo> {
  TABLE(223, ManagerEffectInfo, Common2, "manager_effect_info", GetManagerEffectInfo(ID))
  static constexpr int PARAM_NUM = 4;

  // The four parameters at one limit-break count.
  struct Effect {
    std::array<int32_t, PARAM_NUM> effectParams{};
  };

  RULE_COLUMNS(PARAM_1, PARAM_2, PARAM_3, PARAM_4)
  void SetData(Rows& row);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(EFFECT_TYPE) Define::ManagerAdditionalEffect effectType{};
  COLUMN(TIMING) Define::ManagerEffectTiming timing{};
  // Sized by the manager's limit breaks, so the count of a manager serves directly as the index.
  std::array<Effect, ManagerInfo::LIMIT_BREAK_NUM> effects;
  COLUMN(EFFECT_TYPE_PARAM) int32_t effectTypeParam = 0;
};

// Built like the coach table, with the total carried from row to row.
struct ManagerExpTableInfo {
  TABLE(222, ManagerExpTableInfo, Common2, "manager_exp_table_info", GetManagerExpTableInfo[count])
  static void Create(RecordMap<ManagerExpTableInfo>& dictionary);
  int32_t Key() const { return count; }

  COLUMN(COUNT) int32_t count = 0;
  COLUMN(EXP) int32_t requiredExp = 0;
  int32_t totaldExp = 0;  // up to this count
};

}  // namespace Orvane
