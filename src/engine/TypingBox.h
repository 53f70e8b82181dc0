#pragma once

#include "engine/Scene.h"

namespace engine {

class TextGraphic;

/// On a desktop: shows what is typed into the device's keyboard, in front of everything. `Show` makes one.
class TypingBox final : public Component {
 public:
  DECLARE_CLASS()
  static void Show(Scene& scene);
  /// Whether a finger that comes down there, in pixels, is one for the game. On the box it is not. Beside it, it ends the
  /// typing as Enter does, and comes through as soon as the game's buttons have woken from that.
  static bool LetsThrough(Vector2 place);
  void HandleLate() override;

 private:
  Ref<SceneObject> f_box;
  Ref<TextGraphic> f_text;
};

}  // namespace engine
