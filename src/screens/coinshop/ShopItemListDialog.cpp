/*
 * Shows the packs of the paid shop under two tabs and carries out the purchase. The constructor
 * sorts the goods into f_packs, and f_limited says which half is on show; rows, tabs and presses
 * all go by it. A purchase runs from the store question over the server request to the message
 * about the goods. For every other page the dialog just notes a SelectItem and closes, and
 * RealMoneyShop reads that note after the exit. So whatever the shop is to read must be set before
 * Leave.
 */
#include "screens/coinshop/ShopItemListDialog.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ItemEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "rules/Flags.h"
#include "screens/home/Header.h"
#include "screens/items/ItemGetDialog.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Button = Dialog::Button;
using Define::ShopItemCategory;
using Network::ErrorType;
using Network::Connector::StorePurchase;

namespace {
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_money_shop", LIST = "scroll_view";
constexpr std::string_view TABS[] = {"button_tab_1", "button_tab_2"}, DETAIL = "button_item_detail",
                           BUTTON_REWARDS = "button_sx7id";
constexpr int32_t ROWS_MAX = 6;
constexpr Dialog::ButtonInfo BUTTONS[]{{Button::Close, "button_ok"}};
constinit const DialogLook LOOK{.name = "ShopItemListDialog",
                                .layout = "MenuPrefabs/Dialogs/dialog_money_shop_2_ver2",
                                .message = {},
                                .openSound = Define::SE::Information,
                                .buttonSounds = {{{Button::Close, Define::SE::Cancel}}},
                                .buttons = BUTTONS};

// Puts the values into the places ${0}, ${1} and so on, in the order given. With {"500", "20"} the
// text "${0} and ${1}" becomes "500 and 20". A value without a place in the text is passed over.
std::string Fill(std::string_view textID, std::initializer_list<std::string> values) {
  std::string text = Data::GetText(textID, false);
  int32_t place = 0;
  for (const std::string& value : values) text = engine::Replace(text, "${" + engine::ToText(place++) + "}", value);
  return text;
}

// Reads the first two entries unasked, so a pack must have both. An amount below 1 in the second
// means that nothing is added.
std::string ContentsOf(const ShopItemInfo& pack) {
  const std::string num = engine::ToText(pack.items[0].num);
  return pack.items[1].num < 1 ? Fill("SHOP_REALMONEY_DETAIL_NO_ADD", {num})
                               : Fill("SHOP_REALMONEY_DETAIL", {num, engine::ToText(pack.items[1].num)});
}

// Looks at the sixth digit from the right: 5'300'001 leaves 300'001, which gives 3 and counts as
// currency, while 5'600'001 gives 6 and does not.
bool IsCurrency(int32_t itemID) { return itemID % 1'000'000 / 100'000 == 3; }
}  // namespace

ShopItemListDialog::ShopItemListDialog(engine::Own<Network::Connector::ShopItemGet> shop, Define::PurchaseAgeType ageType,
                                       bool limited)
    : Dialog(LOOK), f_shop(std::move(shop)), f_ageType(ageType) {
  f_title = Data::GetText("SHOP_REALMONEY_TITLE", false);
  for (const ShopListing::Category& category : f_shop->response.shopItemCategoryList) {
    if (category.info.category != ShopItemCategory::RealMoney && category.info.category != ShopItemCategory::Limited) continue;
    // The comparison is the index: 0 for the ordinary packs, 1 for the limited ones. A stock of 0
    // is sold out and left out. A negative stock stays in, and its row shows no stock guide.
    std::ranges::copy_if(category.shopItemList, std::back_inserter(f_packs[category.info.category == ShopItemCategory::Limited]),
                         [](const ShopItem& item) { return item->stock != 0; });
  }
  // Without limited packs the tabs are hidden, so the wish for them must not lead to an empty list
  // the player could not leave.
  f_limited = limited && !f_packs[1].empty();
}

void ShopItemListDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void ShopItemListDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  sprite().SetShown(!f_packs[1].empty(), "tabs");
  sprite().SetShown(f_packs[1].empty(), "text_no_packs");
  sprite().SetShown(!Flags().storeReviewed, BUTTON_REWARDS);
  if (!Work().q7iDStatusName.empty()) sprite().SetText(Work().q7iDStatusName, {"text_label", BUTTON_REWARDS});
  ShowPacks(f_limited);
  Open();
}

void ShopItemListDialog::OnOpened(int32_t groupNo) {
  Dialog::OnOpened(groupNo);
  // ShowPacks has set the tabs before the dialog opened; this sets them once more when the opening
  // is over.
  if (groupNo == 0) UpdateTabs();
}

// What there is

