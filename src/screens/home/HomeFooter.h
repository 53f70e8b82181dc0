#pragma once

#include "engine/DateTime.h"
#include "framework/DefineTypes.h"
#include "masterdata/Record.h"
#include "ui/Menu.h"

#include <array>

namespace Orvane {

class OKDialog;
class StadiumLockedDialog;
struct BannerInfo;
struct GachaInfo;
struct RankingInfo;
struct SeriesInfo;
struct ShopInfo;

namespace Network::Connector {
class RevisionCheck;
}

/// The bar at the bottom of home. Three of its buttons lead to the great parts of the game; the other two open a menu above
/// the bar: the ways to play, and the shops.
class HomeFooter final : public Menu {
 public:
  enum class MainButton : int32_t { None = -1, Home, Friend, Game, Shop, Team, Num };
  enum class Shop : int32_t { Velquinmart, Ruzivi, Event, Num };
  enum class EventType : int32_t {
    RankingBattle, TeamStoryMap, DayOfWeek, TrainingGround, ScoreAttack, Stadium, StrongEnemy, EventNoDifficulty, Num
  };
  enum class EventStatus : int32_t { None, CloseSoon, RewardPeriod };
  /// An event that is on.
  struct EventInfo {
    EventType eventType{};
    EventStatus eventStatus{};
    BannerInfo* bannerInfo = nullptr;
    const RankingInfo* rankingInfo = nullptr;
    std::string periodText;
  };

  enum : int32_t { GROUP_MAIN, GROUP_GAME, GROUP_SHOP, GROUP_NUM };
  enum : int32_t { SPRITE_GAME_BASE = 0, SPRITE_GAME_EVENT_1 = 1, SPRITE_GAME_SERIES_1 = 7, SPRITE_GAME_NUM = 10 };
  enum : int32_t { SPRITE_SHOP_BASE = 0, SPRITE_SHOP_GACHA_BANNER_1 = 1, SPRITE_SHOP_EVENT_BANNER_1 = 7, SPRITE_SHOP_NUM = 13 };

  // Opening and closing, at once
  void Open() override;
  using Menu::Open;
  void Close() override;
  using Menu::Close;
  bool IsOpened() const override { return f_menuOpened[GROUP_MAIN]; }
  using Menu::IsOpened;
  bool IsGameMenuOpened() const { return f_menuOpened[GROUP_GAME]; }
  bool IsShopMenuOpened() const { return f_menuOpened[GROUP_SHOP]; }
  bool IsSubMenuOpened() const { return IsGameMenuOpened() || IsShopMenuOpened(); }
  void OpenGameMenu() { OpenSub(GROUP_GAME); }
  void OpenShopMenu() { OpenSub(GROUP_SHOP); }
  // With a list in sight: lotteries, shops that take coins, events, stories
  void OpenWithGachaList() { OpenWith(GROUP_SHOP, "list"); }
  void OpenWithCoinList() { OpenWith(GROUP_SHOP, "list_2"); }
  void OpenWithEventList() { OpenWith(GROUP_GAME, "list"); }
  void OpenWithSeriesList() { OpenWith(GROUP_GAME, "list_2"); }
  void CloseGameMenu() { CloseSub(GROUP_GAME); }
  void CloseShopMenu() { CloseSub(GROUP_SHOP); }
  /// Whatever is open above the bar.
  void CloseSub(bool forced);
  /// Out of sight and back.
  void TempHide() { SetPosition(0, 5000); }
  void TempShow() { SetPosition(0, 0); }
  void SetPosition(float x, float y);

  // All buttons by default. They rest from each opening on until a screen enables them.
  void EnableButton(int32_t groupNo = -1) override;
  void DisableButton(int32_t groupNo = -1) override;
  /// Shows where the player is.
  void SelectMainButton(MainButton mainButton);
  /// Greys the bar, or gives it back.
  void InvalidateButton(bool invalidated);
  MainButton GetSelectedMainButton() const { return f_selectedMainButton; }
  // As if the player had pressed it.
  void ChangeMainButtonStatusToDecided(MainButton mainButton) { SetMainButtonStatus(mainButton, true); }
  void ChangeMainButtonStatusToDecidedEnd(MainButton mainButton) { SetMainButtonStatus(mainButton, false); }
  bool IsButtonDecided(MainButton mainButton) const;
  bool IsButtonDecidedEnd(MainButton mainButton) const;
  engine::Vector3 GetButtonPosition(MainButton mainButton) const;
  /// Whether the finger lies on it.
  bool HitTest() const;
  /// How many things are new there: -1 shows "!", 0 nothing.
  void SetNotifyMark(MainButton mainButton, int32_t num);
  void UpdateNotifyMark();

