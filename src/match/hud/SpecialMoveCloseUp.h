#pragma once

#include "engine/Ref.h"

#include <array>

namespace Orvane {

class Camera;
class Character;
class Light;
class MenuSprite;
class Task;

/// The one who chooses a special move, seen live and from close by on the bar with the cards. It has a camera and a light of
/// its own; while it is shown, its figure stands on their layer.
class SpecialMoveCloseUp {
 public:
  void Create(Task& owner);
  /// On the part "figure" of the bar, which stays hidden without a character, and of what follows the decision. An opponent is
  /// seen from the other side.
  void Begin(Character* character, MenuSprite& bar, MenuSprite& cutin, bool mirrored);
  /// At once.
  void ZoomIn() { f_near = true; }
  void End();
  /// After everything has moved.
  void Update();

 private:
  engine::Ref<Camera> f_camera;
  engine::Ref<Light> f_faceLight;
  engine::Ref<Character> f_character;
  std::array<engine::Ref<MenuSprite>, 2> f_sprites;
  bool f_mirrored = false, f_near = false;
};

}  // namespace Orvane
