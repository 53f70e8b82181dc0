#include "screens/shop/Shop.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/Item.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"
#include "repository/PlayerData.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/items/RewardDetail.h"
#include "screens/shop/SkillMasterCharacterGuide.h"
#include "script/story/Puppet.h"
#include "ui/CounterDialogs.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"

#include <algorithm>

namespace Orvane {

using Define::MoneyType;
using Network::ErrorType;
using Network::Connector::ShopItemPurchase;

namespace {
constexpr std::string_view LIST = "scroll_view", ITEM_BUTTON = "button_card", DETAIL_BUTTON = "button_item";
constexpr std::string_view TABS[Shop::PAGE_MAX] = {"button_0", "button_1", "button_2", "button_3", "button_4"};
constexpr std::string_view FILTER_BUTTON = "button_filter";
constexpr int32_t OTHER_SHOPS = 99999999;
constexpr float OUT_OF_SIGHT = 5000;
/// Between a page and what the clerk says about it.
constexpr int32_t INTRODUCTION_TIME = 30;

std::string TitleOf(const ShopInfo& shop) { return shop.name.substr(0, shop.name.find("<br>")); }
/// Which move a book teaches; null for anything else.
const SpecialMoveInfo* MoveOf(const ShopListing::ShopItem& item) {
  const SecretBookInfo* book = Data::GetSecretBookInfo(item.info->items.front().ID);
  return book != nullptr ? book->specialMoveInfo : nullptr;
}
std::string LayoutOf(const std::string& name) { return "MenuPrefabs/" + name; }
bool IsNew(const Shop::ShopItem& item) { return item->entity->brandNew; }
/// Nothing of it can be bought now.
bool IsSoldOut(const ShopListing::ShopItem& item) {
  const int32_t itemID = item.info->items.front().ID;
  return item.stock == 0 || (WorkArea::IsItemOnlyHaveOne(itemID) && Reward::GetNumPossessions(itemID) > 0);
}
}  // namespace

Shop::Shop(int32_t shopID, int32_t pageNo)
    : f_shopInfo(Data::GetShopInfo(shopID)),
      f_menuSpriteNames{LayoutOf(f_shopInfo->backGroundPrefabName), LayoutOf(f_shopInfo->boardPrefabName), LayoutOf(f_shopInfo->itemCardPrefabName), "MenuPrefabs/Systems/button_simple_filter"},
      f_rowName(LayoutOf(f_shopInfo->scrollItemPrefabName)), f_pageNo(pageNo) {
  const auto saved = Work().shopPageNo.find(pageSlot());
  if (pageNo == -1) f_pageNo = saved != Work().shopPageNo.end() ? saved->second : 0;
}

/// The two great shops remember their pages for themselves.
int32_t Shop::pageSlot() const {
  return f_shopInfo->ID == Define::SHOP_ID_VELQUINMART || f_shopInfo->ID == Define::SHOP_ID_HIHOUDO ? f_shopInfo->ID : OTHER_SHOPS;
}

// Life

void Shop::OnAwake() {
  SubScreen::OnAwake();
  SetName("Shop");
  SetPlayGuide(Define::URLType::PlayGuide_Shop);
  SetFooterButtons({Footer::Button::Back, Footer::Button::Center});
  DisableButtonAtOpened();
}

void Shop::OnLoad() {
  resourceLoader()->LoadRsPrefab(f_menuSpriteNames, this, LOAD_PRIORITY_HIGH);
  resourceLoader()->LoadRsPrefab(f_rowName, this, LOAD_PRIORITY_HIGH);
}

void Shop::OnMenuSpriteSet() {
  f_menuSprites = SetData(f_menuSpriteNames);
  for (const std::string_view tab : TABS) sprite(SPRITE_BASE).Hide(tab);
  sprite(SPRITE_BASE).Hide("text_message");
  sprite(SPRITE_BASE).Hide("date");
  sprite(SPRITE_ITEM_DETAIL).Hide();
  if (Header* header = Work().header) header->SetRightButton(&sprite(SPRITE_FILTER_BUTTON));
  else sprite(SPRITE_FILTER_BUTTON).Hide();
  if (sellsBooks()) f_skillMasterCharacterGuide = AddTask(MakeTask<SkillMasterCharacterGuide>());
  if (Puppet::FindInfo(f_shopInfo->puppetID) != nullptr) {
    f_puppet = AddTask(MakeTask<Puppet>(f_shopInfo->puppetID, sprite(SPRITE_BASE).GetRenderLayer(), sprite(SPRITE_BASE).GetDrawPriority() + 1, true));
    f_puppet->Hook(sprite(SPRITE_BASE).GetGameObject("null_puppet"), false);
    f_puppet->SetPosition(engine::Vector3());
  }
  if (Footer* footer = Work().footer) footer->SetButtonLabel(Footer::Button::Center, Data::GetText("SHOP_FOOTER_BUTTON_LABEL", false));
  Open();
}

void Shop::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo != 0) return;
  if (HomeFooter* homeFooter = Work().homeFooter) {
    f_homeFooterRenderLayer = homeFooter->GetRenderLayer();
    homeFooter->SetRenderLayer(Define::RENDER_LAYER_UI);
    // The open menu of home keeps touches from all that lies behind it.
    Work().halfMenuSprite->Hide();
  }
  if (Header* header = Work().header) header->OpenSub(TitleOf(*f_shopInfo));
}

