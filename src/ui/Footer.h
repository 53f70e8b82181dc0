#pragma once

#include "engine/EnumArray.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "ui/Menu.h"
#include "ui/MenuSpriteTypes.h"

#include <memory>
#include <optional>

namespace Orvane {

class MenuSpriteInfo;
class SubScreen;

/// The bar at the bottom of the screen with its 22 buttons, which every screen opens, labels and listens to. Each button
/// is a group of its own, and its group number. A screen that stands in front of others (see `ScreenStack`) has a set of
/// its own: whoever calls speaks to that of the screen that he belongs to. A button that its screen has put to rest (see
/// `SubScreen::AllowButtonOfFooter`) goes on resting, whoever enables it here.
class Footer final : public Menu {
 public:
  Footer();
  enum class Button : int32_t {
    None = -1, Back, Reset, Close, Play, Scroll, Team, Left, Right, Recommend, Story, Center, Retry, Rule, Shop, Auto,
    Mission, Custom, Balloon, History, UnRead, RepeatPlay, Talk, Num
  };
  enum class GroupStatus : int32_t { Closed, Open, Opening, Opened, Close, Closing };
  enum class BaseType : int32_t { Normal, Sub };
  enum class ButtonColorStatus : int32_t { Valid, Invalid };
  enum class PlayButtonIcon : int32_t {
    Point, Stamina, FreeGameMoney, ChargedGameMoney, RankingTicket, GiftExpressTicket, ChanceGameTicket,
    TrainingGroundTicket, Num
  };

  static constexpr int32_t GROUP_BASE = +Button::Num, GROUP_NUM = GROUP_BASE + 1;
  static constexpr int32_t DRAW_PRIORITY_BASE = 2008, DRAW_PRIORITY_BUTTON = 2009;
  /// How many there are in layouts that hold several.
  static constexpr int32_t NUM_INNER_BUTTONS = 4;

  // Opening and closing. The bar opens along with its first button.
  void Open() override { Open(BaseType::Sub); }
  using Menu::Open;
  void Open(BaseType baseType, int32_t delayTime = 0, bool forced = false);
  void Open(Button button, int32_t delayTime = 0, bool forced = false, bool openedButtonEnabled = true);
  void Open(int32_t groupNo, int32_t delayTime = 0, bool forced = true) override;
  void Close() override;
  using Menu::Close;
  void Close(Button button, int32_t delayTime = 0, bool forced = false);
  void Close(int32_t groupNo, int32_t delayTime = 0, bool forced = true) override;
  void SaveOpenedButton();
  void OpenSavedButton();
  void CloseOpenedButton();
  void CloseOpenedButton(int32_t groupNo);

  // Without an argument: of the bar itself.
  bool IsOpening() const override { return GetGroupStatus(GROUP_BASE) == GroupStatus::Opening; }
  bool IsOpened() const override { return IsOpened(GROUP_BASE); }
  bool IsOpened(int32_t groupNo) const override { return GetGroupStatus(groupNo) == GroupStatus::Opened; }
  bool IsOpened(Button button) const { return IsOpened(+button); }
  bool IsClosing() const override { return IsClosing(GROUP_BASE); }
  bool IsClosing(int32_t groupNo) const override { return GetGroupStatus(groupNo) == GroupStatus::Closing; }
  bool IsClosed() const override { return IsClosed(GROUP_BASE); }
  bool IsClosed(int32_t groupNo) const override { return GetGroupStatus(groupNo) == GroupStatus::Closed; }
  GroupStatus GetGroupStatus(int32_t groupNo) const { return set().status[static_cast<size_t>(groupNo)]; }

  // For `ScreenStack`, whose places the sets have.
  void AddSet();
  void RemoveSet(size_t place);
  /// The place of a button, if it is one.
  std::optional<size_t> FindPlace(const MenuSprite& sprite) const;

  // For `SubScreen`, in whose name they are called.
  /// The buttons at the screen's place are its own now, or no longer.
  void SetOwner(const SubScreen& screen, bool owns);
  /// Grey, and perhaps dead, whenever the bar is the screen's. One without a bar of its own speaks of the bar that is there now.
  void SetRest(const SubScreen& screen, bool rests, bool answers, Button button, int32_t buttonIndex);

  /// The bar's own sprite, whatever the group.
  void Show(int32_t groupNo = -1) override;
  void Hide(int32_t groupNo = -1) override;
  bool IsShown() const;

  // Layer: that of the screen that opens the bar, unless it was set.
  void SetRenderLayer(int32_t renderLayer);
  int32_t GetRenderLayer() const { return set().renderLayer; }
  void ResetRenderLayer();
  void SetDefaultRenderLayer(int32_t groupNo);
  void SaveRenderLayer() { set().savedRenderLayer = set().renderLayer; }
  void RestoreRenderLayer() { SetRenderLayer(set().savedRenderLayer); }
  void ResetDrawPriority();

  // Buttons. `Num` is all of them; an index names one of the inner buttons, and -1 the whole layout.
  using Menu::EnableButton;
  using Menu::DisableButton;
  void EnableButton(Button button, int32_t buttonIndex = -1);
  void DisableButton(Button button, int32_t buttonIndex = -1);
  void EnableAllButton() { EnableButton(Button::Num); }
  void DisableAllButton() { DisableButton(Button::Num); }
  /// Greyed out.
  void InvalidateButton(bool invalidated, Button button, int32_t buttonIndex = -1);
  void InvalidateAllButton(bool invalidated) { InvalidateButton(invalidated, Button::Num); }
  bool IsButtonInvalidated(Button button, int32_t buttonIndex = -1) const;
  /// In this tick.
  bool IsButtonDecided(Button button, int32_t buttonIndex = -1) const;
  bool IsButtonDecidedEnd(Button button, int32_t buttonIndex = -1) const;
  /// As if the player had pressed it. False when the player could not.
  bool ChangeButtonStatusToDecided(Button button, std::string_view partsName = {});
  bool ChangeButtonStatusToDecidedEnd(Button button, std::string_view partsName = {});
  /// Whether the finger lies on any of it.
  bool HitTest() const;

