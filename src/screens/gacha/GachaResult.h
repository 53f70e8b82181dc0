#pragma once

#include "screens/character/CharacterGet.h"

#include <array>
#include <deque>

namespace Orvane {

class OKDialog;
class TutorialGachaYesNoDialog;
struct GachaInfo;

/// The boxes of a draw. The player opens one after the other, or all at once.
class GachaResult final : public CharacterGetBase {
 public:
  GachaResult(int32_t gachaID, std::vector<AcquiredCharacterInfo> acquiredCharacterInfoList, AcquiredItems acquiredItemInfoList,
              EndedCallbackMethod endedCallbackMethod);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnUpdate() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  using CharacterGetBase::OnButtonDecidedEnd;
  void OnButtonDecidedEnd(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) override;
  void OnButtonDecidedEndOfFooter(Footer::Button button, int32_t buttonIndex) override;
  void OnChildMenuExited(int32_t childMenuNo) override;

 private:
  enum : int32_t { SPRITE_BOX = 0, SPRITE_GUIDE = 10, SPRITE_EFFECT = 20, SPRITE_AURA = 30, SPRITE_NUM = 40 };
  enum : int32_t { CHILD_MENU_TUTORIAL_GACHA_YESNO_DIALOG = 100, CHILD_MENU_RANKUP_NOTIFY_DIALOG = 110 };
  static constexpr int32_t GROUP_RESULT = 2;

  MenuSprite& sprite(int32_t kind, size_t box) const { return *f_menuSprites[static_cast<size_t>(kind) + box]; }
  bool IsOpen(size_t box) const { return f_boxOpened[box]; }
  bool AreAllOpen() const;
  void EnableBoxes(bool enable);
  void OpenBox(size_t box);
  /// Lets waiting boxes open, one at a time while a character presents itself.
  bool ManageBoxOpen();
  void OnBoxOpened(size_t box);
  void ShowFooter(std::string_view label);
  /// A button that is only invalid can still be pressed.
  void EnableCenterButton(bool enable);

  const GachaInfo& f_gachaInfo;
  MenuSprites f_menuSprites;
  std::deque<size_t> f_openBoxNos;
  std::array<bool, ENTRIES_MAX> f_boxOpened{};
  bool f_allOpenEnabled = false;
  /// New ones that have presented themselves here.
  std::vector<int32_t> f_viewedCharacterIDList;
  int32_t f_guideAnimationTime = 0;
  engine::Own<TutorialGachaYesNoDialog> f_tutorialDialog;
};

/// One box opens.
class BoxOpenDemo final : public Task {
 public:
  using CallbackMethod = engine::Delegate<void()>;
  struct Box {
    engine::Ref<MenuSprite> box, effect, item;
    engine::Ref<FigureThumbnail> figure;
  };

  /// With `characterGetDemoInserted` the character presents itself in between.
  BoxOpenDemo(const AcquiredCharacterInfo& acquired, int32_t boxID, const Box& sprites, bool characterGetDemoInserted,
              CallbackMethod demoEndedCallbackMethod)
      : f_acquired(acquired), f_boxID(boxID), f_sprites(sprites), f_characterGetDemoInserted(characterGetDemoInserted),
        f_demoEndedCallbackMethod(std::move(demoEndedCallbackMethod)) {}

  void OnUpdate() override;

 private:
  static constexpr int32_t TIME_FIGURE_APPEAR = 20, TIME_QUIT = 10;

  void Begin();
  void Reveal();
  void End();

  const AcquiredCharacterInfo f_acquired;
  const int32_t f_boxID;
  const Box f_sprites;
  const bool f_characterGetDemoInserted;
  CallbackMethod f_demoEndedCallbackMethod;
  engine::Ref<CharacterGetDemo> f_characterGetDemo;
  int32_t f_time = 0, f_appearTime = TIME_FIGURE_APPEAR;
};

}  // namespace Orvane
