/*
 * Runs a shop: it asks the server for the goods, lays them out as tabbed pages in a scrolling
 * list, and keeps the detail card, the money and the buy button in step with the chosen thing.
 * Once the screen has opened, ConnectShopItemGet asks one shop after the other, OnListed gathers
 * their pages, and ChangePage shows one of them. SelectItem is where a choice is made or dropped.
 * f_pages holds what was listed, while f_shopItemList is a copy of the open page that may be
 * filtered and sorted; both point to the same goods.
 */
#include "screens/shop/Shop.h"

#include "assets/ResourceLoader.h"
#include "backend/requests/NetworkManager.h"
#include "engine/Numbers.h"
#include "framework/Date.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "player/ItemEntities.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "screens/home/Header.h"
#include "screens/home/HomeFooter.h"
#include "screens/items/ItemGetDialog.h"
#include "screens/items/RewardDetail.h"
#include "screens/shop/ShopGoods.h"
#include "screens/shop/SkillMasterCharacterGuide.h"
#include "screens/team/CharacterDetail.h"
#include "script/story/Puppet.h"
#include "script/tutorial/Tutorials.h"
#include "ui/CounterDialogs.h"
#include "ui/MenuSprite.h"
#include "ui/MoneyDialogs.h"

#include <algorithm>

