/*
 * Turns things from the bag into coins, as the second mode of the Belongings screen. The choice
 * lives in the entries of f_list, as seleced and numRecycles, and footer and coin panel are worked
 * out from it after a change. A press in the list toggles an entry, the centre button opens the
 * dialog for the amounts, Yes sends the request, and a success shows what came out. When one of
 * these dialogs has gone, OnChildMenuExited rebuilds the list.
 */
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/Reward.h"
#include "rules/Flags.h"
#include "screens/belongings/Belongings.h"
#include "screens/belongings/ItemExchangeDialog.h"
#include "screens/items/ItemGetDialog.h"
#include "script/tutorial/Tutorials.h"
#include "ui/MenuSprite.h"

// Things turn into coins.

namespace Orvane {

namespace {
// The first number must equal the one in Belongings.cpp: the filter dialog is opened there, but
// its exit is handled here.
constexpr int32_t CHILD_MENU_SPECIAL_MOVE_SORT = 200, CHILD_MENU_ITEM_EXCHANGE_DIALOG = 400, CHILD_MENU_ITEM_GET_DIALOG = 500;
}  // namespace

void Belongings::ChangeMode(Mode mode) {
  if (mode == f_mode) return;
  // Stored before f_mode changes, because place() depends on it.
  place().scrollValue = f_board->GetScrollValue("scroll_view");
  f_mode = mode;
  const bool exchange = mode == Mode::Exchange;
  if (exchange) {
    // This is already the place of the exchange mode, which begins at the top. The one of the view
    // mode is untouched and is found again on the way back.
    place() = {};
    TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::RECYCLE_ITEM_OPENED);
  }
  // The choice is dropped in both directions, so none is left over from an earlier exchange.
  f_list.ResetSelection();
  f_exchangeInfo->SetShown(exchange);
  if (Footer* footer = Work().footer) {
    footer->SetCustomButtonImage(exchange, "button_1");
    // Reset exists only in this mode. Whether it can be pressed is decided by UpdateExchangeFooter
    // further down, so it has to be open before that.
    exchange ? footer->Open(Footer::Button::Reset, 0, true) : footer->Close(Footer::Button::Reset);
  }
  // Needs the new f_mode, which decides what f_list takes in.
  UpdateItemList();
  UpdateTitle();
  UpdateExchangeFooter();
  UpdateExchangeInfo();
}

void Belongings::ToggleExchange(BelongingItem& item) {
  item.seleced = !item.seleced;
  // A chosen thing starts with one piece, and the dialog can raise that up to all there are.
  // Dropping it clears the count as well, so it brings no coins.
  item.numRecycles = item.seleced ? 1 : 0;
  UpdateItems();
  UpdateExchangeFooter();
  UpdateExchangeInfo();
}

void Belongings::ResetItemSelect() {
  f_list.ResetSelection();
  UpdateItems();
  UpdateExchangeFooter();
  UpdateExchangeInfo();
}

/// The way out of the mode makes room for the exchange itself as soon as something is chosen.
void Belongings::UpdateExchangeFooter() {
  Footer* footer = Work().footer;
  if (footer == nullptr || !Flags().itemExchangeReleased) return;
  // Custom and Center take turns: with the first chosen thing Center replaces Custom, and when the
  // last one is dropped Custom comes back.
  const bool chosen = !f_list.GetSelected().empty();
  if (chosen) footer->SetButtonLabel(Footer::Button::Center, Data::GetText("BELONGINGS_EXCHANGE_FOOTER_BUTTON", true));
  footer->Close(chosen ? Footer::Button::Custom : Footer::Button::Center);
  footer->Open(chosen ? Footer::Button::Center : Footer::Button::Custom, 0, true);
  AllowButtonOfFooter(chosen, Footer::Button::Reset);
}

void Belongings::UpdateExchangeInfo() {
  f_exchangeInfo->SetText(engine::FormatText("+{0:N0}", f_list.CountCoins(BelongingList::COIN_ID)), "text_value");
  const int32_t coins = Reward::GetNumPossessions(BelongingList::COIN_ID);
  // Behind a dialog nobody would see it count.
  if (coins == f_coins->currentValue || GetNumChildMenus() > 0) return;
  // Takes the difference and the new total: from 120 to 150 it adds 30.
  f_coins->Add(coins - f_coins->currentValue, coins);
  // On a light panel it comes to rest in dark letters.
  f_exchangeInfo->MoveColor(Color(20, 35, 63), {UpDownValue::TIME_ADD, Interpolation::Mode::Sub}, {"text_item_count", "coin_0"});
}

