#pragma once

#include "framework/DefineTypes.h"
#include "ui/SubScreen.h"

namespace Orvane {

class FigureThumbnail;
struct CharacterInfo;

/// A new character steps before the player: the badge of the story, the name, the figure, and a first sentence. A tap ends it.
class CharacterGetDemo final : public DemoScreen {
 public:
  using CallbackMethod = engine::Delegate<void()>;

  /// Without `figureDisappearAtClose` the figure stands where the next screen goes on showing it.
  CharacterGetDemo(int32_t characterID, Define::Rarity rarity, bool newMarkEnabled, CallbackMethod endedCallbackMethod = {}, bool figureDisappearAtClose = true);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnScreenTouchEnded(const engine::Vector3& touchPosition) override;

 private:
  enum : int32_t { SPRITE_BASE, SPRITE_BALLOON, SPRITE_CURSOR };

  void OnMessageOpen();

  const CharacterInfo* const f_characterInfo;
  const Define::Rarity f_rarity;
  const bool f_newMarkEnabled;
  CallbackMethod f_endedCallbackMethod;
  const bool f_figureDisappearAtClose;
  MenuSprites f_menuSprites;
  engine::Ref<FigureThumbnail> f_figureThumbnail;
  std::string f_seriesLogo, f_emblem;
  /// The sentence has stood long enough to be read.
  bool f_waitingForTouch = false;
};

}  // namespace Orvane
