/*
 * Shows the given pieces with their numbers in a scrolling list, four to a row, inside a dialog
 * with a yes and a no button. The row's prefab is loaded together with the dialog, so that the
 * list can be built as soon as the layout is set; the rows are then filled as they scroll into
 * view.
 */
#include "screens/equipment/EquipmentConsumptionDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "player/Reward.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_item_2";
constexpr std::array<std::string_view, 4> CELLS{"button_1", "button_2", "button_3", "button_4"};
constexpr int32_t ROWS_MAX = 6;
const DialogLook LOOK{.name = "EquipmentConsumptionDialog",
                      .layout = "MenuPrefabs/Dialogs/dialog_equipment_all_confirm",
                      .drawPriority = 1000,
                      .buttonSounds = {{{Dialog::Button::Yes, Define::SE::Decide}, {Dialog::Button::No, Define::SE::Cancel}}}};

}  // namespace

EquipmentConsumptionDialog::EquipmentConsumptionDialog(std::vector<Item> items, std::string title, std::string message)
    : Dialog(LOOK), f_items(std::move(items)) {
  f_title = std::move(title);
  f_message = std::move(message);
}

void EquipmentConsumptionDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void EquipmentConsumptionDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  // Rounded up to whole rows: 5 items give (5 + 3) / 4 = 2, none give 0.
  SetList(*f_menuSprites[SPRITE_DIALOG], ROW, ROWS_MAX, static_cast<int32_t>((f_items.size() + CELLS.size() - 1) / CELLS.size()));
  Open();
}

void EquipmentConsumptionDialog::OnScrolling(MenuSprite* row, int32_t index) {
  // A row without a valid index is left as it is.
  for (size_t cell = 0; index >= 0 && cell < CELLS.size(); ++cell) {
    const size_t i = static_cast<size_t>(index) * CELLS.size() + cell;
    // Cell 2 of row 1 is item 1 * 4 + 2 = 6. Places past the last item are hidden.
    row->SetShown(i < f_items.size(), CELLS[cell]);
    if (i >= f_items.size()) continue;
    SetPicture(*row, IconOf(f_items[i].ID), {"texture_item", CELLS[cell]});
    row->SetText(engine::ToText(f_items[i].num), {"text_item_count", CELLS[cell]});
  }
}

}  // namespace Orvane