void ShopItemListDialog::ShowPacks(bool limited) {
  // Comes first, as the rows and tabs that follow are filled by it.
  f_limited = limited;
  SetList(sprite(), ROW, ROWS_MAX, static_cast<int32_t>(packs().size()), LIST);
  // Every pack of this tab counts as seen, also those further down the list. The packs of the
  // other tab keep their mark until it is opened.
  for (const ShopItem& pack : packs()) pack->entity->brandNew = false;
  UpdateTabs();
}

void ShopItemListDialog::UpdateTabs() {
  for (size_t i = 0; i < std::size(TABS); ++i) {
    // True for the tab on show: with f_limited false that is i = 0, with true i = 1. Its button is
    // disabled, so the list is not built again by a press on the tab already open.
    const bool open = f_limited == (i == 1);
    sprite().SetSwitchImageNo(open, TABS[i]);
    open ? sprite().DisableButton(TABS[i]) : sprite().EnableButton(TABS[i]);
  }
}

void ShopItemListDialog::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(packs())) return;
  const ShopListing::ShopItem& pack = *packs()[static_cast<size_t>(index)];
  const ShopItemInfo& info = *pack.info;
  const ShopListing::Price& price = pack.priceList.front();
  row->SetText(info.name, "text_item_name");
  // Limited packs bring a text of their own; for the others it is made from the amounts.
  row->SetText(f_limited ? info.detail : ContentsOf(info), "text_detail");
  row->SetText(price.priceText, "text_item_price");
  SetPicture(*row, IconOf(info.items[0].ID), "texture_item");
  const bool extra = info.items[1].ID > 0;
  row->SetShown(extra, "texture_item_small");
  if (extra) SetPicture(*row, IconOf(info.items[1].ID), "texture_item_small");
  row->SetShown(!info.banner.empty(), "texture_banner");
  if (!info.banner.empty()) SetPicture(*row, "Textures/" + info.banner, "texture_banner");

  row->SetShown(f_limited, DETAIL);
  row->SetShown(pack.stock > 0, "guide_limited");
  row->SetText(engine::ToText(pack.stock), "text_stock");
  row->SetShown(pack.closeDate > 0, "limited_time");
  // A negative pre-sale price means that there is no sale. 0 still counts as one, which is why the
  // division below has to look out for it.
  const bool onSale = price.preSalePrice >= 0;
  row->SetShown(onSale, "guide_sale");
  row->SetShown(onSale, "text_item_price_sale");
  if (!onSale) return;
  row->SetText(engine::FormatText("¥{0:#,##0}", price.preSalePrice), "text_item_price_sale");
  // The share of the old price that is still to be paid, rounded down: 300 after 500 gives 60 and
  // so 40%OFF, 200 after 300 gives 66 and so 34%OFF. The product is formed in 64 bits because a
  // price times 100 may not fit into 32.
  const int32_t left =
      price.preSalePrice == 0 ? 0 : static_cast<int32_t>(static_cast<int64_t>(price.price) * 100 / price.preSalePrice);
  row->SetText(engine::FormatText("{0}%OFF", 100 - left), "text_item_percent_sale");
}

// Both times are in seconds. From a day on, just the whole days are told, so 90'000 seconds are 1
// day. The very second of closing still counts as time left; the end is told from the next one on.
std::string ShopItemListDialog::GetPeriodText(int64_t closeUnixTime, int64_t unixTime) {
  constexpr int64_t MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
  const int64_t left = closeUnixTime - unixTime;
  if (left < 0) return Data::GetText("SHOP_PERIOD_END", false);
  if (left >= DAY) return Fill("SHOP_LEFT_X_DAY", {engine::ToText(left / DAY)});
  const std::string_view text = left >= HOUR     ? "SHOP_LEFT_UNDER_DAY"
                                : left >= MINUTE ? "SHOP_LEFT_UNDER_HOUR"
                                                 : "SHOP_LEFT_UNDER_MINUTE";
  // All three texts get hours, minutes and seconds, and each uses the places it has. 3725 seconds
  // give 1, 2 and 5.
  return Fill(text, {engine::ToText(left / HOUR), engine::ToText(left / MINUTE % 60), engine::ToText(left % 60)});
}

// Writes the time left anew on each update, so it runs down while the list stands still. The row
// sprites are fewer than a long list has packs, so each is asked which pack it shows at the
// moment.
void ShopItemListDialog::OnUpdate() {
  Dialog::OnUpdate();
  for (const auto& row : GetMenuSprites(GROUP_LIST)) {
    const int32_t index = sprite().GetScrollIndexOfItem(row, LIST);
    if (index < 0 || index >= std::ssize(packs())) continue;
    const int64_t close = packs()[static_cast<size_t>(index)]->closeDate;
    // Packs without a closing date are skipped; OnScrolling has hidden the part for them.
    if (close > 0) row->SetText(GetPeriodText(close, Work().GetUnixTime()), "text_limited_time");
  }
}

