/*
 * Takes a purchase from the buy button to the display of what it brought. OnBuyButton may first
 * show a message, then the count dialog asks how many, a coin dialog follows where two kinds of
 * coins will do, and ConnectShopItemPurchase sends the request. OnPurchased closes the dialogs or
 * makes them usable again, and OnChildMenuExited picks the next step by the number of the menu
 * that has closed. `f_selectedItem`, `f_buyCount` and `f_shopItemPurchase` carry the state between
 * these steps, so the selection has to last until the goods have been shown.
 */
#include "engine/Numbers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "player/ServerSaveData.h"
#include "screens/character/CharacterGet.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/shop/Shop.h"
#include "screens/shop/ShopGoods.h"
#include "script/story/Puppet.h"
#include "ui/CounterDialogs.h"
#include "ui/MoneyDialogs.h"

#include <algorithm>

/// From the button that buys to what the player has got.
namespace Orvane {

using Button = Dialog::Button;
using Define::MoneyType;
using Network::ErrorType;
using Network::Connector::ShopItemPurchase;

namespace {
/// Between the purchase and what it has brought.
constexpr int32_t TIME_ITEM_GET = 10;

/// `ID` is an event, a character or a club.
bool HaveCharacter(int32_t ID) {
  // Events are tried first, as their IDs are known from master data. Of the rest, an ID above this
  // bound is a single character and is looked up directly, while 99,999,999 or less is compared
  // with the club of each owned character.
  constexpr int32_t LAST_CLUB = 99'999'999;
  const bool event = Data::GetEventInfo(ID) != nullptr;
  const auto& characters = Work().serverSaveData->characterDictionary;
  if (!event && ID > LAST_CLUB) return characters.Contains(ID);
  return std::ranges::any_of(characters, [&](const auto& owned) {
    const CharacterInfo* info = Data::GetCharacterInfo(owned.first);
    return info != nullptr && (event ? info->eventID : info->affiliationNo) == ID;
  });
}

/// Some of what is traded helps only a few, and the player has one of them.
bool HaveCharacterIfExclusiveItem(const ShopItemInfo& shopItem) {
  // True means that nothing has to be told. Goods not paid for with items, and goods without item
  // data, pass at once.
  const ItemInfo* item = Data::GetItemInfo(shopItem.items.front().ID);
  if (shopItem.moneyType != MoneyType::Item || item == nullptr) return true;
  const auto& params = item->itemEffectTypeParam;
  const bool equipment = Reward::GetItemType(item->ID) == Reward::ItemType::Equipment;
  // Equipment names its target in the first parameter, or in the second when the first is not
  // positive: {0, 55} gives 55. Other items have it in the fourth. A result of 0 or less means
  // that it is for everyone.
  const int32_t who = !equipment ? params[3] : params[0] > 0 ? params[0] : params[1];
  return who <= 0 || HaveCharacter(who);
}
}  // namespace

/// As many as there are, as the player can carry and, in exchanges, as he can pay.
int32_t Shop::MaxCount(const ShopListing::ShopItem& item) const {
  // A stock of -1 has no limit of its own and is replaced by the most that the dialog can count.
  // The order of the checks matters, since each one returns before the next is reached.
  constexpr int32_t MOST = NumericInputDialog::COUNT_MAX;
  const auto& goods = item.info->items.front();
  const int32_t stock = item.stock == -1 ? MOST : std::min(item.stock, MOST), price = item.GetPrice().price;
  if (item.shopInfo->ID == Define::SHOP_ID_ZEVARI) return std::min(stock, 1);
  // With 250 owned and a price of 30, 8 can be had, or fewer if the stock is smaller. A price of 0
  // gives 0 and avoids the division.
  if (ShopGoods::IsTraded(*item.info))
    return price > 0 ? std::min(Reward::GetNumPossessions(item.info->moneyID) / price, stock) : 0;
  if (Reward::GetItemType(goods.ID) == Reward::ItemType::BoostItem) return std::min(stock, 1);
  // The room is counted in whole bundles: 99 allowed, 90 owned and 5 in a bundle leave room for 1.
  // Owning more than the maximum gives a negative room, which is raised to 0, and a bundle size of
  // 0 is taken as 1 so that it can divide.
  const int32_t room = WorkArea::GetMaxItem(goods.ID) - Reward::GetNumPossessions(goods.ID);
  return std::clamp(room / std::max(goods.num, 1), 0, stock);
}

// An unmet condition ends the attempt. The two messages after it only inform: when they close,
// OnChildMenuExited goes on to the count dialog. At most one message is shown for each press.
void Shop::OnBuyButton() {
  const auto tell = [this](std::string_view text, int32_t childMenuNo) {
    CreateChildMenu(AddTask(MakeTask<OKDialog>(text)), childMenuNo)->SetOpenSound(Define::SE::Information);
  };
  if (!f_selectedItem->IsPurchasesConditionAchieved()) {
    const bool boss = f_selectedItem->info->purchaseConditionType == Define::PurchaseCondition::BossWonCount;
    const std::string text =
        boss ? Data::GetText("SHOP_ERROR_PURCHASE_CONDITION_BOSS_WON_COUNT", false)
             : engine::FormatText(Data::GetText("SHOP_ERROR_PURCHASE_CONDITION_ITEM_PURCHASE", false),
                                  ShopGoods::NameOfFirst(*f_selectedItem));
    return tell(text, CHILD_MENU_CONDITION_ERROR_DIALOG);
  }
  if (!HaveCharacterIfExclusiveItem(*f_selectedItem->info))
    return tell(Data::GetText("SHOP_ERROR_CHARACTER_NOT_OWNED", false), CHILD_MENU_UNOWNED_CHARACTER_GUIDE_DIALOG);
  if (Reward::GetItemType(f_selectedItem->info->items.front().ID) == Reward::ItemType::BoostItem)
    return tell(Data::GetText("SHOP_BOOST_ITEM_GUIDE_DIALOG_TEXT", false), CHILD_MENU_BOOST_ITEM_GUIDE_DIALOG);
  OpenRegisterDialog();
}

// The dialog has to outlast the Yes button, because a failed request gives control back to it. It
// is therefore closed by hand, on No or in CloseDialogs.
void Shop::OpenRegisterDialog() {
  const ShopListing::Price& price = f_selectedItem->GetPrice();
  f_registerDialog =
      CreateChildMenu(AddTask(MakeTask<RegisterDialog>(ShopItemPurchase::MoneyIDOf(*f_selectedItem->info, price.moneyType),
                                                       price.price, MaxCount(*f_selectedItem))),
                      CHILD_MENU_REGISTER_DIALOG);
  f_registerDialog->DisableAutoClose();
}

void Shop::OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t childMenuNo) {
  if (childMenuNo == CHILD_MENU_REGISTER_DIALOG && f_registerDialog != nullptr) {
    const Button button = f_registerDialog->GetSelectedButton();
    if (button == Button::No) f_registerDialog->Close(true);
    if (button != Button::Yes) return;
    // Kept before the next step, since the coin dialog and the request both read it.
    f_buyCount = f_registerDialog->GetCount();
    f_selectedItem->info->moneyType == MoneyType::FreeGameMoney ? OpenCoinSelectDialog()
                                                                : ConnectShopItemPurchase(f_selectedItem->info->moneyType);
  }
  if (childMenuNo == CHILD_MENU_COIN_SELECT_DIALOG && f_coinSelectDialog != nullptr) {
    // Nothing is sent until a kind of coin has been chosen; Close gives up the coin dialog alone
    // and leaves the count dialog below it.
    const MoneyType money = f_coinSelectDialog->GetSelectedMoney();
    if (f_coinSelectDialog->GetSelectedButton() == Button::Close) f_coinSelectDialog->Close(true);
    if (money != MoneyType::None) ConnectShopItemPurchase(money);
  }
}

