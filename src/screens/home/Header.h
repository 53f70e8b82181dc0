#pragma once

#include "engine/EnumArray.h"
#include "ui/HeaderTypes.h"
#include "ui/Menu.h"
#include "ui/UpDownValue.h"

#include <optional>

namespace Orvane {

/// The bar at the top of all screens: stamina, points and coins, and below them the title of the present screen, which hangs
/// its own buttons there. While anybody holds its lock none of its buttons answers, whatever is said of them; once it is open,
/// they are as they were said to be last.
class Header final : public Menu {
 public:
  using Button = HeaderButton;
  enum class StaminStockDisplayMode : int32_t { Stock, StockMax, RecoveryTime };

  using Callback = engine::Delegate<void()>;

  static constexpr int32_t SPRITE_MAIN = 0, SPRITE_SUB = 1, SPRITE_NUM = 2;
  static constexpr int32_t STAMINA_MAX = 5;
  static constexpr int32_t PRIORITY_MAIN = 1002, PRIORITY_SUB = 1000, PRIORITY_BUTTON = 1001;

  void Open() override;
  using Menu::Open;
  void Close() override { Close(false); }
  /// The first of two requests for more waits for the second.
  void Close(bool moreClosed);
  using Menu::Close;
  bool IsOpened() const override { return f_mainOpened || f_subOpened; }
  using Menu::IsOpened;
  bool IsMainOpened() const { return f_mainOpened; }
  bool IsSubOpened() const { return f_subOpened; }
  bool IsLoaded() const { return f_ready; }
  /// The bars as a whole, whatever the group.
  void Show(int32_t groupNo = -1) override;
  void Hide(int32_t groupNo = -1) override;

  void OpenSub();
  void OpenSub(std::string_view titleText);
  void CloseSub();
  void SetTitle(std::string_view titleText);
  const std::string& GetTitle() const { return f_title; }

  /// Counts to what the player owns now. Only stamina that comes back by itself needs no call.
  void Update();
  /// Without a sound: a match that did not take place gives its stamina back.
  void UpdateStaminaBattleCancel();
  /// Ticks that the numbers need.
  static int32_t GetAddEffectTime() { return UpDownValue::TIME_ADD; }
  // Where what is paid flies off.
  engine::Vector3 GetPositionOfStaminaIcon() const;
  engine::Vector3 GetPositionOfMoneyIcon() const;

  /// The shop for paid coins. One at a time: another callback is not called.
  void CallRealMoneyShop(bool openLimit, Callback exitCallback = {});

  // How to play. Each screen puts its topic on the ones below it; the button leads to the topmost.
  void ShowPlayGuideButton(int32_t playGuideContentID);
  void HidePlayGuideButton(int32_t playGuideContentID);
  void UpdatePlayGuide();
  void ResetPlayGuide();
  void CallPlayGuide();
  bool IsPlayGuideOpened() const { return f_playGuide != nullptr; }

  // A balloon tells of a sale while home stands idle.
  void SetSaleGuideText(std::string_view saleGuideText);
  void ResetSaleGuideText();
  void ShowNotifyMark();
  void HideNotifyMark();

  using Menu::EnableButton;
  using Menu::DisableButton;
  void EnableButton(Button button);
  void DisableButton(Button button);
  bool IsButtonEnabled(Button button) const;
  bool IsButtonDecided(Button button) const;
  bool IsButtonDecidedEnd(Button button) const;
  void OnLocked(bool locked) override;
  /// Whether the finger lies on it.
  bool HitTest() const;

  // For `ScreenStack`: a screen that stands in front begins without what others have put beside the title.
  struct Guest {
    engine::Ref<MenuSprite> sprite;
    bool shown = false, enabled = false;
  };
  struct SubBar {
    std::string title;
    bool opened = false;
    Guest left, right;
    std::vector<engine::Ref<MenuSprite>> hooked;
  };
  SubBar TakeSubBar();
  void ReturnSubBar(SubBar subBar);

