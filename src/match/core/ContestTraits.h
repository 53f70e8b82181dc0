#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"

#include <array>
#include <cstdint>

namespace Orvane {

struct SkillInfo;
struct SpecialMoveSuccessProbabilityInfo;

/// Something that worn equipment does: what the argument names depends on the type.
struct EquipmentEffect {
  Define::EquipmentEffectType type = Define::EquipmentEffectType::None;
  int32_t argument = -1, value = 0;
};
/// Two pieces, with three effects each.
using EquipmentEffects = std::array<EquipmentEffect, 6>;

/// What contests of special moves ask of a character beyond its pools and moves: as its growth, team and equipment make it.
struct ContestTraits {
  static constexpr size_t SKILL_MAX = 70;
  enum class BondBonus : int32_t { Attribute, SpecialMoveAttribute, Disadvantage, Num };

  Define::Sex sex{};
  Define::BodyShape bodyShape{};
  int32_t affiliationNo = 0;
  /// All members of the team share it.
  bool affiliationMatchesTeam = false;
  /// All that are released, by slot.
  std::array<const SkillInfo*, SKILL_MAX> skills{};
  int32_t skillNum = 0;
  EquipmentEffects equipmentEffects;
  /// What step points make of an action without a special move.
  engine::EnumArray<Define::SpecialMoveType, float> stepPowers;
  /// Percent, by the attribute that a bond strengthens.
  engine::EnumArray<BondBonus, engine::EnumArray<Define::Attribute, int32_t>> bondBonuses;
  int32_t boardAttributeBonus = 0;
  /// Null without a row: moves succeed then.
  const SpecialMoveSuccessProbabilityInfo* successProbabilityInfo = nullptr;
  /// What the state `Kavir` would add to its power.
  int32_t kavirTotalPowerRate = 0;
};

}  // namespace Orvane
