/*
 * Declares the passive skills of characters, the special skills built on them, and the status
 * conditions. Both kinds of skill share one set of fields, and a mask given to the read decides
 * which columns are taken. Usual skills read nearly all of it by declaration, while special skills
 * fill the effects in their own SetData.
 */
#pragma once

#include "masterdata/Record.h"

namespace Orvane {

/// A passive ability of a character.
struct SkillInfo : Table<SkillInfo> {
  TABLE(45, SkillInfo, Common2, "skill_info", GetSkillInfo(ID), GetSkillInfoList)
  static constexpr int EFFECT_NUM = 2;
  static constexpr int STRENGTHENING_MATERIAL_NUM = 4;
  // No column carries SPECIAL in its mask. A read with it therefore takes just the plain columns
  // ID, SORT, NAME and DETAIL.
  static constexpr uint32_t USUAL = 1;
  static constexpr uint32_t SPECIAL = 2;

  struct Effect {
    Define::SkillEffectType type = Define::SkillEffectType::None;
    Define::SkillActivateCondition activateCondition = Define::SkillActivateCondition::None;
    int32_t activateConditionValue = 0;
    int32_t targetRange = 0;
    int32_t value = 0;
  };
  struct RequiredMaterial {
    int32_t ID = 0;
    int32_t num = 0;
  };

  void SetData(Rows& row);
  /// Whether sort dialogs offer it yet.
  bool CanUse(int64_t unixTime) const;
  int64_t filterOnUnixTime() const { return filterOnStartDate.unixTime(); }

  COLUMN(ID) int32_t ID = 0;
  COLUMN(SORT) int32_t sort = 0;
  COLUMN(NAME) std::string name;
  COLUMN(DETAIL) std::string detail;
  COLUMN_FOR(USUAL, TARGET) Define::SkillTarget target{};
  COLUMN_FOR(USUAL, CANCEL_SKILL_ID) int32_t cancelSkillID = 0;  // has no effect against an opponent who has this skill
  // A vector and not an array, because the length depends on the kind of skill: 2 entries for a
  // usual one, 12 for a special one.
  COLUMN_FOR(USUAL, EFFECT_TYPE, type) COLUMN_FOR(USUAL, ACTIVATE_CONDITION, activateCondition)
  COLUMN_FOR(USUAL, ACTIVATE_CONDITION_VALUE, activateConditionValue) COLUMN_FOR(USUAL, TARGET_RANGE, targetRange)
  COLUMN_FOR(USUAL, EFFECT_VALUE, value) std::vector<Effect> effects;
  COLUMN_FOR(USUAL, BEFORE_SKILL_ID) int32_t beforeSkillID = 0;
  COLUMN_FOR(USUAL, REQUIRED_MATERIAL_ID, ID) COLUMN_FOR(USUAL, REQUIRED_MATERIAL_NUM, num)
  std::array<RequiredMaterial, STRENGTHENING_MATERIAL_NUM> requiredMaterials;
  COLUMN_FOR(USUAL, SPECIAL_MOVE_COUNT) int32_t fixedSpecialMoveCount = 0;
  COLUMN_FOR(USUAL, NO_OVERLAP) bool noOverlap = false;  // several members who have it count once
  COLUMN_FOR(USUAL, FILTER_ON_START_DATE) TimeText filterOnStartDate;
};

/// A skill that acts in one kind of game only: three kinds of effect with four values each.
struct SpecialSkillInfo : SkillInfo {
  TABLE(46, SpecialSkillInfo, Common2, "special_skill_info", GetSpecialSkillInfo(ID))
  static constexpr int EFFECT_NUM = 3;
  // Each of the three effect types is repeated for its four values, so entries 0 to 3 of effects
  // share the first type and 4 to 7 the second.
  static constexpr int EFFECT_VALUE_NUM = 4;

  static void Create(RecordList<SpecialSkillInfo>& list);
  // Hides the base version without overriding it. A call through a SkillInfo pointer would run the
  // usual read instead.
  void SetData(Rows& row);

  // Holds for the whole skill. The conditions inside the single effects stay at None for special
  // skills.
  Define::SpecialSkillActivateCondition activateCondition = Define::SpecialSkillActivateCondition::None;
};

struct StatusConditionInfo : Table<StatusConditionInfo> {
  TABLE(146, StatusCondition, Common, "status_condition_info", GetStatusConditionInfo[ID])
  static constexpr int PARAM_NUM = 4;

  static int32_t GetStatusConditionImageID(Define::StatusCondition condition);

  COLUMN(ID) int32_t ID = 0;
  COLUMN(NAME) std::string name;
  COLUMN(TURN_COUNT) int32_t turnCount = 0;
  // The value GetStatusConditionImageID expects; the ID of the record is a different number.
  COLUMN(EFFECT_TYPE) Define::StatusCondition effectType{};
  COLUMN(PARAM) std::array<int32_t, PARAM_NUM> typeParams{};
};

}  // namespace Orvane
