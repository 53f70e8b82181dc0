#pragma once

#include "match/core/Conditions.h"

namespace Orvane {

class Character;

/// What ails a character of the match, with all that shows of it. The list itself stands in the character's state.
class StatusCondition {
 public:
  explicit StatusCondition(Character& character) : f_character(character) {}

  /// A negative number of turns means the record's. An unknown record is passed over.
  void SetStatusCondition(int32_t ID, int32_t turnCount = -1);
  /// At the start of each turn.
  void AddTurn();
  void Reset();

  bool IsAppliedCondition(Define::StatusCondition type) const;
  int32_t GetAppliedConditionTurn(Define::StatusCondition type) const;
  int32_t GetAppliedConditionCount() const;
  bool IsArrowGuideHidden() const { return IsAppliedCondition(Define::StatusCondition::Darkness); }

  // As a snapshot keeps them: the oldest first, -1 for none.
  void Store(std::array<int32_t, 2>& IDs, std::array<uint8_t, 2>& turnCounts) const;
  void Restore(const std::array<int32_t, 2>& IDs, const std::array<uint8_t, 2>& turnCounts);

  /// Begins and ends the effects, and works out what depends on the conditions.
  void Show(const ConditionChanges& changes);

 private:
  void UpdateFooter() const;
  /// What depends on the condition beyond the match's rules.
  void UpdateStatus(Define::StatusCondition type);

  Character& f_character;
};

}  // namespace Orvane
