#pragma once

#include "player/LocalSaveData.h"
#include "ui/SubScreen.h"

#include <array>

namespace Orvane {

class OKDialog;

/// The settings, on three pages: how loud, how a match is played, how the device works. What the player changes holds at
/// once; picture quality and frame rate when the screen closes.
class Config final : public HeaderSubScreen {
 public:
  enum class Page : int32_t { Unknown = -1, SoundVolume, Game, System, Num };
  enum class ItemType : int32_t { Slider_2, Slider_3, Switch, Volume };
  static constexpr int32_t ITEM_MAX = 23;
  /// Numbers of what stands in the layouts: the screen, then a part for each setting.
  static constexpr int32_t SPRITE_BASE = 0, SPRITE_NUM = 1 + ITEM_MAX;

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;
  void OnDestroy() override;
  using HeaderSubScreen::OnButtonDecided;
  void OnButtonDowned(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonTouched(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo, int32_t touchingTime) override;
  void OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollButtonDecided(int32_t itemIndex, std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnScrollSliderValueChanged(int32_t itemIndex, std::string_view sliderName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { SOUND_VOLUME_BGM, SOUND_VOLUME_VOICE, SOUND_VOLUME_SE, SOUND_VOLUME_NUM };
  static constexpr int32_t CHILD_MENU_OK_DIALOG = 100;

  MenuSprite& ItemSprite(int32_t itemNo) const { return *f_menuSprites[static_cast<size_t>(itemNo) + 1]; }
  void SetItems();
  void ChangePage(Page page);
  void UpdatePageNotify();
  void UpdatePage();
  void UpdateSoundVolume();
  void ShowCenterButton(std::string_view textName, bool enabled);
  void Reset();
  void SaveEnergy();
  void ShowTapEffect() const;

  MenuSprites f_menuSprites;
  Page f_page = Page::Unknown;
  std::array<int32_t, SOUND_VOLUME_NUM> f_soundVolumes{};
  engine::Vector3 f_lastTouchPosition;
  /// The part of a step that a slow finger has turned so far.
  float f_turned = 0;
  LocalSettings::Config* f_config = nullptr;
  /// As it was when the screen opened: the backend hears of a change.
  bool f_eventNotifyEnabled = false;
  bool f_sliderSoundEnabled = false;
  engine::Ref<OKDialog> f_okDialog;
};

}  // namespace Orvane