namespace Orvane {

using Network::ErrorType;

namespace {
constexpr std::string_view LIST = "scroll_view", ITEM_BUTTON = "button_card", DETAIL_BUTTON = "button_item";
// The position in this array is the page number, so TABS[i] belongs to f_pages[i].
constexpr std::string_view TABS[Shop::PAGE_MAX] = {"button_0", "button_1", "button_2", "button_3", "button_4"};
constexpr std::string_view FILTER_BUTTON = "button_filter";
/// The faces of clerks who do not look as they usually do.
constexpr std::pair<int32_t, int32_t> CLERK_FACES[] = {{149000701, 0}, {149000800, 0}, {140158513, 0}, {140028311, 1}};
// The one key under which the shops without a slot of their own share a remembered page.
constexpr int32_t OTHER_SHOPS = 99999999;
/// Between a page and what the clerk says about it.
constexpr int32_t INTRODUCTION_TIME = 30;

// Keeps what stands before the first line break. Without one, find gives npos and substr returns
// the whole name.
std::string TitleOf(const ShopInfo& shop) { return shop.name.substr(0, shop.name.find("<br>")); }
std::string LayoutOf(const std::string& name) { return "MenuPrefabs/" + name; }
bool IsNew(const Shop::ShopItem& item) { return item->entity->brandNew; }

/// One that was asked for alone says itself that it is closed.
std::vector<int32_t> OpenOf(std::vector<int32_t> shopIDs) {
  // The constructor takes front() of the result, so at least one ID has to be passed in.
  if (shopIDs.size() < 2) return shopIDs;
  const auto isClosed = [](int32_t ID) {
    return Data::GetShopInfo(ID) == nullptr || !Data::GetShopInfo(ID)->CanUse(Work().GetUnixTime());
  };
  std::vector<int32_t> open = shopIDs;
  std::erase_if(open, isClosed);
  // With all of them closed the first one asked for is kept, so that the list does not become
  // empty and the screen still has a shop to show.
  if (open.empty()) return {shopIDs.front()};
  // Unknown IDs were erased above, which is why the info can be read here without a test. Shops
  // with an equal sort value stay in the order they were asked for.
  std::ranges::stable_sort(open, {}, [](int32_t ID) { return Data::GetShopInfo(ID)->sort; });
  return open;
}
}  // namespace

// The initialisers lean on the order of the members in the class: f_shopInfo needs f_shopIDs, and
// the layout names need f_shopInfo. The names themselves must follow the order of the SPRITE_
// constants, because sprite() finds each by its index.
Shop::Shop(std::vector<int32_t> shopIDs, int32_t pageNo)
    : f_shopIDs(OpenOf(std::move(shopIDs))), f_shopInfo(Data::GetShopInfo(f_shopIDs.front())),
      f_menuSpriteNames{LayoutOf(f_shopInfo->backGroundPrefabName), LayoutOf(f_shopInfo->boardPrefabName),
                        LayoutOf(f_shopInfo->itemCardPrefabName),   "MenuPrefabs/Subs/sub_shop_40001_character_card",
                        "MenuPrefabs/Systems/child_footer_money",   "MenuPrefabs/Systems/button_simple_filter"},
      f_rowName(LayoutOf(f_shopInfo->scrollItemPrefabName)), f_pageNo(pageNo) {
  const auto saved = Choices().shopPageNo.find(pageSlot());
  // Page -1 is replaced here, so later code meets either a place or a category number. The latter
  // is turned into a place by ChangePage, once the goods are known.
  if (pageNo == -1) f_pageNo = saved != Choices().shopPageNo.end() ? saved->second : 0;
}

/// The two great shops remember their pages for themselves.
int32_t Shop::pageSlot() const {
  return f_shopInfo->ID == Define::SHOP_ID_VELQUINMART || f_shopInfo->ID == Define::SHOP_ID_HIHOUDO ? f_shopInfo->ID
                                                                                                    : OTHER_SHOPS;
}

// Life

void Shop::EnableAllButton() {
  SubScreen::EnableAllButton();
  // The base class has just enabled every button, so the open tab is switched off again. Before
  // the goods arrive there is no page, and f_pageNo may then lie far outside TABS.
  if (page() != nullptr) sprite(SPRITE_BASE).DisableButton(TABS[f_pageNo]);
}

void Shop::OnAwake() {
  SubScreen::OnAwake();
  SetName("Shop");
  SetPlayGuide(Define::URLType::PlayGuide_Shop);
  SetFooterButtons({Footer::Button::Back, Footer::Button::Center});
  TakeBars(TitleOf(*f_shopInfo));
  DisableButtonAtOpened();
  StandInFront();
}

void Shop::OnLoad() {
  resourceLoader()->LoadRsPrefab(f_menuSpriteNames, this, LOAD_PRIORITY_HIGH);
  resourceLoader()->LoadRsPrefab(f_rowName, this, LOAD_PRIORITY_HIGH);
}

void Shop::OnMenuSpriteSet() {
  // This has to come first, as sprite() reads from f_menuSprites.
  f_menuSprites = SetData(f_menuSpriteNames);
  for (const std::string_view tab : TABS) sprite(SPRITE_BASE).Hide(tab);
  for (const std::string_view part : {"text_message", "date", "total"}) sprite(SPRITE_BASE).Hide(part);
  for (const int32_t card : {SPRITE_ITEM_DETAIL, SPRITE_CHARACTER_DETAIL}) sprite(card).Hide();
  MenuSprite& money = sprite(SPRITE_EVENT_MONEY);
  money.Hide();
  money.SetRenderLayer(Define::RENDER_LAYER_FOOTER);
  money.SetDrawPriority(Footer::DRAW_PRIORITY_BUTTON + 1);
  money.SetAttachMode(AttachMode::Right);
  if (Footer* footer = Work().footer) footer->Hook(&money);
  // With no header to carry it, the filter button would stand loose on the screen and is hidden.
  if (Header* header = Work().header) header->SetRightButton(&sprite(SPRITE_FILTER_BUTTON));
  else sprite(SPRITE_FILTER_BUTTON).Hide();
  if (sellsBooks()) f_skillMasterCharacterGuide = AddTask(MakeTask<SkillMasterCharacterGuide>());
  if (Puppet::FindInfo(f_shopInfo->puppetID) != nullptr) {
    f_puppet = AddTask(MakeTask<Puppet>(f_shopInfo->puppetID, sprite(SPRITE_BASE).GetRenderLayer(),
                                        sprite(SPRITE_BASE).GetDrawPriority() + 1, true));
    // The clerk hangs on a point of the board, and the zero position below is therefore relative
    // to that point.
    f_puppet->Hook(sprite(SPRITE_BASE).GetGameObject("null_puppet"), false);
    f_puppet->SetPosition(engine::Vector3());
    for (const auto& [clerkID, face] : CLERK_FACES)
      if (clerkID == f_shopInfo->puppetID) f_puppet->SetFace(face, true);
  }
  EntryClerkMessage(f_shopInfo->messageGreeting);
  Open();
}

void Shop::OnOpen(int32_t groupNo) {
  SubScreen::OnOpen(groupNo);
  if (groupNo == 0) UpdateBuyButton();
}

void Shop::OnOpened(int32_t groupNo) {
  SubScreen::OnOpened(groupNo);
  if (groupNo != 0) return;
  if (f_shopInfo->ID == Define::SHOP_ID_RECYCLE) TUTORIAL::EVENT_SEND(TUTORIAL::EVENT::RECYCLE_SHOP_OPENED);
  UpdateFilterButton();
  ConnectShopItemGet();
}

void Shop::OnClose(int32_t groupNo) {
  SubScreen::OnClose(groupNo);
  if (groupNo != 0) return;
  // The dialog of new goods and the clerk's introduction may still be waiting on timers, and must
  // not come up while the screen closes.
  CancelTimerEventAll();
  CloseDialogs();
  // The header was given the address of a sprite of this screen and has to let go of it.
  if (Header* header = Work().header) header->ResetRightButton();
}

void Shop::OnDestroy() {
  SubScreen::OnDestroy();
  // If the screen ends before any listing, a category number may be stored here. The next visit
  // still resolves it in ChangePage.
  Choices().shopPageNo[pageSlot()] = f_pageNo;
}

void Shop::EntryClerkMessage(std::string_view message) {
  MenuSprite& board = sprite(SPRITE_BASE);
  board.SetShown(!message.empty(), "balloon");
  board.SetText(message, "text_talk_right");
}

// What is sold

void Shop::ConnectShopItemGet(size_t shop) {
  // Buttons stay off through the whole chain of requests. OnListed enables them after the last
  // shop, and a failure leaves the screen.
  DisableAllButton();
  ConnectServer(f_shopItemGet = Network::MakeRequest<Network::Connector::ShopItemGet>(f_shopIDs[shop]),
                CallbackMethodConnectEnded::Weak(
                    this, [this, shop](bool success, ErrorType, int32_t) { success ? OnListed(shop) : SubScreen::Leave(0); }));
}

void Shop::OnListed(size_t shop) {
  const ShopListing& listing = f_shopItemGet->response;
  // Pages without goods are dropped, so a page number counts only those that sell something.
  std::ranges::copy_if(listing.shopItemCategoryList, std::back_inserter(f_listedPages),
                       [](const ShopListing::Category& category) { return !category.shopItemList.empty(); });
  f_newGoods.insert(f_newGoods.end(), listing.newShopItemInfoList.begin(), listing.newShopItemInfoList.end());
  // The next request replaces f_shopItemGet, and with it the response that `listing` refers to.
  // All that is needed has to be copied before this line.
  if (shop + 1 < f_shopIDs.size()) return ConnectShopItemGet(shop + 1);
  // Pages are gathered aside and swapped in at once, so the old ones stay whole until the last
  // shop has answered. The exchange also empties the store for the next reload.
  f_pages = std::exchange(f_listedPages, {});
  // Being stable, the sort keeps pages of the same category in the order of their shops.
  std::ranges::stable_sort(f_pages, {}, [](const ShopListing::Category& page) { return page.info.category; });
  // There are only PAGE_MAX tabs and scroll values. Of seven pages the two with the highest
  // categories are dropped, as the cut comes after the sort.
  if (std::ssize(f_pages) > PAGE_MAX) f_pages.resize(PAGE_MAX);
  ChangePage(f_pageNo);
  // Comes after ChangePage, because EnableAllButton needs the final f_pageNo to know which tab
  // stays off.
  EnableAllButton();
  EnableMenuTouch();
  UnselectItem();
  if (!f_newGoods.empty()) EntryTimerEvent([this] { OnNewShopItemAdd(); }, 1);
}

void Shop::OnNewShopItemAdd() {
  std::vector<ItemGetDialog::GotItemInfo> goods;
  // The exchange empties f_newGoods, so a later reload does not announce the same goods again.
  // Each is shown by the first item it contains.
  for (const ShopItemInfo* info : std::exchange(f_newGoods, {})) goods.push_back({info->items.front().ID});
  CreateChildMenu(AddTask(MakeTask<NewItemAddDialog>(std::move(goods), Data::GetText("SHOP_NEW_ITEM_ADD_DIALOG", false))),
                  CHILD_MENU_NEW_ITEM_ADD_DIALOG)
      ->SetOpenSound(Define::SE::Information);
}

void Shop::ChangePage(int32_t pageNo) {
  MenuSprite& board = sprite(SPRITE_BASE);
  // Remembers how far the page being left was scrolled. On a reload it is the same page, and its
  // value is put back below.
  if (page() != nullptr) f_scrollValues[static_cast<size_t>(f_pageNo)] = board.GetScrollValue(LIST);
  // A number from PAGE_OF_CATEGORY on names a category, and is turned into the place of its page.
  // If no page sells it, the search ends at f_pages.size(), say 3 of 3 pages, and the next line
  // falls back to page 0.
  if (pageNo >= PAGE_OF_CATEGORY)
    pageNo = static_cast<int32_t>(
        std::ranges::find(f_pages, pageNo, [](const ShopListing::Category& page) { return PageOf(page.info.category); }) -
        f_pages.begin());
  // The cast turns a negative number into a huge one, so this single test catches both ends.
  f_pageNo = static_cast<size_t>(pageNo) < f_pages.size() ? pageNo : 0;
  for (int32_t i = 0; i < PAGE_MAX; ++i) {
    const bool used = static_cast<size_t>(i) < f_pages.size();
    board.SetShown(used, TABS[i]);
    if (!used) continue;
    const ShopListing::Category& tab = f_pages[static_cast<size_t>(i)];
    const ShopItemCategoryInfo* kind = Data::GetShopItemCategoryInfo(tab.info.category);
    board.SetText(kind != nullptr ? kind->name : "", {"text_label", TABS[i]});
    board.SetShown(std::ranges::any_of(tab.shopItemList, IsNew), {"notice", TABS[i]});
    const int32_t moneyID = ShopGoods::FindTradedMoney(tab);
    board.SetShown(moneyID != -1, {"texture_item", TABS[i]});
    if (moneyID != -1) ShopGoods::SetMoney(board, moneyID, {"texture_item", TABS[i]}, this);
    board.SetSwitchImageNo(i == f_pageNo, TABS[i]);
    i == f_pageNo ? board.DisableButton(TABS[i]) : board.EnableButton(TABS[i]);
  }
  UpdateItemList(false);
  // The scroll value is set only after the list has been filled with the goods of the new page.
  board.SetScrollValue(f_scrollValues[static_cast<size_t>(f_pageNo)], LIST);
  UnselectItem();
  if (page() != nullptr)
    EntryTimerEvent([this, introduction = page()->info.messagePageIntroduction] { EntryClerkMessage(introduction); },
                    INTRODUCTION_TIME);
}

void Shop::UpdateItemList(bool scrollKeep) {
  MenuSprite& board = sprite(SPRITE_BASE);
  const float scroll = board.GetScrollValue(LIST);
  // A copy of the list, so that filtering and sorting leave the page whole. The goods are shared
  // pointers, so a change to brandNew is seen in both.
  f_shopItemList = page() != nullptr ? page()->shopItemList : std::vector<ShopItem>();
  if (sellsBooks()) {
    // Whatever teaches no move keeps its place behind the books.
    std::erase_if(f_shopItemList, [this](const ShopItem& item) {
      return ShopGoods::MoveOf(*item) != nullptr && SpecialMoveSortDialog::CanFiltered(*ShopGoods::MoveOf(*item), f_sort);
    });
    // `others` begins where the books end. With books A and B and a thing x, the order A x B
    // becomes A B x, and just A and B are sorted below. IsBefore takes references to moves, so x
    // must not reach it.
    const auto others =
        std::ranges::stable_partition(f_shopItemList, [](const ShopItem& item) { return ShopGoods::MoveOf(*item) != nullptr; });
    std::stable_sort(f_shopItemList.begin(), others.begin(), [this](const ShopItem& a, const ShopItem& b) {
      return SpecialMoveSortDialog::IsBefore(*ShopGoods::MoveOf(*a), *ShopGoods::MoveOf(*b), f_sort);
    });
  }
  const int32_t items = static_cast<int32_t>(f_shopItemList.size());
  board.SetShown(items == 0, "text_message");
  // The text shows only when the list is empty. If the page itself has goods, the filter must have
  // removed them, and the message says so.
  const bool filtered = page() != nullptr && !page()->shopItemList.empty();
  board.SetText(Data::GetText(filtered ? "BELONGINGS_EMPTY_FILTER" : "SHOP_NONE_PRODUCT", false), "text_message");
  UpdateNotes();
  SetList(board, f_rowName, ITEM_SPRITE_NUM, items, LIST);
  if (scrollKeep) board.SetScrollValue(scroll, LIST);
}

/// When the last of the page is taken from the shelf, and how full the wardrobe is.
void Shop::UpdateNotes() {
  MenuSprite& board = sprite(SPRITE_BASE);
  int64_t closeDate = 0;
  // The latest date counts, not the next one: dates of 0, 500 and 900 give 900. If all are zero,
  // no date is shown.
  for (const ShopItem& item : f_shopItemList) closeDate = std::max(closeDate, item->closeDate);
  // The shop of the training ground never closes, whatever its goods do.
  const bool limited =
      closeDate > 0 && (page() == nullptr || ShopGoods::FindTradedMoney(*page()) != Define::ITEM_ID_TRAINING_GROUND_COIN);
  board.SetShown(limited, "date");
  if (limited)
    board.SetText(engine::FormatText(Data::GetText("HOME_UNTIL", true), Date::UnixTimeToString(closeDate, "MM/dd HH:mm")),
                  "text_date");
  const bool equipment = std::ranges::any_of(f_shopItemList, [](const ShopItem& item) {
    return Reward::GetItemType(item->info->items.front().ID) == Reward::ItemType::Equipment;
  });
  board.SetShown(equipment, "total");
  board.SetText(engine::FormatText("{0:N0}/{1:N0}", Work().serverSaveData->equipmentList.size(), Define::EQUIPMENT_MAX),
                "text_total");
}

void Shop::UpdateEventMoney() {
  // A chosen thing decides alone: if it is not traded, the money is hidden even on a page that
  // trades. With nothing chosen the page decides.
  const int32_t moneyID = f_selectedItem != nullptr
                              ? ShopGoods::IsTraded(*f_selectedItem->info) ? f_selectedItem->info->moneyID : -1
                          : page() != nullptr ? ShopGoods::FindTradedMoney(*page())
                                              : -1;
  MenuSprite& money = sprite(SPRITE_EVENT_MONEY);
  money.SetShown(moneyID != -1);
  const int32_t num = moneyID != -1 ? Reward::GetNumPossessions(moneyID) : 0;
  // Another kind of money starts a new counter at its own amount, rather than counting over from
  // the old one. With the same money only the difference is added: from 120 to 90 it is Add(-30,
  // 90).
  if (std::exchange(f_eventMoneyID, moneyID) != moneyID) {
    ShopGoods::SetMoney(money, moneyID, "texture_item", this);
    f_eventMoneyValue.emplace(num, &money, "text_value", std::string_view(), Define::SE::PointConsume, Define::SE::PointConsume);
    f_eventMoneyValue->Update(true);
  } else if (f_eventMoneyValue && f_eventMoneyValue->currentValue != num) {
    f_eventMoneyValue->Add(num - f_eventMoneyValue->currentValue, num);
  }
}

void Shop::OnScrolling(MenuSprite* row, int32_t index) {
  // The list may ask for rows beyond the last of the goods, which have nothing to show.
  if (index < 0 || index >= std::ssize(f_shopItemList)) return;
  const ShopListing::ShopItem& item = *f_shopItemList[static_cast<size_t>(index)];
  ShopGoods::ShowRow(*row, item, this);
  SetItemIcon(*row, item.info->items.front().ID);
  // Rows are reused while scrolling, so the cursor must be switched off here as well as on.
  row->SetShown(index == f_selectedIndex, "anim_cursor");
}

// The chosen thing

void Shop::SelectItem(int32_t itemIndex) {
  // Whoever has looked at it knows it.
  if (f_selectedItem != nullptr) f_selectedItem->entity->brandNew = false;
  // UnselectItem passes -1, which the cast makes larger than any size. Such an index, or one past
  // the end, clears the choice.
  f_selectedIndex = static_cast<size_t>(itemIndex) < f_shopItemList.size() ? itemIndex : -1;
  f_selectedItem = f_selectedIndex >= 0 ? f_shopItemList[static_cast<size_t>(f_selectedIndex)] : nullptr;
  for (const auto& row : GetMenuSprites(GROUP_LIST)) {
    const int32_t index = sprite(SPRITE_BASE).GetScrollIndexOfItem(row, LIST);
    // A row without a place in the list may have a negative index too, and would match -1 when
    // nothing is chosen. Hence the second test.
    row->SetShown(index == f_selectedIndex && index >= 0, "anim_cursor");
    if (static_cast<size_t>(index) < f_shopItemList.size())
      row->SetShown(IsNew(f_shopItemList[static_cast<size_t>(index)]), "notice");
  }
  f_detailMode = DetailMode::Detail;
  UpdateDetail();
  UpdateBuyButton();
  UpdateEventMoney();
  // The guide exists just in the shop that sells books.
  if (f_skillMasterCharacterGuide == nullptr) return;
  const SpecialMoveInfo* move = f_selectedItem != nullptr ? ShopGoods::MoveOf(*f_selectedItem) : nullptr;
  f_skillMasterCharacterGuide->SetSpecialMove(move);
  MakeRoomForTeam(move != nullptr);
}

/// The team that a book would help stands where the list ends otherwise.
void Shop::MakeRoomForTeam(bool shown) {
  constexpr float TEAM_HEIGHT = 136, MARGINS = 16;
  MenuSprite& board = sprite(SPRITE_BASE);
  if (std::exchange(f_teamShown, shown) != shown) {
    // The size changes by a difference, so it may be applied only when the state really changes. A
    // second call with the same value would shrink the list again.
    board.SetSize(board.GetSize(LIST) - engine::Vector2{0, shown ? TEAM_HEIGHT : -TEAM_HEIGHT}, LIST);
    // Shrinking by 136 takes 68 from each end of a centred list. The shift by half the height
    // moves the whole gap to one end.
    board.SetPositionOffset({0, shown ? TEAM_HEIGHT / 2 : 0, 0}, LIST);
  }
  const MenuSprites rows = GetMenuSprites(GROUP_LIST);
  if (rows.empty()) return;
  const float row = rows.front()->GetSize().y, height = board.GetSize(LIST).y - MARGINS;
  // The chosen book stays in sight, and a list that was shorter at its end does not have to spring back.
  const float last = std::max(static_cast<float>(f_shopItemList.size()) * row - height, 0.0f);
  const float chosen = shown ? static_cast<float>(f_selectedIndex + 1) * row - height : 0;
  // With rows of 100, a visible height of 400 and ten goods, `last` is 600. If the seventh is
  // chosen, `chosen` is 300: a list at 0 moves to 300, one at 450 stays, and one at 650 goes back
  // to 600.
  board.SetScrollValue(std::max(std::min(board.GetScrollValue(LIST), last), chosen), LIST);
}

void Shop::UpdateFilterButton() {
  sprite(SPRITE_FILTER_BUTTON).SetSwitchImageNo(SpecialMoveSortDialog::IsFilterActive(f_sort), FILTER_BUTTON);
  Header* header = Work().header;
  if (header == nullptr) return;
  sellsBooks() ? header->ShowRightButton() : header->HideRightButton();
  sellsBooks() ? header->EnableRightButton() : header->DisableRightButton();
}

void Shop::OnUpdate() {
  SubScreen::OnUpdate();
  if (f_eventMoneyValue) f_eventMoneyValue->Update(false);
  if (!IsOpened()) return;
  // With a new day, what was sold out may be had again.
  const auto isOld = [now = Work().GetUnixTime()](const ShopItem& item) { return item->IsUpdateResetDate(now); };
  // A reload drops the choice, so it waits while something that can still be had is chosen or a
  // child menu is open.
  if ((f_selectedItem == nullptr || ShopGoods::IsSoldOut(*f_selectedItem)) && GetNumChildMenus() == 0 &&
      std::ranges::any_of(f_shopItemList, isOld)) {
    // With the list empty, the test above fails on the following frames, and the request is not
    // sent again while the answer is on its way.
    f_shopItemList.clear();
    return ConnectShopItemGet();
  }
  if (f_selectedItem == nullptr) return;
  UpdateLimitTime();
  UpdateSpecialMoveCards();
}

void Shop::UpdateBuyButton() {
  Footer* footer = Work().footer;
  if (footer == nullptr) return;
  const bool can = f_selectedItem != nullptr && !ShopGoods::IsSoldOut(*f_selectedItem) && MaxCount(*f_selectedItem) > 0;
  // The label follows the same rule as the money: the chosen thing first, otherwise the page.
  const bool traded = f_selectedItem != nullptr ? ShopGoods::IsTraded(*f_selectedItem->info)
                                                : page() != nullptr && ShopGoods::FindTradedMoney(*page()) != -1;
  footer->SetButtonLabel(Footer::Button::Center,
                         Data::GetText(traded ? "SHOP_FOOTER_BUTTON_EXCHANGE_LABEL" : "SHOP_FOOTER_BUTTON_LABEL", false));
  AllowButtonOfFooter(can, Footer::Button::Center);
}

void Shop::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0) return;
  SelectItem(itemIndex);
  // A touch anywhere on the row chooses it, but only the button of its item also opens the
  // details. The type of the first item decides which screen that is.
  if (buttonName != DETAIL_BUTTON || f_selectedItem == nullptr) return;
  const int32_t itemID = f_selectedItem->info->items.front().ID;
  if (Reward::GetType(itemID) == RewardType::Character)
    CreateChildMenu(AddTask(CharacterDetail::AtBest(itemID)), CHILD_MENU_CHARACTER_DETAIL);
  else CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(itemID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
}

