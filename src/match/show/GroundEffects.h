#pragma once

#include "engine/Vector.h"
#include "graphics/Effect.h"

#include <string_view>

namespace Orvane {

class MenuSprite;
class Sprite;

/// What marks the pitch while only flicks are allowed.
class OhajikiGroundEffect final : public EffectObject {
 public:
  static constexpr int32_t PHASE_LOAD = 0, PHASE_WAIT = 1, PHASE_OPEN = 2, PHASE_CLOSE = 3;

  void Open();
  void Close();
  /// From the start of its opening to that of its closing.
  bool IsShown() const { return f_showned; }

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Load();

  engine::Ref<Sprite> f_ohajikiEffectSprite;
  bool f_showned = false;
};

/// A ring that spreads once around who begins a special move.
class AreaRippleEffect final : public EffectObject {
 public:
  explicit AreaRippleEffect(const engine::Vector3& position = {}) : f_position(position) {}

  void OnAwake() override;
  void OnStart() override;
  void OnUpdate() override;

 private:
  const engine::Vector3 f_position;
  engine::Ref<Sprite> f_sprite;
};

/// Lies on the pitch, upright for whoever looks at it, for as long as it is asked for.
class GroundSign : public Task {
 public:
  void SetShown(bool shown);

  void OnAwake() override;
  void OnUpdate() override;

 protected:
  explicit GroundSign(std::string_view layout) : f_layout(layout) {}

 private:
  const std::string_view f_layout;
  engine::Ref<Sprite> f_sprite;
  bool f_shown = false;
};

/// The game plays for the player.
class AutoModeEffect final : public GroundSign {
 public:
  AutoModeEffect();
};

/// Which attribute beats which.
class MaterialRuleEffect final : public GroundSign {
 public:
  MaterialRuleEffect();
};

/// Covers the moment in which the view turns to the other end.
class RotateScreenEffect final : public EffectObject {
 public:
  void OnAwake() override;
  void OnUpdate() override;

 private:
  engine::Ref<MenuSprite> f_sprite;
};

/// Lines towards the middle of the screen, for so many ticks.
class LineWorkEffect final : public EffectObject {
 public:
  explicit LineWorkEffect(int32_t flame) : f_flame(flame) {}

  void OnAwake() override;
  void OnUpdate() override;

 private:
  int32_t f_flame;
};

}  // namespace Orvane
