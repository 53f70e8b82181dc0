#pragma once

#include "framework/DefineTypes.h"
#include "ui/SubScreen.h"

#include <string>
#include <string_view>

namespace Orvane {

class FigureThumbnail;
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

  /// A figure that is there already, to be shown in place of a new one.
  engine::Ref<FigureThumbnail> f_figureThumbnail;
  const CharacterInfo* const f_characterInfo;
  const Define::Rarity f_rarity;

 private:
  const std::string f_layout;
  std::string f_seriesLogo, f_emblem;
};

/// Somebody new, with a first sentence, or with a line in the bar. A tap ends it.
class CharacterGetDemo final : public CharacterDemo {
 public:
  using CallbackMethod = engine::Delegate<void()>;

  /// Without `figureDisappearAtClose` the figure stands where the next screen goes on showing it.
  CharacterGetDemo(int32_t characterID, Define::Rarity rarity, bool newMarkEnabled, CallbackMethod endedCallbackMethod = {},
                   bool figureDisappearAtClose = true);
  /// The figure of a list steps out of it, and hangs here from now on.
  CharacterGetDemo(FigureThumbnail& figureThumbnail, bool newMarkEnabled, CallbackMethod endedCallbackMethod = {},
                   bool figureDisappearAtClose = true);

  /// The bar says who has come, in place of the sentence. With the button "OK" in the bar below, that ends it instead of a tap.
  void OpenInformation(bool endWithOKButton);

  void OnAwake() override;
  void OnLoad() override;
  void OnMenuSpriteSet() override;
  void OnOpen(int32_t groupNo) override;
  void OnOpened(int32_t groupNo) override;
  void OnClosed(int32_t groupNo) override;
  void OnScreenTapped(const engine::Vector3& touchPosition) override;
  void OnButtonDecidedOfFooter(Footer::Button button, int32_t buttonIndex) override;

 private:
  enum : int32_t { SPRITE_BASE, SPRITE_BALLOON, SPRITE_CURSOR };

  void OnMessageOpen();
  void End();

  const bool f_newMarkEnabled;
  CallbackMethod f_endedCallbackMethod;
  const bool f_figureDisappearAtClose;
  MenuSprites f_menuSprites;
  /// The sentence has stood long enough to be read.
  bool f_waitingForTouch = false;
  bool f_endWithOKButton = false;
};

}  // namespace Orvane