void Belongings::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // While a request is on its way no footer button may change the choice it was made from.
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || Work().network->IsConnecting()) return;
  const bool chosen = !f_list.GetSelected().empty();
  switch (button) {
    case Footer::Button::Back:
      if (f_mode == Mode::View) return Leave(0);
      // Back goes one step at a time: it drops the choice, then leaves the mode, and only from
      // view mode leaves the screen.
      return chosen ? ResetItemSelect() : ChangeMode(Mode::View);
    case Footer::Button::Custom: return ChangeMode(f_mode == Mode::View ? Mode::Exchange : Mode::View);
    case Footer::Button::Reset: return ResetItemSelect();
    case Footer::Button::Center:
      if (chosen) OpenItemExchangeDialog();
      return;
    default: return;
  }
}

void Belongings::OpenItemExchangeDialog() {
  // The dialog gets the same shared entries that f_list holds, so its counts are already in place
  // when ConnectItemRecycle collects them.
  f_itemExchangeDialog =
      CreateChildMenu(AddTask(MakeTask<ItemExchangeDialog>(
                          f_list.GetSelected(), engine::Delegate<void()>::Weak(this, [this] { UpdateExchangeInfo(); }))),
                      CHILD_MENU_ITEM_EXCHANGE_DIALOG);
  // Yes must leave the dialog open until the server has answered. So it is closed by hand, on No
  // and in OnConnectedItemRecycle.
  f_itemExchangeDialog->DisableAutoClose();
}

void Belongings::OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                               int32_t childMenuNo) {
  SubScreen::OnButtonDecidedEndOfChildMenu(buttonName, spriteIndex, groupNo, childMenuNo);
  if (childMenuNo != CHILD_MENU_ITEM_EXCHANGE_DIALOG || f_itemExchangeDialog == nullptr ||
      !f_itemExchangeDialog->IsButtonDecided())
    return;
  f_itemExchangeDialog->GetSelectedButton() == Dialog::Button::Yes ? ConnectItemRecycle() : f_itemExchangeDialog->Close();
}

void Belongings::ConnectItemRecycle() {
  // A second Yes during the request sends nothing.
  if (f_itemRecycle && f_itemRecycle->IsConnecting()) return;
  // An entry can be counted down to 0 and still be chosen. It is left out: counts of 2, 0 and 1
  // send two items.
  std::vector<Network::Connector::ItemRecycle::Item> items;
  for (const auto& item : f_list.GetSelected())
    if (item->numRecycles > 0) items.push_back({item->ID, item->numRecycles, item->equipmentEntity});
  // The request stays in a member because its answer, exchangedItemList, is read after it has
  // ended.
  ConnectServer(f_itemRecycle = Network::MakeRequest<Network::Connector::ItemRecycle>(std::move(items)),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, auto&&...) { OnConnectedItemRecycle(success); }));
}

void Belongings::OnConnectedItemRecycle(bool success) {
  // Closes after a failure too, but then the choice stays, and the player can try again.
  if (f_itemExchangeDialog) f_itemExchangeDialog->Close();
  if (!success) return;
  f_list.ResetSelection();
  std::vector<ItemGetDialog::GotItemInfo> coins;
  for (const auto& coin : f_itemRecycle->exchangedItemList) coins.push_back({coin.itemID, coin.itemNum});
  CreateChildMenu(
      AddTask(MakeTask<ItemGetDialog>(std::move(coins), " ", Data::GetText("BELONGINGS_EXCHANGE_ITEM_GET_TITLE", true), true)),
      CHILD_MENU_ITEM_GET_DIALOG);
}

void Belongings::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  if (childMenuNo == CHILD_MENU_SPECIAL_MOVE_SORT) {
    // Whoever has only looked at the filters finds his book again.
    if (std::exchange(f_sortDialog, nullptr)->GetExitCode() != SortDialog::EXIT_CODE_CHANGE) return;
    // The index belonged to the old order, so the page begins at the top.
    place() = {};
    UpdateFilterButton();
  } else if (childMenuNo == CHILD_MENU_ITEM_EXCHANGE_DIALOG || childMenuNo == CHILD_MENU_ITEM_GET_DIALOG) {
    // UpdateItemList puts back the stored value, so the current one is taken first, or the list
    // would jump.
    place().scrollValue = f_board->GetScrollValue("scroll_view");
  } else {
    return;
  }
  UpdateItemList();
  UpdateExchangeFooter();
  UpdateExchangeInfo();
}

}  // namespace Orvane
