#pragma once

#include "script/PageWindow.h"

#include <string>
#include <vector>

namespace Orvane {

struct PuppetInfo;

/// A balloon at the bottom of the screen, and whoever speaks beside it. First the speaker comes, then the balloon, then the
/// words.
class SubBalloonWindow : public SpeechBalloon {
 public:
  struct GuideCharacterInfo {
    const PuppetInfo* puppetInfo = nullptr;
    std::string layoutName, collectionName;
  };

  static constexpr engine::Vector3 POSITION_SPRITE{0, 140, 0};

  SubBalloonWindow();

  /// Brings the speaker, and with the first one the window.
  void SetCharacter(int32_t puppetID);
  using SpeechBalloon::Open;
  /// It opens with its speaker only.
  void Open() override {}
  using SpeechBalloon::IsOpened;
  bool IsOpened() const override { return IsOpened(GROUP_MENU) && IsOpened(GROUP_CHARACTER); }
  /// Null: back to the bottom of the screen.
  void Hook(engine::SceneObject* target);
  void ShowSkipButton();
  void HideSkipButton();

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClose(int32_t groupNo) override;

 protected:
  enum : int32_t { GROUP_MENU, GROUP_CHARACTER };

  virtual void CreateCharacter(const GuideCharacterInfo& guideCharacterInfo);
  MenuSprite* GetBalloon() const override { return f_balloon; }
  void Begin() override;
  Define::SE GetTalkSound() const override;

  engine::Ref<MenuSprite> f_balloon, f_characterSprite;

 private:
  void ShowCharacter();

  std::vector<GuideCharacterInfo> f_guideCharacterInfoList;
  int32_t f_selectedIndex = -1;
  bool f_soundPlayed = false;
};

/// Has a picture and a title over the text, and a button that ends it all.
class ImageBalloonWindow final : public SubBalloonWindow {
 public:
  using CallbackDecidedSkipButton = engine::Delegate<void()>;

  explicit ImageBalloonWindow(CallbackDecidedSkipButton callbackDecidedSkipButton)
      : f_callbackDecidedSkipButton(std::move(callbackDecidedSkipButton)) {}

  void SetTitle(std::string_view title);
  void SetTexture(std::string_view textureName);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;

 protected:
  void CreateCharacter(const GuideCharacterInfo& guideCharacterInfo) override;

 private:
  static constexpr int32_t GROUP_DIALOG = 2;

  engine::Ref<MenuSprite> f_dialog;
  std::string f_textureName;
  const CallbackDecidedSkipButton f_callbackDecidedSkipButton;
};

}  // namespace Orvane