  // Buttons of the present screen, left and right of the title. A slot that is taken keeps what it has.
  void ShowLeftButton() { ShowSubPart(true, f_left.part); }
  void HideLeftButton() { ShowSubPart(false, f_left.part); }
  void ShowRightButton() { ShowSubPart(true, f_right.part); }
  void HideRightButton() { ShowSubPart(false, f_right.part); }
  void SetLeftButton(MenuSprite* menuSprite) { f_left.Set(*this, menuSprite); }
  void ResetLeftButton() { f_left.Reset(*this); }
  void EnableLeftButton() { f_left.Enable(*this, true); }
  void DisableLeftButton() { f_left.Enable(*this, false); }
  bool IsLeftButtonEnabled() const { return f_left.enabled; }
  void SetRightButton(MenuSprite* menuSprite) { f_right.Set(*this, menuSprite); }
  void ResetRightButton() { f_right.Reset(*this); }
  void EnableRightButton() { f_right.Enable(*this, true); }
  void DisableRightButton() { f_right.Enable(*this, false); }
  bool IsRightButtonEnabled() const { return f_right.enabled; }
  /// Anything else that a screen hangs below, until the header has closed.
  void Hook(MenuSprite* menuSprite);
  void RemoveHook();
  void ShowHook() { ShowSubPart(true, "null_header"); }
  void HideHook() { ShowSubPart(false, "null_header"); }

  void SetRenderLayer(int32_t renderLayer);
  int32_t GetRenderLayer() const;
  void ResetRenderLayer() { SetRenderLayer(GetDefaultRenderLayer(MenuType::Header)); }
  void ResetDrawPriority();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override {}
  void OnClosed(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  static constexpr int32_t CHILD_MENU_REAL_MONEY_SHOP = 2345, CHILD_MENU_PLAY_GUIDE = 6789;
  static constexpr int32_t SALE_GUIDE_DELAY = 30;

  struct Slot {
    void Set(Header& header, MenuSprite* menuSprite);
    void Reset(Header& header);
    void Enable(const Header& header, bool enable);
    void Answer(bool answers);
    Guest Take(const Header& header);
    void Return(Header& header, const Guest& guest);

    std::string_view part;
    engine::Ref<MenuSprite> sprite;
    bool enabled = false;
  };

  void Answer(Button button, bool answers);
  void ShowSubPart(bool shown, std::string_view part);
  void OnPlayGuideShow();
  void UpdateSaleGuide();
  void CalcStamina();
  void CountStamina();
  void UpdateValues(bool forced);
  void UpdateStaminaStock(bool forced);
  void ShowStaminaStock(StaminStockDisplayMode mode);
  void UpdateRecoveryTime(bool forced);

  std::array<engine::Ref<MenuSprite>, SPRITE_NUM> f_menuSprites;
  bool f_mainOpened = false, f_subOpened = false, f_ready = false;
  std::optional<UpDownValue> f_staminaValue, f_staminaStockValue, f_pointValue, f_freeMoneyValue, f_chargedMoneyValue;
  /// Stamina up to five, and what lies above.
  int32_t f_stamina = 0, f_staminaStock = 0;
  StaminStockDisplayMode f_staminStockDisplayMode = StaminStockDisplayMode::Stock;
  std::vector<engine::Ref<MenuSprite>> f_hookedMenuSpriteList;
  Slot f_left{"null_left", {}}, f_right{"null_right", {}};
  /// As was said last.
  engine::EnumArray<Button, bool> f_buttonsEnabled{};
  std::string f_title;
  Callback f_realMoneyShopExitCallback;
  bool f_mainMoreClosed = false;
  std::vector<int32_t> f_playGuideContentIDStack;
  engine::Ref<Menu> f_playGuide;
  int32_t f_playGuideShowTimerEventID = -1;
  int32_t f_saleGuideDelayTime = SALE_GUIDE_DELAY;
};

}  // namespace Orvane
