#include "screens/equipment/EquipmentSortWindow.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_team_filter_ver2";
constexpr std::array<std::string_view, 2> BUTTONS{"button_1", "button_2"};
constexpr std::array buttonTexts{"SORT_TYPE_RANK", "SORT_TYPE_LEVEL", "SORT_TYPE_GETDATE", "SORT_TYPE_NAME"};
/// To the middle, where there is no other tab.
constexpr float TAB_OFFSET = 134;
constexpr int32_t ROW_NUM = buttonTexts.size() / BUTTONS.size();

const DialogLook LOOK{
    .name = "EquipmentSortWindow",
    .layout = "MenuPrefabs/Subs/sub_team_sort_filter_ver2",
    .title = {},
    .message = {},
    .buttonSounds = {{{Dialog::Button::Yes, Define::SE::Decide}, {Dialog::Button::No, Define::SE::Cancel}}},
};

}  // namespace

EquipmentSortWindow::EquipmentSortWindow() : Dialog(LOOK), f_sort(Work().localSaveData->equipmentSort) {}

void EquipmentSortWindow::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void EquipmentSortWindow::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  // Of the pages for characters only the first.
  sprite.Hide("button_1_tab");
  sprite.Hide("page_1");
  sprite.SetPositionOffset({TAB_OFFSET, 0, 0}, "button_0_tab");
  sprite.SetScrollbarVisibilityMode(ScrollbarVisibilityMode::AutoHide, AxisType::Vertical, "scroll_view");
  for (const engine::Ref<MenuSprite>& row : SetList(sprite, ROW, ROW_NUM, ROW_NUM)) row->SetButtonSound(+Define::SE::Select, ButtonStatus::Decided);
  UpdateImages();
  Open();
}

void EquipmentSortWindow::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= ROW_NUM) return;
  row->Hide("index");
  for (size_t i = 0; i < BUTTONS.size(); ++i) {
    const size_t type = static_cast<size_t>(index) * BUTTONS.size() + i;
    row->SetText(Data::GetText(buttonTexts[type], true), {"text_label", BUTTONS[i]});
    row->SetShown(f_sort.sortType == static_cast<int32_t>(type), {"chosen", BUTTONS[i]});
  }
}

void EquipmentSortWindow::UpdateImages() {
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetImage(f_sort.order == SortOrder::Descend ? "button_sort_descending" : "button_sort_ascending", {"target", "button_switch"});
  for (const engine::Ref<MenuSprite>& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, sprite.GetScrollIndexOfItem(row, "scroll_view"));
}

void EquipmentSortWindow::OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (itemIndex < 0 || itemIndex >= ROW_NUM) return;
  f_sort.sortType = itemIndex * static_cast<int32_t>(BUTTONS.size()) + (buttonName == BUTTONS[1]);
  UpdateImages();
}

void EquipmentSortWindow::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName != "button_switch") return Dialog::OnButtonDecided(buttonName, spriteIndex, groupNo);
  f_sort.order = f_sort.order == SortOrder::Descend ? SortOrder::Ascend : SortOrder::Descend;
  UpdateImages();
}

void EquipmentSortWindow::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (buttonName == "button_reset") {
    f_sort = {};
    return UpdateImages();
  }
  if (buttonName == "button_yes" || buttonName == "button_no") {
    Work().localSaveData->Save(true);
    SetExitCode(buttonName == "button_yes" ? EXIT_CODE_CHANGE : EXIT_CODE_BACK);
  }
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
}

}  // namespace Orvane
