#pragma once

#include "backend/requests/ShopRequests.h"
#include "screens/items/DetailPages.h"
#include "screens/items/SpecialMoveSort.h"
#include "ui/SubScreen.h"
#include "ui/UpDownValue.h"

#include <array>
#include <optional>

namespace Orvane {

class CoinSelectDialog;
class Puppet;
class RegisterDialog;
class SkillMasterCharacterGuide;
class SpecialMoveCard;

/// A shop: pages of things with their prices, a clerk who talks, a card about the chosen thing, and a button that buys it.
class Shop final : public SubScreen {
 public:
  using ShopItem = std::shared_ptr<ShopListing::ShopItem>;
  static constexpr int32_t PAGE_MAX = 5, PAGE_OF_CATEGORY = 100;
  /// A page by what it sells: its place among the others changes with the goods.
  static constexpr int32_t PageOf(Define::ShopItemCategory category) { return PAGE_OF_CATEGORY + +category; }
  /// Pages of the main shop: what helps tired legs and empty purses, whoever practises, and whoever has learnt all there is.
  static constexpr int32_t VELQUINMART_PAGE_RECOVERY = PAGE_OF_CATEGORY + +Define::ShopItemCategory::Recovery;
  static constexpr int32_t VELQUINMART_PAGE_TRAINING = PAGE_OF_CATEGORY + +Define::ShopItemCategory::Strengthen;
  static constexpr int32_t VELQUINMART_PAGE_RANKUP = PAGE_OF_CATEGORY + +Define::ShopItemCategory::LimitOver;

  /// A place, or `PageOf`. Page -1 is where the player was last.
  explicit Shop(int32_t shopID, int32_t pageNo = -1) : Shop(std::vector{shopID}, pageNo) {}
  /// Those that are open now share their pages, and the clerk of the first.
  explicit Shop(std::vector<int32_t> shopIDs, int32_t pageNo = -1);

  /// All but the tab of the page that is open.
  void EnableAllButton() override;
  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnDestroy() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  using SubScreen::OnScrolling;
  void OnScrolling(MenuSprite* row, int32_t index) override;
  using SubScreen::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnButtonDecidedEndOfChildMenu(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo,
                                     int32_t childMenuNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t {
    SPRITE_BG, SPRITE_BASE, SPRITE_ITEM_DETAIL, SPRITE_CHARACTER_DETAIL, SPRITE_EVENT_MONEY, SPRITE_FILTER_BUTTON, SPRITE_NUM
  };
  enum : int32_t {
    CHILD_MENU_REGISTER_DIALOG = 100, CHILD_MENU_ITEM_GET_DIALOG = 200, CHILD_MENU_CHARACTER_GET = 300,
    CHILD_MENU_NEW_ITEM_ADD_DIALOG = 600, CHILD_MENU_COIN_SELECT_DIALOG = 700, CHILD_MENU_TEMPORARY_SHOP = 800,
    CHILD_MENU_REWARD_DETAIL_DIALOG = 900, CHILD_MENU_CHARACTER_DETAIL = 910, CHILD_MENU_BOOST_ITEM_GUIDE_DIALOG = 960,
    CHILD_MENU_UNOWNED_CHARACTER_GUIDE_DIALOG = 961, CHILD_MENU_SPECIAL_MOVE_SORT = 970,
    CHILD_MENU_SPECIALMOVE_DETAIL_DIALOG = 980, CHILD_MENU_CONDITION_ERROR_DIALOG = 1100
  };
  static constexpr int32_t ITEM_SPRITE_NUM = 6;

  MenuSprite& sprite(int32_t index) const { return *f_menuSprites[static_cast<size_t>(index)]; }
  const ShopListing::Category* page() const {
    return static_cast<size_t>(f_pageNo) < f_pages.size() ? &f_pages[static_cast<size_t>(f_pageNo)] : nullptr;
  }
  int32_t pageSlot() const;
  /// Its books can be sorted, and it shows whom they would help.
  bool sellsBooks() const { return f_shopInfo->ID == Define::SHOP_ID_HIHOUDO; }

  // Pages
  /// From that shop on, one after the other.
  void ConnectShopItemGet(size_t shop = 0);
  void OnListed(size_t shop);
  void ChangePage(int32_t pageNo);
  void UpdateItemList(bool scrollKeep);
  void EntryClerkMessage(std::string_view message);
  void UpdateFilterButton();
  void UpdateNotes();
  /// What the page or the chosen thing is traded for, beside the bar's buttons.
  void UpdateEventMoney();
  void OnNewShopItemAdd();
  void Save();

  // The chosen thing
  void SelectItem(int32_t itemIndex);
  void UnselectItem() { SelectItem(-1); }
  void MakeRoomForTeam(bool shown);
  void UpdateDetail();
  void UpdateItemDetail();
  void UpdateCharacterDetail();
  void UpdateLimitTime();
  void UpdateSpecialMoveCards();
  void UpdateBuyButton();

  // Buying
  int32_t MaxCount(const ShopListing::ShopItem& item) const;
  void OnBuyButton();
  void OpenRegisterDialog();
  void OpenCoinSelectDialog();
  void ConnectShopItemPurchase(Define::MoneyType moneyType);
  void OnPurchased(bool success, Network::ErrorType errorType);
  void OpenAcquisition();
  void OnItemPurchasedEnd();
  void CloseDialogs();

  const std::vector<int32_t> f_shopIDs;
  const ShopInfo* f_shopInfo;
  std::array<std::string, SPRITE_NUM> f_menuSpriteNames;
  std::string f_rowName;
  MenuSprites f_menuSprites;
  std::vector<ShopListing::Category> f_pages, f_listedPages;
  /// What has arrived since the last visit.
  std::vector<const ShopItemInfo*> f_newGoods;
  int32_t f_pageNo;
  std::array<float, PAGE_MAX> f_scrollValues{};
  /// The goods of the page, as the player wants to see them.
  std::vector<ShopItem> f_shopItemList;
  SpecialMoveSortDialog::Sort f_sort = SpecialMoveSortDialog::GetDefaultSort(SpecialMoveSortDialog::DisplayMode::Shop);
  int32_t f_selectedIndex = -1;
  ShopItem f_selectedItem;
  DetailMode f_detailMode = DetailMode::Detail;
  /// The moves of the chosen character.
  std::array<engine::Ref<SpecialMoveCard>, 2> f_specialMoveCards;
  int32_t f_eventMoneyID = -1;
  std::optional<UpDownValue> f_eventMoneyValue;
  int32_t f_buyCount = 1;
  engine::Own<Network::Connector::ShopItemGet> f_shopItemGet;
  engine::Own<Network::Connector::ShopItemPurchase> f_shopItemPurchase;
  engine::Ref<RegisterDialog> f_registerDialog;
  engine::Ref<CoinSelectDialog> f_coinSelectDialog;
  engine::Ref<SkillMasterCharacterGuide> f_skillMasterCharacterGuide;
  engine::Ref<Puppet> f_puppet;
  bool f_recoveryItemRequest = false, f_teamShown = false;
};

}  // namespace Orvane