void Shop::OpenCoinSelectDialog() {
  // The price for all pieces together: 120 for one and a count of 3 show 360.
  const std::string text = engine::FormatText(Data::GetText("SHOP_COIN_SELECT_DIALOG_TEXT", false),
                                              f_selectedItem->PriceIn(MoneyType::FreeGameMoney) * f_buyCount);
  f_coinSelectDialog =
      CreateChildMenu(AddTask(MakeTask<CoinSelectDialog>(text, *f_selectedItem, f_buyCount)), CHILD_MENU_COIN_SELECT_DIALOG);
  f_coinSelectDialog->DisableAutoClose();
}

// The buttons of both dialogs are switched off before the request goes out, so that a second press
// cannot buy twice. The coin dialog may be missing when the payment needed no choice. The request
// is kept in a member because its result is read again after the dialogs have closed.
void Shop::ConnectShopItemPurchase(MoneyType moneyType) {
  if (f_registerDialog != nullptr) f_registerDialog->Menu::DisableButton();
  if (f_coinSelectDialog != nullptr) f_coinSelectDialog->Menu::DisableButton();
  ConnectServer(f_shopItemPurchase =
                    Network::MakeRequest<ShopItemPurchase>(f_selectedItem->shopInfo->ID, f_selectedItem, f_buyCount, moneyType),
                CallbackMethodConnectEnded::Weak(
                    this, [this](bool success, ErrorType errorType, int32_t) { OnPurchased(success, errorType); }));
}

