/*
 * Leads the player through the paid shop as a chain of child dialogs, where the exit of one
 * decides which comes next. First comes the age, then the request for the goods, for those under
 * 20 the question of permission, and then the list of packs. Pages opened from the list lead back
 * to it; closing it leads to the messages about ranks and to End, which saves and leaves.
 * f_shopItemGet must be filled before the permission or the list, since both read it. f_dialog
 * holds first the age dialog and then the permission, so its answer has to be read when that
 * dialog exits.
 */
#include "screens/coinshop/RealMoneyShop.h"

#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "rules/Flags.h"
#include "screens/account/Q7iDRewardListDialog.h"
#include "screens/coinshop/ShopItemListDialog.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/news/WebGuides.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"

#include <algorithm>

namespace Orvane {

using Button = Dialog::Button;
using Define::PurchaseAgeType;
using Network::ErrorType;

// The way through the shop

void RealMoneyShop::OnAwake() {
  Menu::OnAwake();
  SetName("RealMoneyShop");
  // The notice is then the sole child. Its exit falls to the default case of OnChildMenuExited and
  // so ends the shop.
  if (!Flags().realMoneyShopReleased) return Notify("HOME_REALMONEY_SHOP_LOCKED");
  f_dialog = CreateChildMenu(AddTask(MakeTask<AgeVerificationDialog>()), CHILD_MENU_AGE);
}

// Runs the next step from a timer event, not from within the exit of the dialog before. It takes
// steps without arguments; those that need some make their own event.
void RealMoneyShop::Continue(void (RealMoneyShop::*next)()) {
  EntryTimerEvent([this, next] { (this->*next)(); }, 1);
}

void RealMoneyShop::OnChildMenuExited(int32_t childMenuNo) {
  Menu::OnChildMenuExited(childMenuNo);
  switch (childMenuNo) {
    case CHILD_MENU_AGE: return OnAgeConfirmed();
    case CHILD_MENU_PERMISSION: {
      if (f_dialog->GetSelectedButton() != Button::Yes) return Continue(&RealMoneyShop::End);
      // With nothing left to spend the player gets a notice in place of the packs, and closing
      // that ends the shop.
      const bool spent = f_shopItemGet->response.GetAvailableMoney(f_ageType) == 0;
      if (spent) EntryTimerEvent([this] { Notify("REALMONEY_TO_BUY_LIMIT"); }, 1);
      else Continue(&RealMoneyShop::OpenItemList);
      return;
    }
    case CHILD_MENU_ITEM_LIST: return OnItemListClosed();
    case CHILD_MENU_PAGE: return Continue(&RealMoneyShop::OpenItemList);
    case CHILD_MENU_RANK: return Continue(&RealMoneyShop::TellOfRanks);
    // The notice ends up here too, so each Notify is also the way out.
    default: return Continue(&RealMoneyShop::End);
  }
}

void RealMoneyShop::OnAgeConfirmed() {
  switch (f_dialog->GetSelectedButton()) {
    case Button::Item_1: f_ageType = PurchaseAgeType::Under16; break;
    case Button::Item_2: f_ageType = PurchaseAgeType::Under20; break;
    case Button::Item_3: f_ageType = PurchaseAgeType::Over20; break;
    // Closing the question without an answer leaves the shop before anything is asked of the
    // server.
    default: return Continue(&RealMoneyShop::End);
  }
  Continue(&RealMoneyShop::ConnectShopItemGet);
}

// Runs on the way in and again when the list reports Update. The branch on the age is then taken
// again as well, so a player under 20 confirms the fresh amount before he sees the new list.
void RealMoneyShop::ConnectShopItemGet() {
  ConnectServer(f_shopItemGet = Network::MakeRequest<Network::Connector::ShopItemGet>(Define::SHOP_ID_REAL_MONEY),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType, int32_t) {
                  if (!success) return End();
                  f_ageType == PurchaseAgeType::Over20 ? OpenItemList() : ConfirmPermission();
                }));
}

// Opens even if the amount is 0. Yes then leads to the notice about the limit and not to the
// packs.
void RealMoneyShop::ConfirmPermission() {
  f_dialog = CreateChildMenu(AddTask(MakeTask<BuyPermissionDialog>(f_shopItemGet->response.GetAvailableMoney(f_ageType))),
                             CHILD_MENU_PERMISSION);
}

void RealMoneyShop::OpenItemList() {
  // The wish for the limited packs is used up by one opening. OnItemListClosed sets it anew from
  // the tab that was open, before any way back to the list.
  f_itemList = CreateChildMenu(AddTask(MakeTask<ShopItemListDialog>(f_shopItemGet, f_ageType, std::exchange(f_openLimit, false))),
                               CHILD_MENU_ITEM_LIST);
}

