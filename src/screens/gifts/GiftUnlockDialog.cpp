/*
 * Shows how long a gift still needs and lists what can be paid to end the wait. Once the sprites
 * are set the shop is asked, and its answer becomes the rows of the menu; f_shopItemList is filled
 * in step with them, so that a selected button leads back to its shop item. While f_asking is set,
 * the close button and the back key are held back. Each update after opening rewrites the time
 * and, shortly before arrival, makes the rows invalid.
 */
#include "screens/gifts/GiftUnlockDialog.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ItemEntities.h"
#include "player/Reward.h"
#include "player/ServerSaveData.h"
#include "screens/home/GiftBar.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <array>

namespace Orvane {

using Define::MoneyType;
using Network::Connector::ShopItemGet;
using Network::Connector::ShopItemPurchase;

namespace {

constexpr float POSITION_GUIDE_Y = 75;
constexpr std::string_view CAR = "MenuPrefabs/Systems/child_gift_car";
constexpr std::array<std::string_view, 2> CARS = {"Textures/Gifts/car/car_0100", "Textures/Gifts/car/car_0200"};

UnlockDialog::ContentType TypeOf(MoneyType moneyType) {
  using enum UnlockDialog::ContentType;
  switch (moneyType) {
    case MoneyType::Point: return Point;
    case MoneyType::ChargedGameMoney: return ChargedGameMoney;
    case MoneyType::FreeGameMoney: return FreeGameMoney;
    default: return Ticket;
  }
}

}  // namespace

void GiftUnlockDialog::OnAwake() {
  UnlockDialog::OnAwake();
  SetName("GiftUnlockDialog");
  SetOpenSound(Define::SE::CarHorm);
  ShowGuide(Data::GetText("HOMEFOOTER_GIFT_LABEL_0", true), POSITION_GUIDE_Y);
}

void GiftUnlockDialog::OnLoad() {
  UnlockDialog::OnLoad();
  resourceLoader()->LoadRsPrefab(CAR, this);
  resourceLoader()->LoadRsTexture(CARS, this);
}

void GiftUnlockDialog::OnMenuSpriteSet() {
  f_car = SetData(CAR, GROUP_CAR, 1);
  UnlockDialog::OnMenuSpriteSet();
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  dialog.SetText(Data::GetText("HOMEFOOTER_GIFT_UNLOCK", true), "text_title");
  // The flag serves as the index: false takes the first texture, true the second.
  f_car->SetTexture(CARS[f_rare], "texture_car");
  f_car->Hook(dialog.GetGameObject("null_child"));
  f_shopItemGet = Network::MakeRequest<ShopItemGet>(Define::SHOP_ID_OTHER);
  ConnectServer(f_shopItemGet, CallbackMethodConnectEnded::Weak(this, [this](bool success, auto...) {
    // This happens on failure too, so that a player without an answer can still leave. Only a
    // success fills the rows.
    f_asking = false;
    InvalidateButton(Button::Close, false);
    if (success) UpdateMenuContent();
  }), -1, {}, false);
}

void GiftUnlockDialog::OnOpened(int32_t groupNo) {
  UnlockDialog::OnOpened(groupNo);
  // The answer may come before the dialog has opened. The button must then stay valid, because the
  // callback that would release it has already run.
  if (groupNo == 0 && f_asking) InvalidateButton(Button::Close, true);
}

void GiftUnlockDialog::OnBackKey() {
  if (!f_asking) UnlockDialog::OnBackKey();
}

// Reads the response, so it must not run before the request has succeeded. It may run again when
// possessions have changed, as both lists are built from nothing.
void GiftUnlockDialog::UpdateMenuContent() {
  f_shopItemList.clear();
  std::vector<MenuContent> contents;
  const auto wanted = f_rare ? Define::ShopItemCategory::ExpressOfRare : Define::ShopItemCategory::ExpressOfNoraml;
  for (const ShopListing::Category& category : f_shopItemGet->response.shopItemCategoryList) {
    if (category.info.category != wanted) continue;
    for (const auto& item : category.shopItemList) {
      const MoneyType moneyType = item->info->moneyType;
      const int32_t moneyID = ShopItemPurchase::MoneyIDOf(*item->info, moneyType);
      const bool ticket = moneyType == MoneyType::Item;
      // Whoever has never had a ticket does not hear of them.
      if (item->priceList.empty() || (ticket && !Work().serverSaveData->itemDictionary.Contains(moneyID))) continue;
      if (ticket) ShowTickets(moneyID);
      // One price that can be paid in full is enough; currencies are not added up. With prices of
      // 30 and 50 and possessions of 20 and 50, the second enables the row.
      const bool enough = std::ranges::any_of(item->priceList, [&](const ShopListing::Price& price) {
        return Reward::GetNumPossessions(ShopItemPurchase::MoneyIDOf(*item->info, price.moneyType)) >= price.price;
      });
      contents.push_back({.enabled = enough, .contentType = TypeOf(moneyType),
                          .label = engine::Replace(Data::GetText("SHOP_EXPRESS_DETAIL", true), "${0}", Reward::GetName(moneyID)),
                          .cost = item->GetPrice().price, .iconTextureName1 = IconOf(moneyID)});
      if (moneyType == MoneyType::FreeGameMoney)
        contents.back().iconTextureName2 = IconOf(ShopItemPurchase::MoneyIDOf(*item->info, MoneyType::ChargedGameMoney));
      // Skipped items reach neither list, which keeps the index of a row equal to the index here.
      f_shopItemList.push_back(item);
    }
  }
  UnlockDialog::UpdateMenuContent(std::move(contents));
}

void GiftUnlockDialog::ShowTickets(int32_t itemID) {
  MenuSprite& dialog = *f_menuSprites[SPRITE_DIALOG];
  const std::string icon = IconOf(itemID);
  // Which ticket it is comes from the shop's answer, so its icon cannot be loaded in OnLoad.
  resourceLoader()->LoadRsTexture(icon, this);
  dialog.Show("ticket_count");
  dialog.SetTexture(icon, {"texture_item", "ticket_count"});
  dialog.SetText(engine::ToText(Reward::GetNumPossessions(itemID)), {"text_value", "ticket_count"});
}

std::shared_ptr<ShopListing::ShopItem> GiftUnlockDialog::GetSelectedShopItem() const {
  // Item_1 gives row 0 and the button after it row 1. Buttons below Item_1 and rows past the end
  // give null.
  const int32_t row = +f_selectedButton - +Button::Item_1;
  return row < 0 || row >= std::ssize(f_shopItemList) ? nullptr : f_shopItemList[static_cast<size_t>(row)];
}

void GiftUnlockDialog::OnUpdate() {
  UnlockDialog::OnUpdate();
  if (f_car == nullptr || !IsOpened()) return;
  f_car->SetText(GiftBar::TimeTextTo(f_arrivalTime), "text_time");
  // With an arrival at 1000 this holds from 995 on. It is repeated at each update, so rows filled
  // again in that time do not stay valid.
  if (f_arrivalTime - Work().GetUnixTime() <= TIME_AUTO_CLOSE) InvalidateMenuContent();
}

}  // namespace Orvane