  void ShowButton(Button button, std::string_view partsName = {});
  void HideButton(Button button, std::string_view partsName = {});
  void ShowButtonGuide(Button button, std::string_view message = {});
  void HideButtonGuide(Button button);
  /// A red mark with a number; "!" for -1.
  void ShowNoticeMark(Button button, int32_t index = -1, int32_t number = -1);
  void HideNoticeMark(Button button, int32_t index = -1);
  void SetButtonSound(Button button, Define::SE SE, ButtonColorStatus buttonColorStatus = ButtonColorStatus::Valid);
  void SetDefaultButtonSound();
  /// Where the text goes depends on the button.
  void SetButtonLabel(Button button, std::string_view labelText, int32_t buttonIndex = 0, std::string_view partsName = {});
  void SetButtonImage(Button button, int32_t imageNo);
  void SetButtonImage(Button button, std::string_view imageName, std::string_view partsName, std::string_view parentName = {});
  void ChangeButtonImage(Button button, std::string_view imageName, std::string_view partsName,
                         std::string_view parentName = {}) {
    SetButtonImage(button, imageName, partsName, parentName);
  }
  void SetButtonTexture(Button button, std::string_view textureName, std::string_view partsName,
                        std::string_view parentName = {});
  void SetButtonNumberValue(Button button, int32_t volume, AlignmentType alignmentType, bool numberDigitFixed,
                            std::string_view partsName, std::string_view parentName = {});
  void SetButtonText(Button button, std::string_view text, std::string_view partsName, std::string_view parentName = {});
  /// The middle of its rectangle.
  engine::Vector3 GetButtonPosition(Button button, int32_t index = -1) const;
  engine::Vector3 GetPositionOfButton(Button button) const;
  engine::Vector3 GetPositionOfPlayButtonIcon() const;
  void ChangePlayButtonIcon(PlayButtonIcon icon);
  /// What a match costs.
  void SetPlayButtonIcon(Define::CostType costType);
  /// What the button `Auto` shows.
  void SetAutoMode(GamePlayMode playMode);

  /// Another layout in the place of the button `Custom`.
  void SetCustomButtonPrefab(std::string_view menuName);
  void SetCustomButtonImage(int32_t imageNo, std::string_view partsName = {}, std::string_view parentName = {});
  int32_t GetCustomButtonImage(std::string_view partsName = {}, std::string_view parentName = {}) const;
  MenuSprite* GetCustomMenuSprite() const { return SpriteOf(Button::Custom); }
  MenuSprite* GetBackMenuSprite() const { return SpriteOf(Button::Back); }
  MenuSpriteInfo* GetMenuSpriteInfoBack() const;
  MenuSpriteInfo* GetMenuSpriteInfoCustom() const;
  /// Hangs a sprite of another screen on the bar, until the bar has closed.
  void Hook(MenuSprite* menuSprite);
  void RemoveHook();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnLateUpdate() override;
  void OnSignal(int32_t signalCode) override;
  void OnOpen(int32_t groupNo) override {}
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;

 private:
  template <class F>
  void ForSprites(Button button, F f) const;
  MenuSprite* SpriteOf(Button button) const { return set().sprites[static_cast<size_t>(button)]; }
  bool CanPress(Button button, std::string_view partsName) const;
  void UpdateGroup(int32_t groupNo);

  struct Rest {
    /// Who has said so, and of whose bar.
    engine::Ref<const SubScreen> screen, owner;
    Button button;
    int32_t index;
    bool answers;
  };
  struct Set {
    /// Where the set begins among the menu's groups.
    int32_t firstGroupNo = 0;
    std::array<engine::Ref<MenuSprite>, GROUP_NUM> sprites;
    std::array<GroupStatus, GROUP_NUM> status{}, savedStatus{};
    /// What was disabled while it still opened, as indices: it does not wake when it has opened.
    std::array<std::vector<int32_t>, GROUP_NUM> asleep;
    BaseType baseType = BaseType::Normal, savedBaseType = BaseType::Normal;
    int32_t renderLayer = -1, savedRenderLayer = -1;
    bool renderLayerSet = false;
    std::vector<engine::Ref<MenuSprite>> hooked;
    /// Whose bar it is, the present one last: those below have it again when he has gone.
    std::vector<engine::Ref<const SubScreen>> owners;
    std::vector<Rest> resting;
  };
  Set& set() const;
  Set& SetOf(const Task* task) const;
  static const SubScreen* OwnerOf(const Set& bar);
  /// After any have been woken.
  void RestAgain();
  void Build(Set& built);
  /// In its name until the end of the scope.
  template <class F>
  void SpeakFor(Set& speaker, F f);

  std::vector<std::unique_ptr<Set>> f_sets;
  Set* f_speaker = nullptr;
  bool f_canSetButtonStatus = true;
  /// All buttons of the game, when last seen.
  bool f_locked = false;
};

}  // namespace Orvane