void Shop::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  // A name that is no tab gives the end of TABS, which is tested further down before the
  // difference is used as a page number.
  const auto* tab = std::ranges::find(TABS, buttonName);
  if (!CanMenuTouch() || GetNumChildMenus() > 0) return;
  if (buttonName == FILTER_BUTTON)
    CreateChildMenu(AddTask(MakeTask<SpecialMoveSortDialog>(f_sort, SpecialMoveSortDialog::DisplayMode::Shop)),
                    CHILD_MENU_SPECIAL_MOVE_SORT);
  if (const auto detailMode = FindDetailMode(buttonName); detailMode && f_selectedItem != nullptr) {
    f_detailMode = *detailMode;
    UpdateItemDetail();
  }
  if (tab == std::end(TABS) || tab - TABS == f_pageNo) return;
  // The page has been seen.
  if (page() != nullptr)
    for (const ShopItem& item : page()->shopItemList) item->entity->brandNew = false;
  ChangePage(static_cast<int32_t>(tab - TABS));
}

// The way out

void Shop::OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) {
  // Leaving and buying both talk to the server, so neither may start while another request is
  // running.
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || Work().network->IsConnecting()) return;
  if (button == Footer::Button::Back) Save();
  if (button == Footer::Button::Center && f_selectedItem != nullptr) OnBuyButton();
}

void Shop::Save() {
  DisableAllButton();
  if (page() != nullptr)
    for (const ShopItem& item : page()->shopItemList) item->entity->brandNew = false;
  // The result is ignored: the player leaves the shop even if saving fails. Marks are cleared for
  // the open page only, and those of pages never opened remain.
  SavePlayerData(CallbackMethodConnectEnded::Weak(this, [this](bool, ErrorType, int32_t) { SubScreen::Leave(0); }));
}

}  // namespace Orvane