void Shop::OnPurchased(bool success, ErrorType errorType) {
  if (success) {
    CloseDialogs();
    EntryTimerEvent([this] { OpenAcquisition(); }, TIME_ITEM_GET);
    return;
  }
  switch (errorType) {
    case ErrorType::Update:
    case ErrorType::Return: return SubScreen::Leave(0);
    case ErrorType::TransitionGameMoneyShop:
      // Only noted here. The recovery page opens from OnChildMenuExited, once the count dialog has
      // gone.
      f_recoveryItemRequest = true;
      return CloseDialogs();
    case ErrorType::TransitionRealMoneyShop:
      // After calling the shop for real money it goes on into the default case, so the count
      // dialog is usable again when the player returns.
      if (Header* header = Work().header) header->CallRealMoneyShop(false);
      [[fallthrough]];
    default:
      if (f_coinSelectDialog != nullptr) f_coinSelectDialog->Close(true);
      if (f_registerDialog != nullptr) f_registerDialog->Menu::EnableButton();
  }
}

void Shop::CloseDialogs() {
  if (f_coinSelectDialog != nullptr) f_coinSelectDialog->Close(true);
  if (f_registerDialog != nullptr) f_registerDialog->Close(true);
}

void Shop::OpenAcquisition() {
  // When the purchase brought characters, the first of them is presented and the list of items
  // below is skipped.
  const auto& characters = f_shopItemPurchase->afterAcquisitionInfo.characterList;
  if (!characters.empty()) {
    CreateChildMenu(AddTask(MakeTask<CharacterGet>(characters.front(), CharacterGet::EndedCallbackMethod(), false)),
                    CHILD_MENU_CHARACTER_GET);
    return;
  }
  std::vector<ItemGetDialog::GotItemInfo> goods;
  // Entries without an ID are left out. Counts are for the whole purchase: 5 in a bundle, bought 3
  // times, show 15.
  for (const auto& item : f_selectedItem->info->items)
    if (item.ID > 0) goods.push_back({item.ID, item.num * f_buyCount});
  const bool traded = ShopGoods::IsTraded(*f_selectedItem->info);
  std::string text = Data::GetText(traded ? "SHOP_ITEM_GET_EVENT_MONEY_TEXT" : "SHOP_ITEM_GET_TEXT", false);
  if (f_shopItemPurchase->mailSent) text += Data::GetText("SHOP_ITEM_MAIL_SENT", false);
  CreateChildMenu(
      AddTask(MakeTask<ItemGetDialog>(std::move(goods), text,
                                      Data::GetText(traded ? "SHOP_ITEM_GET_EVENT_MONEY_TITLE" : "SHOP_ITEM_GET_TITLE", false))),
      CHILD_MENU_ITEM_GET_DIALOG);
}

void Shop::OnChildMenuExited(int32_t childMenuNo) {
  SubScreen::OnChildMenuExited(childMenuNo);
  // Menus that close while the shop itself is not open must not start a next step.
  if (!IsOpened()) return;
  switch (childMenuNo) {
    case CHILD_MENU_ITEM_GET_DIALOG:
    case CHILD_MENU_CHARACTER_GET:
      // Clears the selection, so what follows relies on the shop and the finished request and not
      // on the chosen item.
      OnItemPurchasedEnd();
      EntryClerkMessage(f_shopInfo->messageThankyou);
      if (f_puppet != nullptr) f_puppet->SetEmotion(PuppetEffect::Type::Happy);
      if (f_shopItemPurchase->arrived) ConnectShopItemGet();
      return;
    case CHILD_MENU_REGISTER_DIALOG:
      // No drops the selection. Any other way out follows a request that succeeded or led to
      // another shop, and keeps it.
      if (f_registerDialog->GetSelectedButton() == Button::No) {
        UnselectItem();
        return UpdateItemList(true);
      }
      // The flag is read and cleared in one go, so the recovery page opens once for each request
      // that asked for it.
      if (!std::exchange(f_recoveryItemRequest, false)) return UpdateBuyButton();
      CreateChildMenu(AddTask(MakeTask<Shop>(Define::SHOP_ID_VELQUINMART, VELQUINMART_PAGE_RECOVERY)), CHILD_MENU_TEMPORARY_SHOP);
      return;
    case CHILD_MENU_TEMPORARY_SHOP: return OnItemPurchasedEnd();
    // Both messages were only in the way of the purchase, which continues here.
    case CHILD_MENU_BOOST_ITEM_GUIDE_DIALOG:
    case CHILD_MENU_UNOWNED_CHARACTER_GUIDE_DIALOG: return OpenRegisterDialog();
    case CHILD_MENU_NEW_ITEM_ADD_DIALOG: return ChangePage(f_pageNo);
    case CHILD_MENU_SPECIAL_MOVE_SORT:
      UpdateFilterButton();
      UpdateItemList(false);
      return UnselectItem();
    default: return UpdateBuyButton();
  }
}

// Also used after the temporary shop, where money or possessions may have changed. The selection
// is dropped before the list is built again.
void Shop::OnItemPurchasedEnd() {
  if (Header* header = Work().header) header->Update();
  EnableAllButton();
  UnselectItem();
  UpdateItemList(true);
}

}  // namespace Orvane