void Shop::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  ShowShop();
}

void Shop::ShowShop() {
  f_pages.clear();
  if (Header* header = Work().header) header->SetTitle(TitleOf(*f_shopInfo));
  UpdateFilterButton();
  EntryClerkMessage(f_shopInfo->messageGreeting);
  ConnectShopItemGet();
}

void Shop::GoToTemporaryShop(int32_t shopID, int32_t pageNo) {
  f_ownShopInfo = std::exchange(f_shopInfo, Data::GetShopInfo(shopID));
  f_ownPageNo = std::exchange(f_pageNo, pageNo);
  ShowShop();
}

void Shop::BackFromTemporaryShop() {
  f_shopInfo = std::exchange(f_ownShopInfo, nullptr);
  f_pageNo = f_ownPageNo;
  ShowShop();
}

void Shop::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo != 0) return;
  CancelTimerEventAll();
  CloseDialogs();
  if (Header* header = Work().header) {
    header->ResetRightButton();
    header->CloseSub();
  }
}

void Shop::OnClosed(int32_t groupNo) {
  if (HomeFooter* homeFooter = Work().homeFooter; homeFooter != nullptr && f_homeFooterRenderLayer != -1) {
    homeFooter->SetRenderLayer(f_homeFooterRenderLayer);
    if (homeFooter->IsSubMenuOpened()) Work().halfMenuSprite->Show();
  }
  SubScreen::OnClosed(groupNo);
}

void Shop::OnDestroy() {
  SubScreen::OnDestroy();
  if (f_ownShopInfo == nullptr) Work().shopPageNo[pageSlot()] = f_pageNo;
}

void Shop::EntryClerkMessage(std::string_view message) {
  MenuSprite& board = sprite(SPRITE_BASE);
  board.SetShown(!message.empty(), "balloon");
  board.SetText(message, "text_talk_right");
}

// What is sold

void Shop::ConnectShopItemGet() {
  DisableAllButton();
  ConnectServer(f_shopItemGet = Network::MakeRequest<Network::Connector::ShopItemGet>(f_shopInfo->ID),
                CallbackMethodConnectEnded::Weak(this, [this](bool success, ErrorType errorType, int32_t) { OnListed(success, errorType); }));
}

void Shop::OnListed(bool success, ErrorType errorType) {
  if (!success) return SubScreen::Leave(0);
  f_pages.clear();
  for (const ShopListing::Category& category : f_shopItemGet->response.shopItemCategoryList)
    if (!category.shopItemList.empty() && std::ssize(f_pages) < PAGE_MAX) f_pages.push_back(category);
  std::ranges::stable_sort(f_pages, {}, [](const ShopListing::Category& page) { return page.info.category; });
  ChangePage(f_pageNo);
  EnableAllButton();
  EnableMenuTouch();
  UnselectItem();
}

void Shop::ChangePage(int32_t pageNo) {
  MenuSprite& board = sprite(SPRITE_BASE);
  if (page() != nullptr) f_scrollValues[static_cast<size_t>(f_pageNo)] = board.GetScrollValue(LIST);
  f_pageNo = static_cast<size_t>(pageNo) < f_pages.size() ? pageNo : 0;
  for (int32_t i = 0; i < PAGE_MAX; ++i) {
    const bool used = static_cast<size_t>(i) < f_pages.size();
    board.SetShown(used, TABS[i]);
    if (!used) continue;
    const ShopListing::Category& tab = f_pages[static_cast<size_t>(i)];
    const ShopItemCategoryInfo* kind = Data::GetShopItemCategoryInfo(tab.info.category);
    board.SetText(kind != nullptr ? kind->name : "", {"text_label", TABS[i]});
    board.SetShown(std::ranges::any_of(tab.shopItemList, IsNew), {"notice", TABS[i]});
    board.SetSwitchImageNo(i == f_pageNo, TABS[i]);
    i == f_pageNo ? board.DisableButton(TABS[i]) : board.EnableButton(TABS[i]);
  }
  UpdateItemList(false);
  board.SetScrollValue(f_scrollValues[static_cast<size_t>(f_pageNo)], LIST);
  UnselectItem();
  if (page() != nullptr)
    EntryTimerEvent([this, introduction = page()->info.messagePageIntroduction] { EntryClerkMessage(introduction); }, INTRODUCTION_TIME);
}

