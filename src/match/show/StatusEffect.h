#pragma once

#include "engine/EnumArray.h"
#include "engine/Vector.h"
#include "framework/GameTypes.h"
#include "graphics/Effect.h"

#include <array>
#include <string>

namespace Orvane {

class MenuSprite;
class Sprite;

/// The mark of a character that is exhausted, stunned or ailing: above the head and, for ailments, at the feet of its figure,
/// or on its medal. All marks move in step.
class StatusEffect final : public EffectObject {
 public:
  using Type = StatusEffectType;
  using Vector3 = engine::Vector3;
  /// `Sub` is the one at the feet.
  enum class SpriteType : int32_t { Main, Sub, Num };

  StatusEffect(Type type, const Vector3& position, CharacterViewMode viewMode);

  void SetPosition(SpriteType type, const Vector3& position);
  void SetPosition(const Vector3& position);
  /// `Num`: of both views.
  void SetScale(const Vector3& scale, CharacterViewMode viewMode);
  /// Whatever has a look in the new view is shown again.
  void SetViewMode(CharacterViewMode viewMode);
  void Show();
  void Hide();
  bool IsShown() const { return f_showed; }
  /// Upright, whatever the camera's tilt.
  void DisableAutoRotation() { f_autoRotation = false; }

  void OnStart() override;
  void OnUpdate() override;

 private:
  /// Empty when the mark has no such sprite in the present view.
  std::string GetFileName(SpriteType type) const;
  void SetLayout(SpriteType type);
  void UpdateRotation();

  const Type f_type;
  engine::EnumArray<SpriteType, engine::Ref<Sprite>> f_sprites;
  engine::EnumArray<SpriteType, Vector3> f_positions;
  engine::EnumArray<CharacterViewMode, Vector3> f_scales{{{{1, 1, 1}, {1, 1, 1}}}};
  CharacterViewMode f_viewMode;
  bool f_autoRotation = true, f_showed = true;
};

/// A team grows stronger or weaker: an arrow that plays once over a display. The layout has been loaded.
class TeamStatusEffect : public EffectObject {
 public:
  void OnAwake() override;
  void OnUpdate() override;

 protected:
  TeamStatusEffect(bool up, const engine::Vector3& position, int32_t drawPriority, engine::SceneObject* hookObject);

 private:
  const bool f_up;
  const engine::Vector3 f_position;
  const int32_t f_drawPriority;
  const engine::Ref<engine::SceneObject> f_hookObject;
  engine::Ref<MenuSprite> f_menuSprite;
};

class TeamStatusUpEffect final : public TeamStatusEffect {
 public:
  TeamStatusUpEffect(const engine::Vector3& position, int32_t drawPriority, engine::SceneObject* hookObject)
      : TeamStatusEffect(true, position, drawPriority, hookObject) {}
};

class TeamStatusDownEffect final : public TeamStatusEffect {
 public:
  TeamStatusDownEffect(const engine::Vector3& position, int32_t drawPriority, engine::SceneObject* hookObject)
      : TeamStatusEffect(false, position, drawPriority, hookObject) {}
};

}  // namespace Orvane
