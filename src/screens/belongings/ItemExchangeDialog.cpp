/*
 * Lets the player set how many pieces of each chosen thing are exchanged, one row a thing, with
 * the coins they bring. A held counter button changes numRecycles in the shared entry, and
 * UpdateItems then redraws the rows, sets the buttons and tells the owner. The dialog sends
 * nothing itself: it leaves Yes and No to the screen that opened it.
 */
#include "screens/belongings/ItemExchangeDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/Reward.h"
#include "screens/items/RewardDetail.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_item_exchange_counter", LIST = "scroll_view";
constexpr int32_t LIST_SPRITE_NUM = 6, CHILD_MENU_REWARD_DETAIL_DIALOG = 100;
constinit const DialogLook LOOK{
    .name = "ItemExchangeDialog", .objectName = "ItemExchangeDialog", .layout = "MenuPrefabs/Subs/sub_item_exchange_counter", .place = {0, -15},
    .message = {},
    .buttonSounds = {{{Dialog::Button::Yes, Define::SE::TitleDecide}, {Dialog::Button::No, Define::SE::Cancel}}}};

}  // namespace

// The list is the dialog's own, but its entries are shared: f_items being const fixes which things
// are in it, not their counts.
ItemExchangeDialog::ItemExchangeDialog(BelongingList::Items items, engine::Delegate<void()> valueChangeCallback)
    : Dialog(LOOK), f_items(std::move(items)), f_valueChangeCallback(std::move(valueChangeCallback)) {
  f_title = Data::GetText("BELONGINGS_EXCHANGE_DIALOG_TITLE", true);
}

void ItemExchangeDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this, 100);
}

void ItemExchangeDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  SetButtonLabel(Button::Yes, Data::GetText("BELONGINGS_EXCHANGE_DIALOG_BUTTON", true));
  SetList(*f_menuSprites[SPRITE_DIALOG], ROW, LIST_SPRITE_NUM, static_cast<int32_t>(f_items.size()), LIST);
  Open();
}

void ItemExchangeDialog::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  // No count has been changed yet, so the buttons are set here for the counts the entries came
  // with.
  UpdateOKButton();
}

void ItemExchangeDialog::OnScrolling(MenuSprite* row, int32_t index) {
  // A row without an entry is left as it is.
  if (index < 0 || index >= std::ssize(f_items)) return;
  const BelongingItem& item = *f_items[static_cast<size_t>(index)];
  const ItemInfo* info = Data::GetItemInfo(item.ID);
  if (info == nullptr) return;
  SetCounterSounds(*row);
  const auto show = [&](int32_t itemID, const PartAddress& part) {
    SetPicture(*row, IconOf(itemID), part);
  };
  show(item.ID, {"texture_item", "button_exchange_item"});
  show(info->recycleItemID, {"texture_item", "exchange_coin"});
  row->SetText(info->name, "text_item_name");
  row->SetText(engine::FormatText("{0:N0}", item.numRecycles), "text_value_numer");
  row->SetText(engine::FormatText("{0:N0}", item.num), "text_value_denom");
  // Widened before the multiplication, as 50,000 times 50,000 is 2,500,000,000, more than 32 bits
  // with a sign can hold.
  row->SetText(engine::FormatText("+{0:N0}", int64_t{info->recycleItemNum} * item.numRecycles), "text_value");
}

void ItemExchangeDialog::UpdateItems() {
  // All rows that exist are drawn again, not only the one that was touched.
  for (const auto& row : GetMenuSprites(GROUP_LIST))
    OnScrolling(row, f_menuSprites[SPRITE_DIALOG]->GetScrollIndexOfItem(row, LIST));
  UpdateOKButton();
  // The screen behind works out its sum of coins anew.
  f_valueChangeCallback();
}

void ItemExchangeDialog::UpdateOKButton() {
  // One thing with a count is enough: 0, 0 and 3 keep both buttons on, and with all at 0 there is
  // nothing to send or to set back.
  const bool any = std::ranges::any_of(f_items, [](const auto& item) { return item->numRecycles > 0; });
  InvalidateButton(Button::Yes, !any);
  any ? EnableButton(Button::Yes) : DisableButton(Button::Yes);
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  dialog.InvalidateButton(!any, "button_reset");
  any ? dialog.EnableButton("button_reset") : dialog.DisableButton("button_reset");
}

void ItemExchangeDialog::Reset() {
  // The things stay chosen. Only their counts go, so the player can count up again from here.
  for (const auto& item : f_items) item->numRecycles = 0;
  UpdateItems();
}

void ItemExchangeDialog::OnScrollButtonRepeatTouched(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                     int32_t groupNo) {
  if (itemIndex < 0 || itemIndex >= std::ssize(f_items)) return;
  BelongingItem& item = *f_items[static_cast<size_t>(itemIndex)];
  // The first call after the finger came down is marked fresh, and the exchange clears the mark
  // for those that follow while it stays down. The count runs from 0 to what the player has.
  HeldCounter counter{.count = item.numRecycles, .max = item.num, .min = 0, .fresh = std::exchange(f_fresh, false)};
  // When this returns false, nothing is stored and neither the rows nor the owner hear of it.
  if (!counter.Repeat(buttonName)) return;
  item.numRecycles = counter.count;
  UpdateItems();
}

void ItemExchangeDialog::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                  int32_t groupNo) {
  // Only the picture opens the details, and only one such window at a time.
  if (buttonName != "button_exchange_item" || itemIndex < 0 || itemIndex >= std::ssize(f_items) || GetNumChildMenus() > 0) return;
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_items[static_cast<size_t>(itemIndex)]->ID)),
                  CHILD_MENU_REWARD_DETAIL_DIALOG);
}

void ItemExchangeDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // Comes first, so that the base class handles its own buttons. Reset is the one button added
  // here, and it leaves the dialog open.
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == "button_reset") Reset();
}

}  // namespace Orvane