void Shop::UpdateItemList(bool scrollKeep) {
  MenuSprite& board = sprite(SPRITE_BASE);
  const float scroll = board.GetScrollValue(LIST);
  f_shopItemList = page() != nullptr ? page()->shopItemList : std::vector<ShopItem>();
  if (sellsBooks()) {
    // Whatever teaches no move keeps its place behind the books.
    std::erase_if(f_shopItemList, [this](const ShopItem& item) { return MoveOf(*item) != nullptr && SpecialMoveSortDialog::CanFiltered(*MoveOf(*item), f_sort); });
    const auto others = std::ranges::stable_partition(f_shopItemList, [](const ShopItem& item) { return MoveOf(*item) != nullptr; });
    std::stable_sort(f_shopItemList.begin(), others.begin(), [this](const ShopItem& a, const ShopItem& b) { return SpecialMoveSortDialog::IsBefore(*MoveOf(*a), *MoveOf(*b), f_sort); });
  }
  const int32_t items = static_cast<int32_t>(f_shopItemList.size());
  board.SetShown(items == 0, "text_message");
  board.SetText(Data::GetText("SHOP_NONE_PRODUCT", false), "text_message");
  SetList(board, f_rowName, ITEM_SPRITE_NUM, items, LIST);
  if (scrollKeep) board.SetScrollValue(scroll, LIST);
}

void Shop::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0 || index >= std::ssize(f_shopItemList)) return;
  const ShopListing::ShopItem& item = *f_shopItemList[static_cast<size_t>(index)];
  const ShopListing::Price& price = item.priceList.back();
  const auto& goods = item.info->items.front();
  SetItemIcon(*row, goods.ID);
  row->SetText(Reward::GetName(goods.ID) + (goods.num > 1 ? "×" + engine::ToText(goods.num) : ""), "text_item_name");
  const std::string money = Reward::GetIconTextureFullName(ShopItemPurchase::MoneyIDOf(*item.info, price.moneyType), Define::TextureSize::X256);
  resourceLoader()->LoadRsTexture(money, this);
  row->SetTexture(money, "texture_item_money");
  row->SetText(engine::FormatText("{0:N0}", price.price), "text_item_price");
  const bool soldOut = IsSoldOut(item), onSale = price.preSalePrice > 0;
  row->SetShown(soldOut, "guide_soldout");
  row->SetShown(!soldOut, "base");
  row->SetShown(item.stock > 0, "base_stock");
  row->SetText(engine::ToText(item.stock), "text_item_value");
  row->SetShown(onSale, "guide_sale");
  if (onSale) row->SetText(engine::FormatText("{0}%OFF", 100 - static_cast<int32_t>(static_cast<float>(price.price) / static_cast<float>(price.preSalePrice) * 100)), "text_item_percent_sale");
  row->SetShown(!item.IsPurchasesConditionAchieved(), "guide_condition");
  row->SetShown(item.entity->brandNew.value(), "notice");
  row->SetShown(index == f_selectedIndex, "anim_cursor");
}

// The chosen thing

void Shop::SelectItem(int32_t itemIndex) {
  // Whoever has looked at it knows it.
  if (f_selectedItem != nullptr) f_selectedItem->entity->brandNew = false;
  f_selectedIndex = static_cast<size_t>(itemIndex) < f_shopItemList.size() ? itemIndex : -1;
  f_selectedItem = f_selectedIndex >= 0 ? f_shopItemList[static_cast<size_t>(f_selectedIndex)] : nullptr;
  for (const auto& row : GetMenuSprites(GROUP_LIST))
    row->SetShown(f_selectedIndex >= 0 && sprite(SPRITE_BASE).GetScrollIndexOfItem(row, LIST) == f_selectedIndex, "anim_cursor");
  UpdateDetail();
  UpdateBuyButton();
  if (f_skillMasterCharacterGuide != nullptr) f_skillMasterCharacterGuide->SetSpecialMove(f_selectedItem != nullptr ? MoveOf(*f_selectedItem) : nullptr);
}

