/*
 * Lists what is in one pack of the paid shop, with the pack's own name and price in the first row.
 * A press on a row opens the details of that item, while the draws button leads to the odds. For
 * those the dialog asks the server for the gacha, then loads its sheet, and OnUpdate opens the
 * page when the sheet has arrived. f_gachaGet carries the answer from the one step to the other.
 */
#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "masterdata/Data.h"
#include "masterdata/Gachas.h"
#include "player/Reward.h"
#include "screens/coinshop/ShopItemListDialog.h"
#include "screens/gacha/GachaProbability.h"
#include "screens/items/RewardDetail.h"
#include "screens/news/WebGuides.h"
#include "ui/DialogLooks.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

using Network::ErrorType;
using Network::Connector::GachaGet;

namespace {
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_money_shop_detail", DRAWS = "button_gacha_detail";
constexpr int32_t SCROLL_ITEM_MAX = 12, SCOUT_COIN_B_ID = 362600012;
constinit const DialogLook LOOK{.name = "MoneyShopDetailDialog",
                                .layout = "MenuPrefabs/Subs/sub_gacha_list",
                                .title = {"text_title", "header"},
                                .message = {},
                                .openSound = Define::SE::Information,
                                .buttonSounds = {{{Dialog::Button::Close, Define::SE::Cancel}}}};

// The division drops the last five digits, so the leading ones tell the kind: 362600012 / 100'000
// is 3626.
bool IsScoutCoin(int32_t itemID) { return itemID / 100'000 == 3626; }
bool IsForDraws(int32_t itemID) { return itemID / 100'000 == 3606 || IsScoutCoin(itemID); }
}  // namespace

MoneyShopDetailDialog::MoneyShopDetailDialog(std::shared_ptr<ShopListing::ShopItem> shopItem)
    : Dialog(LOOK), f_shopItem(std::move(shopItem)) {
  f_title = Data::GetText("SHOP_REALMONEY_PACK_TITLE", true);
  // Entries without a positive ID are left out here, so that they take up no row and the indices
  // below need no gaps.
  std::ranges::copy_if(f_shopItem->info->items, std::back_inserter(f_itemList), [](const auto& item) { return item.ID > 0; });
}

void MoneyShopDetailDialog::OnLoad() {
  Dialog::OnLoad();
  resourceLoader()->LoadRsPrefab(ROW, this);
}

void MoneyShopDetailDialog::OnMenuSpriteSet() {
  Dialog::OnMenuSpriteSet();
  MenuSprite& sprite = *f_menuSprites[SPRITE_DIALOG];
  for (const std::string_view button : {"button_back", "button_showmore"}) sprite.Hide(button);
  // The pack itself stands above what is in it.
  SetList(sprite, ROW, SCROLL_ITEM_MAX, static_cast<int32_t>(f_itemList.size()) + 1);
  Open();
}

void MoneyShopDetailDialog::OnScrolling(MenuSprite* row, int32_t index) {
  // Index 0 is the pack and item n stands in row n + 1, so the index may equal the size: three
  // items give the rows 0 to 3.
  if (index < 0 || index > std::ssize(f_itemList)) return;
  // Both halves are switched each time, as a row may have served another index before.
  row->SetShown(index == 0, "index");
  row->SetShown(index > 0, "cell");
  if (index == 0) {
    row->SetText(f_shopItem->info->name, {"text_item_name", "index"});
    row->SetText(f_shopItem->priceList.front().priceText, {"text_item_price", "index"});
    return;
  }
  const auto& item = f_itemList[static_cast<size_t>(index) - 1];
  SetPicture(*row, IconOf(item.ID), "texture_item");
  row->SetText(Reward::GetName(item.ID), "text_name");
  row->SetText("×" + engine::ToText(item.num, "N0"), "text_item_count");
  row->SetShown(IsForDraws(item.ID), DRAWS);
}

void MoneyShopDetailDialog::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex,
                                                     int32_t groupNo) {
  // The pack's own row does not react. An open child menu also blocks the press, so two pages
  // cannot lie on top of each other.
  if (itemIndex < 1 || itemIndex > std::ssize(f_itemList) || !CanMenuTouch() || GetNumChildMenus() > 0) return;
  const int32_t itemID = f_itemList[static_cast<size_t>(itemIndex) - 1].ID;
  if (buttonName == DRAWS) return OpenProbability(itemID);
  CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_MENU_REWARD);
}

// Looks for the first gacha that is paid with this item. If there is none, scout coins still have
// a page of odds on the web; for other items nothing opens.
void MoneyShopDetailDialog::OpenProbability(int32_t itemID) {
  const RecordList<GachaInfo> gachas = Data::GetGachaInfoList(false, true, 0);
  const auto gacha = std::ranges::find(gachas, itemID, &GachaInfo::costID);
  if (gacha != gachas.end()) {
    // The request is kept in a member because OnUpdate reads its response later, long after this
    // callback has ended.
    ConnectServer(f_gachaGet = Network::MakeRequest<GachaGet>((*gacha)->ID, GachaGet::Type::GachaGet), CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType, int32_t) {
      if (!success) return;
      resourceLoader()->LoadRsBinary(GachaLineup::GetSheetName(f_gachaGet->response.ID), this);
      // Tells OnUpdate that a sheet is awaited. An idle loader alone proves nothing, as it is just
      // as idle before anybody asks for the odds.
      f_gachaSheetLoading = true;
    }));
  } else if (IsScoutCoin(itemID)) {
    // One coin has the B page; every other scout coin gets the A page.
    const auto page = itemID == SCOUT_COIN_B_ID ? Define::URLType::ScoutCoin_B : Define::URLType::ScoutCoin_A;
    CreateChildMenu(AddTask(MakeTask<ScoutCoinProbability>(page)), CHILD_MENU_SCOUT_PROBABILITY)
        ->ChangeMenuType(MenuType::TopDialog);
  }
}

void MoneyShopDetailDialog::OnUpdate() {
  Dialog::OnUpdate();
  if (!f_gachaSheetLoading || resourceLoader()->IsLoading(this)) return;
  // Cleared before the page is made, so that the next update does not open a second one.
  f_gachaSheetLoading = false;
  CreateChildMenu(AddTask(MakeTask<GachaProbability>(GachaLineup(f_gachaGet->response))), CHILD_MENU_GACHA_PROBABILITY)
      ->ChangeMenuType(MenuType::TopDialog);
}

}  // namespace Orvane
