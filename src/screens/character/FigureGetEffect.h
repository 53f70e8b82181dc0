#pragma once

#include "graphics/Effect.h"

#include <array>
#include <string>

namespace Orvane {

class MenuSprite;

/// Somebody has been got: the figure in its light, and below it who that is. It stays until it is closed.
class FigureGetEffect final : public EffectObject {
 public:
  FigureGetEffect(int32_t characterID, int32_t renderLayer);

  void Close() { SetPhase(PHASE_CLOSE); }
  /// All has been said.
  bool CanClose() const { return GetPhase() == PHASE_WAIT; }

  void OnAwake() override { SetName("FigureGetEffect"); }
  void OnUpdate() override;

 private:
  enum : int32_t { PHASE_LOAD, PHASE_OPEN, PHASE_WAIT, PHASE_CLOSE };
  enum : int32_t { MENU_SUBTITLE, MENU_WINDOW, MENU_EFFECT, MENU_NUM };

  void Build();

  const int32_t f_characterID, f_renderLayer;
  std::string f_message;
  std::array<engine::Ref<MenuSprite>, MENU_NUM> f_menuSprites;
};

}  // namespace Orvane