void Shop::UpdateFilterButton() {
  sprite(SPRITE_FILTER_BUTTON).SetSwitchImageNo(SpecialMoveSortDialog::IsFilterActive(f_sort), FILTER_BUTTON);
  Header* header = Work().header;
  if (header == nullptr) return;
  sellsBooks() ? header->ShowRightButton() : header->HideRightButton();
  sellsBooks() ? header->EnableRightButton() : header->DisableRightButton();
}

void Shop::UpdateDetail() {
  MenuSprite& card = sprite(SPRITE_ITEM_DETAIL);
  card.SetShown(f_selectedItem != nullptr);
  sprite(SPRITE_BASE).SetShown(f_selectedItem == nullptr, "balloon");
  if (f_puppet != nullptr) f_puppet->SetPosition(engine::Vector3{0, f_selectedItem == nullptr ? 0.0f : OUT_OF_SIGHT, 0});
  if (f_selectedItem == nullptr) return;
  const int32_t itemID = f_selectedItem->info->items.front().ID;
  SetItemIcon(card, itemID);
  card.SetText(Reward::GetName(itemID), "text_item_name");
  card.SetText(Reward::GetDetail(itemID), "text_detail");
  const bool counted = itemID != Define::ITEM_ID_POINT && itemID != Define::ITEM_ID_STAMINA;
  const bool boosted = Item::GetBoostItemStatus(itemID) == Item::BoostItemStatus::UsingSame;
  card.SetShown(boosted, "guide_boost");
  card.SetShown(counted && !boosted, "guide_stock");
  card.SetText(engine::FormatText("{0}/{1}", Reward::GetNumPossessions(itemID), WorkArea::GetMaxItem(itemID)), "text_stock");
  card.SetShown(f_selectedItem->closeDate > 0, "balloon");
}

/// How long the chosen thing is still sold.
void Shop::OnUpdate() {
  SubScreen::OnUpdate();
  if (f_selectedItem == nullptr || f_selectedItem->closeDate <= 0) return;
  const int64_t left = std::max<int64_t>(f_selectedItem->closeDate - Work().GetUnixTime(), 0), days = left / 86400;
  sprite(SPRITE_ITEM_DETAIL).SetText(days > 0 ? engine::FormatText("あと{0}日", days)
                                              : engine::FormatText("{0}:{1:D2}:{2:D2}", left / 3600, left / 60 % 60, left % 60), {"text_time", "balloon"});
}

void Shop::UpdateBuyButton() {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  const bool can = f_selectedItem != nullptr && !IsSoldOut(*f_selectedItem) && MaxCount(*f_selectedItem) > 0;
  footer->InvalidateButton(!can, Footer::Button::Center);
  can ? footer->EnableButton(Footer::Button::Center) : footer->DisableButton(Footer::Button::Center);
}

void Shop::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0) return;
  SelectItem(itemIndex);
  if (buttonName == DETAIL_BUTTON && f_selectedItem != nullptr)
    CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_selectedItem->info->items.front().ID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

void Shop::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const auto* tab = std::ranges::find(TABS, buttonName);
  if (!CanMenuTouch() || GetNumChildMenus() > 0) return;
  if (buttonName == FILTER_BUTTON)
    CreateChildMenu(AddTask(MakeTask<SpecialMoveSortDialog>(f_sort, SpecialMoveSortDialog::DisplayMode::Shop)), CHILD_MENU_SPECIAL_MOVE_SORT);
  if (tab == std::end(TABS)) return;
  // The page has been seen.
  if (page() != nullptr)
    for (const ShopItem& item : page()->shopItemList) item->entity->brandNew = false;
  ChangePage(static_cast<int32_t>(tab - TABS));
}

// The way out

void Shop::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || Work().network->IsConnecting()) return;
  if (button == Footer::Button::Back) f_ownShopInfo != nullptr ? BackFromTemporaryShop() : Save();
  if (button == Footer::Button::Center && f_selectedItem != nullptr) OnBuyButton();
}

void Shop::Save() {
  DisableAllButton();
  if (page() != nullptr)
    for (const ShopItem& item : page()->shopItemList) item->entity->brandNew = false;
  Work().network->playerData().Update(Work().serverSaveData->shopDictionary);
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool, ErrorType, int32_t) { SubScreen::Leave(0); }));
}

}  // namespace Orvane