void RealMoneyShop::OnItemListClosed() {
  using SelectItem = ShopItemListDialog::SelectItem;
  const SelectItem selected = f_itemList->GetSelectedItem();
  // None means that the list was closed or that a purchase is complete. Both lead out of the shop,
  // by way of the ranks reached. These are kept just while storeReviewed is not set, the same flag
  // that hides the rewards button in the list.
  if (selected == SelectItem::None) {
    if (!Flags().storeReviewed) std::ranges::copy(f_itemList->GetReachedRanks(), std::back_inserter(f_reachedRanks));
    return Continue(&RealMoneyShop::TellOfRanks);
  }
  // From any page the player comes back to the packs he was looking at.
  f_openLimit = f_itemList->IsLimitedShown();
  if (selected == SelectItem::Update) return Continue(&RealMoneyShop::ConnectShopItemGet);
  // The detail item is taken from the list now and travels with the event, so the event need not
  // ask the closed list for it.
  EntryTimerEvent([this, selected, detail = f_itemList->GetDetailItem()] {
    Dialog* page = nullptr;
    if (selected == SelectItem::OwnMoney) page = AddTask(MakeTask<OwnMoneyDialog>());
    if (selected == SelectItem::Reward) page = AddTask(MakeTask<Q7iDRewardListDialog>());
    if (selected == SelectItem::OrderOfPayment) page = AddTask(MakeTask<MoneySettlement>());
    if (selected == SelectItem::CommercialOfLaw) page = AddTask(MakeTask<SpecifiedCommercialTransaction>());
    if (selected == SelectItem::ShopItemDetail) page = AddTask(MakeTask<MoneyShopDetailDialog>(detail));
    CreateChildMenu(page, CHILD_MENU_PAGE);
  }, 1);
}

// Shows one rank per call, and the exit of that dialog calls it again. With two ranks there are
// two dialogs, and the third call finds the queue empty and ends the shop.
void RealMoneyShop::TellOfRanks() {
  if (f_reachedRanks.empty()) return End();
  CreateChildMenu(AddTask(Q7iDRewardListDialog::TellOfRank(*f_reachedRanks.front())), CHILD_MENU_RANK);
  // The queue holds pointers, so this drops the entry and not the record the dialog was made from.
  f_reachedRanks.pop_front();
}

void RealMoneyShop::Notify(std::string_view textID) {
  CreateChildMenu(AddTask(MakeTask<OKDialog>(Data::GetText(textID, false))), CHILD_MENU_NOTICE);
}

// Whether the save succeeded is not looked at: the header is refreshed, the signal given and the
// menu left in either case. The signal goes out before Exit, while this menu is still there.
void RealMoneyShop::End() {
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool, ErrorType, int32_t) {
    if (Header* header = Work().header) header->Update();
    Work().main->Signal(Define::SIGNAL_REALMONEY_SHOP_END);
    Exit();
  }));
}

// How old?

namespace {
// Close comes first so that the places 1 to 3 match Item_1 to Item_3 and the numbers in the text
// IDs. The loop in OnMenuSpriteSet relies on this order.
constexpr Dialog::ButtonInfo AGES[]{
    {Button::Close, "button_ok"}, {Button::Item_1, "button_under_0"}, {Button::Item_2, "button_under_1"}, {Button::Item_3, "button_under_2"}};
constinit const DialogLook AGE_LOOK{.name = "AgeVerificationDialog",
                                    .layout = "MenuPrefabs/Dialogs/dialog_money_shop_0",
                                    .message = {"index_message"},
                                    .openSound = Define::SE::Information,
                                    .buttonSounds = {{{Button::Close, Define::SE::Cancel}}},
                                    .buttons = AGES};
constinit const DialogLook PERMISSION_LOOK{.name = "BuyPermissionDialog",
                                           .layout = "MenuPrefabs/Dialogs/dialog_money_shop_1",
                                           .openSound = Define::SE::Information,
                                           .buttonSounds = {{{Button::No, Define::SE::Cancel}}}};
}  // namespace

AgeVerificationDialog::AgeVerificationDialog() : Dialog(AGE_LOOK) {
  f_title = Data::GetText("SHOP_AGE_VERIFICATION_TITLE", false);
  f_message = Data::GetText("SHOP_AGE_VERIFICATION_2", false);
}

void AgeVerificationDialog::OnAwake() {
  Dialog::OnAwake();
  // An answer has to close the dialog, because the shop reads the chosen button when the dialog
  // exits. The ages are added behind what the base class has put in the list.
  f_closeButtonList.insert(f_closeButtonList.end(), {Button::Item_1, Button::Item_2, Button::Item_3});
}

void AgeVerificationDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  sprite.SetText(Data::GetText("SHOP_AGE_VERIFICATION_TABLE_TITLE", false), "index_title");
  // The button names count from 0 and the texts from 1: for i = 2 the button is button_under_1 and
  // its texts end in 2.
  for (int32_t i = 1; i <= 3; ++i) {
    const std::string_view button = AGES[i].buttonName;
    sprite.SetText(Data::GetText("SHOP_AGE_VERIFICATION_BUTTON_AGE_" + engine::ToText(i), false), {"text_age", button});
    sprite.SetText(Data::GetText("SHOP_AGE_VERIFICATION_BUTTON_LABEL_" + engine::ToText(i), false), {"text_label", button});
  }
  Open();
}

BuyPermissionDialog::BuyPermissionDialog(int64_t limit) : Dialog(PERMISSION_LOOK), f_limit(limit) {
  f_title = Data::GetText("SHOP_AGE_VERIFICATION_TITLE", false);
  f_message = Data::GetText("SHOP_AGE_VERIFICATION", false);
}

void BuyPermissionDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  f_menuSprites[SPRITE_DIALOG]->SetText(engine::FormatText(Data::GetText("SHOP_AGE_VERIFICATION_LIMIT", true), f_limit),
                                        "text_real_money");
  Open();
}

}  // namespace Orvane
