#pragma once

#include "backend/requests/ItemRecycle.h"
#include "screens/belongings/BelongingList.h"
#include "screens/items/DetailPages.h"
#include "ui/SubScreen.h"
#include "ui/UpDownValue.h"

#include <array>
#include <optional>

namespace Orvane {

class ItemExchangeDialog;

/// What the player carries, on five pages, with a card about the chosen thing. In exchange mode the player chooses what to turn
/// into coins instead.
class Belongings final : public SubScreen {
 public:
  enum class Mode : int32_t { View, Exchange, Num };

  /// Rows that exist, and the things in each.
  static constexpr int32_t LIST_SPRITE_NUM = 6, LIST_BUTTON_NUM = 4;
  /// Longer names end in an ellipsis.
  static constexpr size_t ITEM_NAME_LENGTH_MAX = 18;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnDestroy() override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  /// Where the player was on a page. Each mode has its own.
  struct Place {
    int32_t selectedIndex = 0;
    float scrollValue = 0;
  };

  Place& place() { return f_places[static_cast<size_t>(f_mode)][static_cast<size_t>(f_pageNo)]; }
  /// Null on an empty page.
  const BelongingItem* selected();

  // The list
  void ChangePage(int32_t pageNo);
  void UpdateItemList();
  void UpdateItems();
  void ShowItem(MenuSprite& row, std::string_view cell, const BelongingItem* item, bool chosen);
  void UpdateTitle();
  void UpdateFilterButton();

  // The card
  void ChangeDetailMode(DetailMode detailMode);
  void UpdateItemDetail();

  // The exchange
  void ChangeMode(Mode mode);
  void ToggleExchange(BelongingItem& item);
  void ResetItemSelect();
  void UpdateExchangeFooter();
  void UpdateExchangeInfo();
  void OpenItemExchangeDialog();
  void ConnectItemRecycle();
  void OnConnectedItemRecycle(bool success);

  engine::Ref<MenuSprite> f_board, f_detail, f_exchangeInfo, f_filterButton;
  BelongingList f_list;
  int32_t f_pageNo = 0;
  Mode f_mode = Mode::View;
  DetailMode f_detailMode = DetailMode::Detail;
  std::array<std::array<Place, BelongingList::PAGE_NUM>, static_cast<size_t>(Mode::Num)> f_places{};
  ListSort f_sort = SpecialMoveSortDialog::GetDefaultSort(SpecialMoveSortDialog::DisplayMode::Belongings);
  engine::Own<SpecialMoveSortDialog> f_sortDialog;
  std::optional<UpDownValue> f_coins;
  engine::Ref<ItemExchangeDialog> f_itemExchangeDialog;
  engine::Own<Network::Connector::ItemRecycle> f_itemRecycle;
};

}  // namespace Orvane