  void SetRenderLayer(int32_t renderLayer);
  int32_t GetRenderLayer() const { return f_renderLayer; }
  void ResetRenderLayer();
  void ResetDrawPriority();

  // The ways to play
  void SetGameMenu();
  void SetEventList();
  void SetSeriesList();
  /// Those that are on, in the order in which they stand in the menu.
  const std::vector<EventInfo>& GetEventInfoList() const { return f_eventInfoList; }
  /// True when the player is there already: `scene` is where he is.
  bool OpenEvent(const EventInfo& eventInfo, int32_t scene);
  bool IsAnySeriesPlayed() const;
  bool ExistsSeries(Define::Series series) const;
  void OpenEventList() { ShowList(GROUP_GAME, "list", true); }
  void CloseEventList() { ShowList(GROUP_GAME, "list", false); }
  void OpenSeriesList() { ShowList(GROUP_GAME, "list_2", true); }
  void CloseSeriesList() { ShowList(GROUP_GAME, "list_2", false); }

  // The shops
  void SetShopMenu(bool forced = false);
  bool ExistsEventShop();
  const RecordList<ShopInfo>& GetEventShopInfoList() const { return f_eventShopInfoList; }
  /// -1 while that shop is closed.
  int32_t GetShopID(Shop shop) const;
  engine::Vector2 GetBannerSize() const;
  /// The lotteries: an entry for each page.
  void SetGachaList();
  bool ExistsFreeGacha() const { return f_freeGachaExisted; }
  void OpenGachaList() { ShowList(GROUP_SHOP, "list", true); }
  void CloseGachaList() { ShowList(GROUP_SHOP, "list", false); }
  void OpenEventShopList() { ShowList(GROUP_SHOP, "list_2", true); }
  void CloseEventShopList() { ShowList(GROUP_SHOP, "list_2", false); }

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecidedEnd(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  using Menu::OnScrolling;
  void OnScrolling(MenuSprite* menuSprite, int32_t index) override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_OK_DIALOG = 100, CHILD_MENU_STADIUM_LOCKED = 101;

  void OpenSub(int32_t groupNo);
  void OpenWith(int32_t groupNo, std::string_view list);
  void CloseSub(int32_t groupNo);
  void SetMainButtonStatus(MainButton mainButton, bool decided);
  /// The panel that lies above the bar, and its lists.
  MenuSprite* BaseOf(int32_t groupNo) const;
  bool IsListShown(int32_t groupNo, std::string_view list) const { return f_list[static_cast<size_t>(groupNo)] == list; }
  void ShowList(int32_t groupNo, std::string_view list, bool shown);
  void FillList(int32_t groupNo, std::string_view list, int32_t firstSprite, int32_t numSprites, int32_t num);
  void OpenOKDialog(std::string_view textName);
  void OpenStadiumLockedDialog();
  /// The backend may have news that the player must have first.
  void CheckRevision(int32_t groupNo, std::string_view buttonName);
  void UpdateGameGuide();
  void UpdateShopGuide();
  void UpdateShopNotifyMark();

  void OnGameButton(std::string_view buttonName);
  void OnEventChosen(size_t index);
  void OnSeriesChosen(int32_t row, std::string_view buttonName);
  void UpdateEvent(MenuSprite& banner, size_t index);
  void UpdateSeries(MenuSprite& row, int32_t index);
  void UpdateTutorialMenu();

  void OnShopButton(std::string_view buttonName);
  void ShowRealMoneyShopSaleButton();
  void UpdateEventShop(MenuSprite& banner, size_t index);
  void UpdateGacha(MenuSprite& banner, size_t index);

  std::array<MenuSprites, GROUP_NUM> f_sprites;
  std::array<bool, GROUP_NUM> f_menuOpened{};
  /// The list that is open on each panel.
  std::array<std::string_view, GROUP_NUM> f_list;
  MainButton f_selectedMainButton = MainButton::None;
  engine::Ref<OKDialog> f_okDialog;
  engine::Ref<StadiumLockedDialog> f_stadiumLockedDialog;
  std::string f_decidedButtonName;

  std::vector<EventInfo> f_eventInfoList;
  RecordList<SeriesInfo> f_seriesInfoList;
  /// What the three shop buttons stand for, null where it is closed, and all shops of events.
  RecordList<ShopInfo> f_usualShopInfoList, f_eventShopInfoList;
  RecordList<GachaInfo> f_gachaInfoList;
  bool f_freeGachaExisted = false;
  /// The coins that these shops take.
  std::vector<int32_t> f_eventShopItemIDList;
  /// The balloons at the way to the shops take turns.
  size_t f_shopGuideTurn = 0;
};

}  // namespace Orvane
