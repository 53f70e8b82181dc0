#pragma once

#include "framework/Tween.h"
#include "graphics/PartAddress.h"

namespace Orvane {

class BaseMenuSprite;
class GraphicObject;
class TransformableObject;

/// For screens that keep their pace while the match plays slowly or fast.
struct GameSprite {
  static void SetFixedAnimationSpeed(BaseMenuSprite* sprite, const PartAddress& address = {});
  static void MovePositionFixedSpeed(TransformableObject* transformableObject, const engine::Vector3& position,
                                     MoveTiming timing);
  static void MovePositionFixedSpeed(GraphicObject* graphicObject, const engine::Vector3& position, MoveTiming timing,
                                     const PartAddress& address);
};

}  // namespace Orvane
