/*
 * Lets the player choose the order and the filters of a list of special moves, and holds the
 * static tests that apply such a choice. Each Filter1Type is the index of one word in filter1, and
 * each choice is one bit of it, so the order in which AddChoices lists the choices has to match
 * the bits that ToggleFilter and CanFiltered work with. Changes are made in f_sort and reach the
 * owner's record only through Save.
 */
#include "screens/items/SpecialMoveSort.h"

#include "masterdata/Data.h"
#include "masterdata/SpecialMoves.h"
#include "screens/team/CharacterList.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

using Filter = SpecialMoveSortDialog::Filter1Type;

// Indexed by SortType, so both have to keep the same order.
constexpr const char* SORT_TEXTS[] = {"SORT_TYPE_NAME", "SORT_TYPE_SPEND_TP", "SORT_TYPE_SPECIALMOVE_POWER",
                                      "SORT_TYPE_ATTRIBUTE", "SORT_TYPE_SPECIALMOVE_TYPE"};
// Beside the four types of moves
constexpr int32_t SHOOT = 0, LONG_SHOOT = 4;
// Bit numbers in the order of the condition texts in AddChoices. Each opposite lies two further
// on, so XOR with NO_LEARN (2) turns 0 into 2 and 1 into 3, and back.
enum Condition : int32_t { LEARN, TRIGGER, NO_LEARN, NO_TRIGGER };

int32_t WordOf(const ListSort& sort, Filter type) { return sort.filter1[static_cast<size_t>(type)]; }
// The test for a negative bit comes first because shifting by a negative count is undefined.
bool HasBit(int32_t word, int32_t bit) { return bit >= 0 && (word >> bit & 1) != 0; }

}  // namespace

SpecialMoveSortDialog::SpecialMoveSortDialog(Sort& originalSort, DisplayMode displayMode)
    : SortDialog(originalSort, Mode::Filtering1), f_originalSort(originalSort), f_displayMode(displayMode) {}

SpecialMoveSortDialog::Sort SpecialMoveSortDialog::GetDefaultSort(DisplayMode displayMode) {
  Sort sort{.sortType = static_cast<int32_t>(displayMode == DisplayMode::Shop ? SortType::TP : SortType::SpecialMoveType)};
  // PRIORITY_GOT_MOVES is a mask, not a bit number: its value 1 sets bit 0, the first priority
  // choice.
  if (displayMode == DisplayMode::Strengthen) sort.filter1[static_cast<size_t>(Filter::Priority)] = PRIORITY_GOT_MOVES;
  return sort;
}

std::string SpecialMoveSortDialog::GetSortButtonText(SortType sortType) {
  return Data::GetText(SORT_TEXTS[static_cast<size_t>(sortType)], true);
}

void SpecialMoveSortDialog::AddChoices() {
  f_menuSprites[SPRITE_DIALOG]->SetText(Data::GetText("FILTER_TAB", true), {"text_label", "button_1_tab"});
  std::vector<std::string> keys;
  for (const char* text : SORT_TEXTS) keys.push_back(Data::GetText(text, true));
  AddKeys(keys);
  const auto add = [this](Filter type, FilterKind kind) { kind.word = static_cast<size_t>(type), AddFilter(kind); };
  if (f_displayMode == DisplayMode::Strengthen)
    add(Filter::Priority,
        {.heading = "FILTER_INDEX_PRIORITY", .texts = {"FILTER_PRIORITY_GOT_SPECIALMOVE", "FILTER_PRIORITY_ITEM"}});
  // The extra text follows the four listed types and so takes bit 4, LONG_SHOOT.
  if (f_displayMode != DisplayMode::Shop)
    add(Filter::SpecialMoveType, {.heading = "FILTER_INDEX_SPECIALMOVE_TYPE", .count = 4, .list = DataListType::SpecialMoveType, .texts = {"FILTER_LONGSHOOT"}});
  add(Filter::Attribute, {.heading = "FILTER_INDEX_AFFILIATION", .count = 5, .list = DataListType::Attribute});
  add(Filter::Condition, {.heading = "FILTER_INDEX_CONDITION",
                          .texts = {"FILTER_CONDITION_LEARN", "FILTER_CONDITION_TRIGGER", "FILTER_CONDITION_NO_LEARN",
                                    "FILTER_CONDITION_NO_TRIGGER"}});
}

