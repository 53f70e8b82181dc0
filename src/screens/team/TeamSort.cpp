#include "screens/team/TeamSort.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "screens/team/CharacterList.h"

namespace Orvane {

namespace {
ListSort Read(const CharacterSort& sort) { return {sort.order, sort.sortType, sort.filter1}; }
}  // namespace

TeamSort::TeamSort() : SortDialog(Read(Work().localSaveData->sort), Mode::Sort) {}

void TeamSort::AddChoices() {
  std::vector<std::string> keys;
  for (int32_t key = 0; key < static_cast<int32_t>(CharacterSortType::Num); ++key) keys.push_back(GetSortButtonText(static_cast<CharacterSortType>(key)));
  AddKeys(keys);
  AddFilter({1, "FILTER_INDEX_POSITION", 4, DataListType::FieldPosition});
  AddFilter({2, "FILTER_INDEX_AFFILIATION", 4, DataListType::Attribute});
  AddFilter({3, "FILTER_INDEX_RARITY", 6, DataListType::Rarity});
  AddFilter({.word = 4, .heading = "FILTER_INDEX_STATUS", .texts = {"FILTER_CANEVOLUTION", "FILTER_CANOVERRIDE", "FILTER_EVENT", "FILTER_FAVORITE"}});
  AddFilter({.word = 6, .heading = "FILTER_INDEX_HIDE", .texts = {"FILTER_LV50", "FILTER_HIDE_SET"}});
}

void TeamSort::Reset() { f_sort = Read({}); }

void TeamSort::Save() {
  CharacterSort& sort = Work().localSaveData->sort;
  std::tie(sort.order, sort.sortType, sort.filter1) = std::tie(f_sort.order, f_sort.sortType, f_sort.filter1);
  Work().localSaveData->Save(true);
}

}  // namespace Orvane
