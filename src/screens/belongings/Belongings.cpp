/*
 * Runs the bag screen: a scrolling board with four things to a row, five page buttons and, in view
 * mode, a card about the chosen thing. ChangePage and UpdateItemList rebuild f_list for the
 * current page, sort and mode, and the row callbacks draw their cells out of it. What was chosen
 * and how far a page was scrolled lives in place(), which depends on both f_mode and f_pageNo, so
 * the scroll value has to be stored before either of them changes. The exchange half of the class
 * shares f_list, the mode and the footer.
 */
#include "screens/belongings/Belongings.h"

#include "assets/ResourceLoader.h"
#include "engine/Numbers.h"
#include "engine/Text.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "masterdata/Data.h"
#include "masterdata/Items.h"
#include "masterdata/SpecialMoves.h"
#include "player/ServerSaveData.h"
#include "rules/Choices.h"
#include "rules/Flags.h"
#include "screens/home/Header.h"
#include "screens/items/RewardDetail.h"
#include "ui/MenuSprite.h"
#include "ui/Signs.h"

#include <algorithm>

namespace Orvane {

namespace {

// OnMenuSpriteSet takes the sprites by position, so this order has to match the indices there.
constexpr std::array<std::string_view, 4> LAYOUTS{"MenuPrefabs/Subs/sub_item_board", "MenuPrefabs/Subs/sub_item_detail",
                                                  "MenuPrefabs/Subs/sub_item_exchange_detail", "MenuPrefabs/Systems/button_simple_filter"};
constexpr std::string_view ROW = "MenuPrefabs/Systems/child_scroll_item_0",
                           CUSTOM_BUTTON = "MenuPrefabs/Systems/buttons_footer_item", LIST = "scroll_view";
// The position of a name is the page number, in both directions: IndexOf turns a pressed button
// back into its page.
constexpr std::array<std::string_view, BelongingList::PAGE_NUM> PageButtonNames{"button_0", "button_1", "button_2", "button_3",
                                                                                "button_4"};
// Some names are the same as those of the page buttons. They are told apart by where the press
// arrives: in OnScrollButtonDecidedEnd for a cell, in OnButtonDecidedEnd for a page.
constexpr std::array<std::string_view, Belongings::LIST_BUTTON_NUM> ListButtonNames{"button_1", "button_2", "button_3",
                                                                                    "button_4"};

// The number decides what happens on exit: after 200 OnChildMenuExited rebuilds the list if the
// sort was changed, after 300 it does nothing more.
constexpr int32_t CHILD_MENU_SPECIAL_MOVE_SORT = 200, CHILD_MENU_REWARD_DETAIL_DIALOG = 300;

/// As it fits below a picture. That a book is one can be seen there, and its title would take up all the room.
std::string ShortNameOf(const ItemInfo& info) {
  // A name of 17 units stays whole. From 18 on it is cut to its first 17, and the ellipsis makes
  // 18.
  const SecretBookInfo* book = Data::GetSecretBookInfo(info.ID);
  const std::string& name = book != nullptr && book->specialMoveInfo != nullptr ? book->specialMoveInfo->name : info.name;
  return engine::CountUnits(name) < Belongings::ITEM_NAME_LENGTH_MAX
             ? name
             : std::string(engine::CutUnits(name, 0, Belongings::ITEM_NAME_LENGTH_MAX - 1)) + "…";
}

// An unknown name gives the size of the list, which the callers compare against before they use
// the result.
size_t IndexOf(std::span<const std::string_view> names, std::string_view name) {
  return static_cast<size_t>(std::ranges::find(names, name) - names.begin());
}

}  // namespace

// Life

void Belongings::OnAwake() {
  SubScreen::OnAwake();
  SetName("Belongings");
  SetPlayGuide(Define::URLType::PlayGuide_Belonging);
  // The custom button is the way into the exchange. UpdateExchangeFooter asks the same flag, so
  // the button does not come in later by that way.
  if (Flags().itemExchangeReleased) SetFooterButtons({Footer::Button::Back, Footer::Button::Custom});
  else SetFooterButtons({Footer::Button::Back});
  // The page number indexes f_places and the categories, so a stored value outside the range is
  // pulled in: 7 becomes 4, and -1 becomes 0.
  f_pageNo = std::clamp(Choices().belongingsPageNo, 0, BelongingList::PAGE_NUM - 1);
}

void Belongings::OnLoad() {
  resourceLoader()->LoadRsPrefab(LAYOUTS, this);
  resourceLoader()->LoadRsPrefab({ROW, CUSTOM_BUTTON}, this);
}

void Belongings::OnMenuSpriteSet() {
  const MenuSprites sprites = SetData(LAYOUTS);
  f_board = sprites[0];
  f_detail = sprites[1];
  f_exchangeInfo = sprites[2];
  f_filterButton = sprites[3];
  // The screen begins in view mode, and ChangeMode shows this panel when the exchange starts.
  f_exchangeInfo->Hide();
  const int32_t coins = Reward::GetNumPossessions(BelongingList::COIN_ID);
  // UpdateExchangeInfo uses the counter without asking whether it exists, so it has to be made
  // here, before any button can lead there.
  f_coins.emplace(coins, f_exchangeInfo, "text_item_count", "coin_0", Define::SE::PointConsume, Define::SE::PointConsume, false,
                  "×");
  f_coins->Update(true);
  if (Work().header) Work().header->SetRightButton(f_filterButton);
  else f_filterButton->Hide();
  // The table needs a category for each page button, in the same order.
  const auto& categories = Data::GetBelongingsInfo()->categories;
  for (size_t i = 0; i < PageButtonNames.size(); ++i) f_board->SetText(categories[i].name, {"text_label", PageButtonNames[i]});
  if (Work().footer) Work().footer->SetCustomButtonPrefab(CUSTOM_BUTTON);
  // The first page goes the same way as a pressed one, so that buttons, filter, list, card and
  // title are all set up once.
  ChangePage(f_pageNo);
  Open();
}

void Belongings::OnUpdate() {
  SubScreen::OnUpdate();
  // The counter does not exist until the sprites are set.
  if (f_coins) f_coins->Update(false);
}

/// The shop for coins, which opens in front of this, has tickets as well.
void Belongings::OnSignal(int32_t signalCode) {
  SubScreen::OnSignal(signalCode);
  // The signal can come before the board is there, and then there is nothing to refresh.
  if (signalCode != Define::SIGNAL_REALMONEY_SHOP_END || f_board == nullptr) return;
  // Tickets may shift the places in the list, so the chosen thing is looked up again by its
  // address after the rebuild. The pointer is compared, not read. If it is not found, the index
  // stays as UpdateItemList left it.
  const BelongingItem* chosen = selected();
  place().scrollValue = f_board->GetScrollValue(LIST);
  UpdateItemList();
  const auto& items = f_list.items();
  const auto index = std::ranges::find(items, chosen, [](const auto& item) { return item.get(); }) - items.begin();
  if (index == std::ssize(items)) return;
  place().selectedIndex = static_cast<int32_t>(index);
  // UpdateItemList has filled the card by the old index, so cursor and card are drawn again for
  // the new one.
  UpdateItems();
  UpdateItemDetail();
}

void Belongings::OnDestroy() {
  SubScreen::OnDestroy();
  if (Work().header) Work().header->ResetRightButton();
  // OnAwake of the next visit opens this page again.
  Choices().belongingsPageNo = f_pageNo;
}

// The list

const BelongingItem* Belongings::selected() {
  // As an unsigned number a negative index becomes huge, so the one comparison below catches both
  // ends.
  const auto index = static_cast<size_t>(place().selectedIndex);
  return index < f_list.items().size() ? f_list.items()[index].get() : nullptr;
}

void Belongings::ChangePage(int32_t pageNo) {
  // Here place() still means the page that is being left. After the next line the value would land
  // on the wrong page.
  place().scrollValue = f_board->GetScrollValue(LIST);
  f_pageNo = pageNo;
  for (size_t i = 0; i < PageButtonNames.size(); ++i) {
    const bool shown = i == static_cast<size_t>(pageNo);
    f_board->SetSwitchImageNo(shown, PageButtonNames[i]);
    // The open page cannot be pressed again.
    shown ? f_board->DisableButton(PageButtonNames[i]) : f_board->EnableButton(PageButtonNames[i]);
  }
  UpdateFilterButton();
  UpdateItemList();
  UpdateTitle();
}

void Belongings::UpdateItemList() {
  f_list.Update(f_pageNo, f_sort, f_mode == Mode::Exchange);
  const auto count = static_cast<int32_t>(f_list.items().size());
  // A shorter list pulls the choice back to its last thing: with three things, index 5 becomes 2.
  // An empty list gives 0, for which selected() returns null.
  if (place().selectedIndex >= count) place().selectedIndex = std::max(count - 1, 0);
  // Rounded up, so that a last row that is partly filled counts too: nine things give (9 + 3) / 4
  // = 3 rows.
  SetList(*f_board, ROW, LIST_SPRITE_NUM, (count + LIST_BUTTON_NUM - 1) / LIST_BUTTON_NUM, LIST);
  // The stored scroll value goes back in after the list has its new rows.
  f_board->SetScrollValue(place().scrollValue, LIST);
  // On the filter page an active filter explains the emptiness before the mode does.
  const bool filtered = f_pageNo == BelongingList::PAGE_FILTER && SpecialMoveSortDialog::IsFilterActive(f_sort);
  f_board->SetText(Data::GetText(filtered                   ? "BELONGINGS_EMPTY_FILTER"
                                 : f_mode == Mode::Exchange ? "BELONGINGS_EMPTY_EXCHANGE"
                                                            : "BELONGINGS_EMPTY", true),
                   {"text", "guide_empty"});
  f_board->SetShown(count == 0, "guide_empty");
  // The total counts all equipment the player owns, not what the page shows, and it appears only
  // where the page has some.
  const bool equipment = std::ranges::any_of(f_list.items(), [](const auto& item) { return item->equipmentEntity != nullptr; });
  f_board->SetShown(equipment, "total");
  f_board->SetText(engine::FormatText("{0:N0}/{1:N0}", Work().serverSaveData->equipmentList.size(), Define::EQUIPMENT_MAX),
                   "text_total");
  // Each rebuild turns the card back to its first text and fills it for the thing that is chosen
  // now.
  ChangeDetailMode(DetailMode::Detail);
}

// Redraws the rows in place, without a rebuild, so the list stays where it is scrolled.
void Belongings::UpdateItems() {
  for (const auto& row : GetMenuSprites(GROUP_LIST)) OnScrolling(row, f_board->GetScrollIndexOfItem(row, LIST));
}

void Belongings::OnScrolling(MenuSprite* row, int32_t index) {
  if (index < 0) return;
  for (int32_t cell = 0; cell < LIST_BUTTON_NUM; ++cell) {
    // Row 2, cell 3 is thing 2 * 4 + 3 = 11. Past the end ShowItem gets null and hides the cell.
    const int32_t item = index * LIST_BUTTON_NUM + cell;
    const bool filled = item < std::ssize(f_list.items());
    ShowItem(*row, ListButtonNames[static_cast<size_t>(cell)], filled ? f_list.items()[static_cast<size_t>(item)].get() : nullptr,
             item == place().selectedIndex);
  }
}

// Rows are used again for other things while the list scrolls, so each part is set both ways,
// shown or hidden, and nothing stays from the thing before.
void Belongings::ShowItem(MenuSprite& row, std::string_view cell, const BelongingItem* item, bool chosen) {
  const ItemInfo* info = item != nullptr ? Data::GetItemInfo(item->ID) : nullptr;
  row.SetShown(info != nullptr, cell);
  if (info == nullptr) return;
  const bool exchange = f_mode == Mode::Exchange,
             equipped = exchange && item->equipmentEntity != nullptr && BelongingList::IsEquipped(*item->equipmentEntity);
  SetPicture(row, "Textures/Items/" + info->iconFileName, {"texture_item", cell});
  const std::string condition = ConditionSignOf(item->ID);
  row.SetShown(!condition.empty(), {"status_condition", cell});
  if (!condition.empty()) row.SetImage(condition, {"status_condition", cell});
  row.SetText(ShortNameOf(*info), {"text_name", cell});
  // In view mode a number appears from two on. In exchange mode it gives way to the fraction
  // below.
  row.SetText(exchange || item->num < 2 ? std::string() : engine::FormatText("×{0:N0}", item->num), {"text_item_count", cell});
  row.SetShown(!exchange && chosen, {"cursor", cell});
  // An entry of equipment is a single piece, so it gets the check mark but no fraction.
  row.SetShown(exchange && item->equipmentEntity == nullptr, {"item_exchange", cell});
  row.SetText(engine::FormatText("{0:N0}/{1:N0}", item->numRecycles, item->num), {"text_item_exchange", cell});
  row.SetShown(exchange && item->seleced, {"check_mark", cell});
  row.SetShown(equipped, {"select_mark", cell});
  // What somebody wears cannot be chosen for the exchange, and this is where that is prevented:
  // ToggleExchange itself does not ask.
  row.InvalidateButton(equipped, cell);
  equipped ? row.DisableButton(cell) : row.EnableButton(cell);
}

void Belongings::OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const size_t cell = IndexOf(ListButtonNames, buttonName);
  const size_t index = static_cast<size_t>(itemIndex) * ListButtonNames.size() + cell;
  if (!CanMenuTouch() || GetNumChildMenus() > 0 || cell == ListButtonNames.size() || index >= f_list.items().size()) return;
  // The old index comes back while the new one is stored, so this is true for a second press on
  // the same thing. As places begin at index 0, a first press on the first thing counts as a
  // second one.
  const bool again = std::exchange(place().selectedIndex, static_cast<int32_t>(index)) == static_cast<int32_t>(index);
  // ToggleExchange redraws the rows itself.
  if (f_mode == Mode::Exchange) return ToggleExchange(*f_list.items()[index]);
  if (again) CreateChildMenu(AddTask(MakeTask<RewardDetailDialog>(f_list.items()[index]->ID)), CHILD_MENU_REWARD_DETAIL_DIALOG);
  else ChangeDetailMode(DetailMode::Detail);
  UpdateItems();
}

