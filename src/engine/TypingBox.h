#pragma once

#include "engine/Scene.h"

namespace engine {

class TextGraphic;

/// On a desktop: shows what is typed into the device's keyboard, in front of everything. `Show` makes one.
class TypingBox final : public Component {
 public:
  DECLARE_CLASS()
  static void Show(Scene& scene);
  void HandleLate() override;

 private:
  Ref<SceneObject> f_box;
  Ref<TextGraphic> f_text;
};

}  // namespace engine
