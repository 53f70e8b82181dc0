#pragma once

#include "framework/DefineTypes.h"
#include "ui/SubScreen.h"

#include <string>
#include <string_view>

namespace Orvane {

struct CharacterInfo;

/// A character steps before the player, in the light of its rank: the badge of the story, the name, and the figure.
class CharacterDemo : public DemoScreen {
 public:
  void OnLoad() override;

 protected:
  CharacterDemo(int32_t characterID, Define::Rarity rarity, std::string_view layout);

  /// Who it is. The layout is that of a character who was got, or one made from it.
  void Introduce(MenuSprite& base) const;
  void ShowFigure(MenuSprite& base, std::string_view node);

  const CharacterInfo* const f_characterInfo;
  const Define::Rarity f_rarity;

 private:
  const std::string f_layout;
  std::string f_seriesLogo, f_emblem;
};

/// Somebody new, with a first sentence. A tap ends it.
class CharacterGetDemo final : public CharacterDemo {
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

  const bool f_newMarkEnabled;
  CallbackMethod f_endedCallbackMethod;
  const bool f_figureDisappearAtClose;
  MenuSprites f_menuSprites;
  /// The sentence has stood long enough to be read.
  bool f_waitingForTouch = false;
};

}  // namespace Orvane
