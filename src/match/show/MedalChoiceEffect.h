#pragma once

#include "engine/Vector.h"
#include "framework/Color.h"
#include "graphics/Effect.h"

namespace Orvane {

class MenuSprite;
class Sprite;

/// The look of a mark: neutral, of the player's own side, of the opponent's.
enum class MedalEffectType : int32_t { Default, Player, Enemy };

/// The turning ring under a medal that can be chosen.
class MedalChoiceEffect final : public EffectObject {
 public:
  using Type = MedalEffectType;
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_LOAD = 0, PHASE_RUN = 1;

  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  void Show(bool animationPlay);
  void Hide();
  bool IsShown() const { return f_shown; }
  void SetType(Type type);
  void SetColor(const Color& color);
  void SetPosition(const Vector3& position);
  void SetScale(const Vector3& scale);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Load();

  engine::Ref<Sprite> f_sprite;
  bool f_shown = true, f_opening = true;
  Type f_type = Type::Default;
};

/// Played on the screen where an aim was given up.
class MedalCancelEffect final : public EffectObject {
 public:
  explicit MedalCancelEffect(const engine::Vector3& position = {}) : f_position(position) {}

  void OnAwake() override { SetName("MedalCancelEffect"); }
  void OnStart() override;
  void OnUpdate() override;

 private:
  const engine::Vector3 f_position;
  engine::Ref<MenuSprite> f_sprite;
};

/// A flat mark under a medal, in the colour of its side.
class MedalGuideEffect final : public EffectObject {
 public:
  using Type = MedalEffectType;
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_LOAD = 0, PHASE_RUN = 1;

  bool IsLoading() const { return GetPhase() == PHASE_LOAD; }
  void Show();
  void Hide();
  void SetType(Type type);
  void SetPosition(const Vector3& position);
  void SetScale(const Vector3& scale);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  engine::Ref<Sprite> f_sprite;
  bool f_shown = true;
  Type f_type = Type::Default;
};

}  // namespace Orvane