void Belongings::UpdateTitle() {
  const std::string title =
      Data::GetText(f_mode == Mode::Exchange ? "BELONGINGS_EXCHANGE_HEADER_TITLE" : "BELONGINGS_HEADER_TITLE", true);
  TakeBars(title + " " + Data::GetBelongingsInfo()->categories[static_cast<size_t>(f_pageNo)].name);
}

void Belongings::UpdateFilterButton() {
  f_filterButton->SetSwitchImageNo(SpecialMoveSortDialog::IsFilterActive(f_sort), "button_filter");
  // Without a header the button was hidden from the start.
  if (!Work().header) return;
  const bool shown = f_pageNo == BelongingList::PAGE_FILTER;
  shown ? Work().header->ShowRightButton() : Work().header->HideRightButton();
  shown ? Work().header->EnableRightButton() : Work().header->DisableRightButton();
}

// The card

void Belongings::ChangeDetailMode(DetailMode detailMode) {
  f_detailMode = detailMode;
  UpdateItemDetail();
}

void Belongings::UpdateItemDetail() {
  const BelongingItem* item = selected();
  f_detail->SetShown(item != nullptr && f_mode == Mode::View);
  // In exchange mode the coin panel is shown instead of the card.
  if (item == nullptr || f_mode != Mode::View) return;
  SetItemIcon(*f_detail, item->ID);
  f_detail->SetText(Reward::GetName(item->ID), "text_item_name");
  // An entry of equipment stands for one piece, so the stock is asked for by ID.
  f_detail->SetText(engine::ToText(item->equipmentEntity != nullptr ? Reward::GetNumPossessions(item->ID) : item->num),
                    "text_stock");
  ShowDetailPage(*f_detail, item->ID, f_detailMode, "text_item_detail");
}

void Belongings::OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  if (!CanMenuTouch() || GetNumChildMenus() > 0) return;
  // A page button ends here even if its page is already open, so its name is not tried as anything
  // else.
  if (const size_t page = IndexOf(PageButtonNames, buttonName); page < PageButtonNames.size())
    return static_cast<int32_t>(page) != f_pageNo ? ChangePage(static_cast<int32_t>(page)) : void();
  if (const auto detailMode = FindDetailMode(buttonName)) return ChangeDetailMode(*detailMode);
  if (buttonName != "button_filter") return;
  // Kept as a member because OnChildMenuExited reads the exit code from it.
  f_sortDialog = MakeTask<SpecialMoveSortDialog>(f_sort, SpecialMoveSortDialog::DisplayMode::Belongings);
  CreateChildMenu(AddTask(f_sortDialog), CHILD_MENU_SPECIAL_MOVE_SORT);
}

}  // namespace Orvane
