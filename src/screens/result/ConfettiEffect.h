#pragma once

#include "graphics/Effect.h"

namespace Orvane {

class MenuSprite;

/// Rains on a match that was won, until its owner ends it.
class ConfettiEffect final : public EffectObject {
 public:
  ConfettiEffect(int32_t renderLayer, int32_t drawPriority) : f_renderLayer(renderLayer), f_drawPriority(drawPriority) {}

  void OnAwake() override;
  void OnUpdate() override;

 private:
  const int32_t f_renderLayer, f_drawPriority;
  engine::Ref<MenuSprite> f_sprite;
};

}  // namespace Orvane