/// Some values take the place of others.
void SpecialMoveSortDialog::ToggleFilter(size_t word, int32_t value) {
  // Called as the second step, after the toggle, replaces clears the other bit only if the value
  // has just been switched on; switching something off leaves the rest alone.
  int32_t& bits = f_sort.filter1[word];
  const auto replaces = [&](int32_t other) {
    if (HasBit(bits, value)) bits &= ~(1 << other);
  };
  // Clearing first makes the toggle below always set the bit, so exactly one priority stays chosen
  // even when the same one is pressed again.
  if (word == static_cast<size_t>(Filter::Priority)) bits = 0;
  bits ^= 1 << value;
  if (word == static_cast<size_t>(Filter::SpecialMoveType) && (value == SHOOT || value == LONG_SHOOT))
    replaces(SHOOT + LONG_SHOOT - value);
  // With LEARN on (binary 0001), pressing NO_LEARN gives 0101, and clearing bit 2 ^ 2 = 0 leaves
  // 0100.
  if (word == static_cast<size_t>(Filter::Condition)) replaces(value ^ NO_LEARN);
}

// True means hidden. A word of 0 sets no limit; within types or attributes one matching bit is
// enough, while each chosen condition has to hold.
bool SpecialMoveSortDialog::CanFiltered(const SpecialMoveInfo& specialMoveInfo, const Sort& sort) {
  const int32_t types = WordOf(sort, Filter::SpecialMoveType), attributes = WordOf(sort, Filter::Attribute),
                conditions = WordOf(sort, Filter::Condition);
  // With LONG_SHOOT chosen, a shoot passes only if it is a long one. Moves of other types are
  // still judged by their own bits.
  const bool onlyLong = HasBit(types, LONG_SHOOT) && specialMoveInfo.type == Define::SpecialMoveType::Shoot;
  if (types != 0 && !(onlyLong ? specialMoveInfo.longShoot : HasBit(types, +specialMoveInfo.type))) return true;
  if (attributes != 0 && !HasBit(attributes, +specialMoveInfo.attribute)) return true;
  const bool learn = specialMoveInfo.IsAcquisitionCondition(), trigger = specialMoveInfo.IsExistenceCondition();
  return (HasBit(conditions, LEARN) && !learn) || (HasBit(conditions, TRIGGER) && !trigger) ||
         (HasBit(conditions, NO_LEARN) && learn) || (HasBit(conditions, NO_TRIGGER) && trigger);
}

// Packs the criteria into one number, the most important in the highest digits: by TP, a cost of
// 30 with type 2 and attribute 3 gives 30203. Names have no number here and yield 0, so IsBefore
// compares them itself.
int64_t SpecialMoveSortDialog::GetSortKey(const SpecialMoveInfo& move, SortType sortType, bool descending) {
  const int64_t type = +move.type, attribute = +move.attribute;
  using enum SortType;
  switch (sortType) {
    case TP: return move.TPCost * int64_t{1000} + type * 100 + attribute;
    case Power: return move.power * int64_t{1000} + type * 100 + attribute;
    case Attribute: return attribute * 10000 + type * 100 + move.TPCost;
    case SpecialMoveType: {
      const int64_t kind = descending ? 0 : (move.longShoot ? 5000 : 0) + (+move.keeperEffect() == 0 ? 5000 : 0);
      return type * 10000 + kind + attribute * 100 + move.TPCost;
    }
    default: return 0;
  }
}

// Descending order swaps the two moves instead of negating the result, so equal moves are not
// before each other in either direction, as sorting requires.
bool SpecialMoveSortDialog::IsBefore(const SpecialMoveInfo& a, const SpecialMoveInfo& b, const Sort& sort) {
  const bool descending = sort.order == SortOrder::Descend;
  const SpecialMoveInfo &first = descending ? b : a, &second = descending ? a : b;
  const auto sortType = static_cast<SortType>(sort.sortType);
  if (sortType == SortType::Name) return FoldKana(first.phonetic) < FoldKana(second.phonetic);
  return GetSortKey(first, sortType, false) < GetSortKey(second, sortType, false);
}

bool SpecialMoveSortDialog::IsFilterActive(const Sort& sort) {
  return WordOf(sort, Filter::SpecialMoveType) != 0 || WordOf(sort, Filter::Attribute) != 0 ||
         WordOf(sort, Filter::Condition) != 0;
}

}  // namespace Orvane
