#pragma once

#include "screens/team/SortDialog.h"

namespace Orvane {

struct SpecialMoveInfo;

/// How the player wants to see a list of special moves, or of the books that teach them.
class SpecialMoveSortDialog final : public SortDialog {
 public:
  using Sort = ListSort;
  enum class SortType : int32_t { Name, TP, Power, Attribute, SpecialMoveType, Num };
  /// The words of `Sort::filter1`.
  enum class Filter1Type : int32_t { SpecialMoveType, Attribute, Priority, Condition, Num };
  enum class DisplayMode : int32_t { Shop, Belongings, Strengthen };
  // Bits of the word `Priority`: what growth shows first.
  static constexpr int32_t PRIORITY_GOT_MOVES = 1, PRIORITY_ITEMS = 2;

  /// The owner keeps its record until the dialog has ended.
  SpecialMoveSortDialog(Sort& originalSort, DisplayMode displayMode);

  static Sort GetDefaultSort(DisplayMode displayMode);
  /// The filters keep the move out of the list.
  static bool CanFiltered(const SpecialMoveInfo& specialMoveInfo, const Sort& sort);
  /// Some moves may be hidden. What comes first hides none.
  static bool IsFilterActive(const Sort& sort);
  /// Its place by the chosen key, without names.
  static int64_t GetSortKey(const SpecialMoveInfo& move, SortType sortType, bool descending);
  static bool IsBefore(const SpecialMoveInfo& a, const SpecialMoveInfo& b, const Sort& sort);
  static std::string GetSortButtonText(SortType sortType);

 private:
  void AddChoices() override;
  void ToggleFilter(size_t word, int32_t value) override;
  void Reset() override { f_sort = GetDefaultSort(f_displayMode); }
  void Save() override { f_originalSort = f_sort; }

  Sort& f_originalSort;
  const DisplayMode f_displayMode;
};

}  // namespace Orvane
