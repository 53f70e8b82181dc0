/*
 * Lets the player choose how equipment is sorted, starting from the choice in the local save data
 * and writing it back there.
 */
#include "screens/equipment/EquipmentSortWindow.h"

#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/LocalSaveData.h"

namespace Orvane {

namespace {
ListSort Read(const EquipmentSort& sort) { return {.order = sort.order, .sortType = sort.sortType}; }
}  // namespace

EquipmentSortWindow::EquipmentSortWindow() : SortDialog(Read(Work().localSaveData->equipmentSort), Mode::Sort, 1) {}

void EquipmentSortWindow::AddChoices() {
  std::vector<std::string> keys;
  // The order has to match SortType, since the stored number is cast to it when the list is
  // sorted.
  for (const char* text : {"SORT_TYPE_RANK", "SORT_TYPE_LEVEL", "SORT_TYPE_GETDATE", "SORT_TYPE_NAME"})
    keys.push_back(Data::GetText(text, true));
  AddKeys(keys);
}

void EquipmentSortWindow::Reset() { f_sort = Read({}); }

void EquipmentSortWindow::Save() {
  Work().localSaveData->equipmentSort = {f_sort.order, f_sort.sortType};
  Work().localSaveData->Save(true);
}

void EquipmentSortWindow::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Saved before the base class handles the button.
  if (buttonName == "button_no") Save();
  SortDialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

}  // namespace Orvane
