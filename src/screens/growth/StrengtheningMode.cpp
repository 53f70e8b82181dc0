/*
 * Keeps the list of usable things and how many of each are chosen, for the modes built on
 * MaterialMode. ListMaterials fills f_items, the row buttons change numSelects there, and
 * UpdateSelection then lets the concrete mode show the result. GetSelection and GetSelectedExp
 * read the same counts, so no second tally has to be kept in step.
 */
#include "screens/growth/StrengtheningMode.h"

#include "assets/SoundPlayers.h"
#include "engine/Numbers.h"
#include "framework/Input.h"
#include "framework/TouchPanel.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/Reward.h"
#include "screens/growth/CharacterStrengthening.h"
#include "ui/CounterDialogs.h"

#include <algorithm>

namespace Orvane {

using engine::ToText;

CharacterEntity& StrengtheningMode::character() const { return f_screen.character(); }
bool StrengtheningMode::IsSkipped() const {
  return f_screen.input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::Began;
}

// Clearing the list drops whatever was chosen, since new entries start with numSelects 0, and
// leaves earlier pointers from FindItem dangling. UpdateSelection is not called here.
void MaterialMode::ListMaterials(const std::function<bool(const ItemInfo&)>& fits) {
  f_items.clear();
  for (const ItemInfo* item : *Data::GetStrengtheningMaterialInfoList()) {
    const int32_t num = Reward::GetNumPossessions(item->ID);
    if (num > 0 && item->CanUse(0) && fits(*item)) f_items.push_back({item, num});
  }
}

void MaterialMode::Reset() {
  for (ScrollItemInfo& item : f_items) item.numSelects = 0;
  UpdateSelection();
}

bool MaterialMode::IsChosen() const {
  return std::ranges::any_of(f_items, [](const ScrollItemInfo& item) { return item.numSelects > 0; });
}

StrengtheningMaterials MaterialMode::GetSelection() const {
  StrengtheningMaterials materials;
  for (const ScrollItemInfo& item : f_items)
    if (item.numSelects > 0) materials.push_back({item.itemInfo->ID, item.numSelects});
  return materials;
}

// Three of an item whose first effect parameter is 100 and two of one with 500 give 300 + 1000 =
// 1300.
int64_t MaterialMode::GetSelectedExp() const {
  int64_t exp = 0;
  for (const ScrollItemInfo& item : f_items) exp += item.numSelects * item.itemInfo->itemEffectTypeParam[0];
  return exp;
}

void MaterialMode::OnScrolling(MenuSprite& row, int32_t index) {
  const ScrollItemInfo* item = FindItem(index);
  if (item == nullptr) return;
  SetCounterSounds(row);
  f_screen.SetItemIcon(row, item->itemInfo->ID);
  row.SetText(item->itemInfo->name, "text_item_name");
  row.SetText(item->itemInfo->detail, "text_item_detail");
  row.SetText(ToText(item->numSelects), "text_value_numer");
  row.SetText("/" + ToText(item->num), "text_value_denom");
  row.InvalidateButton(item->numSelects == item->num || !HasRoom(*item), "button_plus");
  row.InvalidateButton(item->numSelects == 0, "button_minus");
}

void MaterialMode::OnRowButton(int32_t index, std::string_view buttonName) {
  const ScrollItemInfo* item = FindItem(index);
  if (item != nullptr && buttonName == "button_item") f_screen.ShowItem(item->itemInfo->ID);
}

void MaterialMode::OnRowButtonRepeat(int32_t index, std::string_view buttonName) {
  ScrollItemInfo* item = FindItem(index);
  const bool plus = buttonName == "button_plus";
  if (item == nullptr || (!plus && buttonName != "button_minus")) return;
  f_screen.LockScroll();
  // Room is tested before the stock, so OnFull also answers for a row of which all are chosen
  // already.
  if (plus && !HasRoom(*item)) return OnFull(*item);
  // Keeps numSelects from 0 to num: with 3 owned, a plus at 3 and a minus at 0 end here, without a
  // sound or an update.
  if (plus ? item->numSelects >= item->num : item->numSelects == 0) return;
  item->numSelects += plus ? 1 : -1;
  SOUND::SE().PLAY(Define::SE::Select);
  UpdateSelection();
}

void MaterialMode::OnFull(const ScrollItemInfo& item) { SOUND::SE().PLAY(Define::SE::Error); }

}  // namespace Orvane