// What the player does

void ShopItemListDialog::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  Dialog::OnButtonDecidedEnd(buttonName, spriteIndex, groupNo);
  if (buttonName == TABS[0]) ShowPacks(false);
  if (buttonName == TABS[1]) ShowPacks(true);
  if (buttonName == "button_money_info") Leave(SelectItem::OwnMoney);
  if (buttonName == "button_terms_of_service") Leave(SelectItem::OrderOfPayment);
  if (buttonName == BUTTON_REWARDS) Leave(SelectItem::Reward);
  if (buttonName == "button_career_rules") Leave(SelectItem::CommercialOfLaw);
}

void ShopItemListDialog::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                  int32_t groupNo) {
  // The index is checked against the tab now open, and a child menu on top blocks the press, so
  // the store question cannot be opened twice.
  if (itemIndex < 0 || itemIndex >= std::ssize(packs()) || !CanMenuTouch() || GetNumChildMenus() > 0) return;
  const ShopItem& pack = packs()[static_cast<size_t>(itemIndex)];
  // A press anywhere but on the detail button is a wish to buy.
  if (buttonName != DETAIL) return OpenStore(pack);
  f_detailItem = pack;
  Leave(SelectItem::ShopItemDetail);
}

void ShopItemListDialog::Leave(SelectItem selectedItem) {
  f_selectedItem = selectedItem;
  // Named with its class, the call goes straight to Menu and passes by any Close of a class in
  // between.
  Menu::Close();
}

/// Stands in for the window of the device's store.
void ShopItemListDialog::OpenStore(const ShopItem& shopItem) {
  // Remembers the pack until the question is answered, since the exit of the child tells its
  // number and nothing about the pack.
  f_chosenItem = shopItem;
  const std::string question = Fill("SHOP_REALMONEY_STORE", {shopItem->info->name, shopItem->priceList.front().priceText});
  f_storeDialog = CreateChildMenu(AddTask(MakeTask<TopYesNoDialog>(question)), CHILD_MENU_STORE);
}

void ShopItemListDialog::ConnectShopItemPurchase(const ShopItem& shopItem) {
  const auto purchase = Network::MakeRequest<StorePurchase>(f_shop, shopItem, f_ageType);
  // The callback holds the pack and the request itself, so both are still there when the answer
  // comes, even if f_chosenItem has changed.
  ConnectServer(purchase, CallbackMethodConnectEnded::Weak(this, [this, shopItem, purchase](bool success, ErrorType errorType, int32_t) {
    // Taken over before the result is looked at, so the shop finds the ranks however this dialog
    // is left.
    f_reachedRanks = purchase->q7iDRewardList;
    // After success the dialog stays until the message is closed. Update closes it so that the
    // shop fetches the goods anew; after other errors the list stays open and the player can
    // choose again.
    if (success) OpenBuyComplete(*shopItem->info);
    else if (errorType == ErrorType::Update) Leave(SelectItem::Update);
  }));
}

void ShopItemListDialog::OpenBuyComplete(const ShopItemInfo& pack) {
  if (Header* header = Work().header) header->Update();
  std::vector<ItemGetDialog::GotItemInfo> goods;
  for (const auto& item : pack.items)
    if (item.ID > 0) goods.push_back({item.ID, item.num});
  // Decides between two wordings: one item that is no currency is enough for the second. Entries
  // without an ID were dropped before, so they do not count.
  const bool onlyCurrency = std::ranges::all_of(goods, IsCurrency, &ItemGetDialog::GotItemInfo::ID);
  const std::string message =
      Fill(onlyCurrency ? "SHOP_REALMONEY_BUY_COMPLETE_TEXT" : "SHOP_REALMONEY_BUY_COMPLETE_TEXT_ITEM", {pack.name});
  CreateChildMenu(
      AddTask(MakeTask<ItemGetDialog>(std::move(goods), message, Data::GetText("SHOP_REALMONEY_BUY_COMPLETE_TITLE", false))),
      CHILD_MENU_BUY_COMPLETE)
      ->ChangeMenuType(MenuType::TopDialog);
}

void ShopItemListDialog::OnChildMenuExited(int32_t childMenuNo) {
  Dialog::OnChildMenuExited(childMenuNo);
  // Closing the message also closes the list. None sends the shop on to the ranks reached and then
  // out.
  if (childMenuNo == CHILD_MENU_BUY_COMPLETE) Leave(SelectItem::None);
  // The number is checked first, so the store dialog is asked just after its own exit. Any answer
  // but Yes leads back to the list with nothing bought.
  if (childMenuNo == CHILD_MENU_STORE && f_storeDialog->GetSelectedButton() == Button::Yes) ConnectShopItemPurchase(f_chosenItem);
}

}  // namespace Orvane
