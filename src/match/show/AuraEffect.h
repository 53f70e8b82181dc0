#pragma once

#include "engine/Vector.h"
#include "framework/DefineTypes.h"
#include "framework/GameTypes.h"
#include "graphics/Effect.h"

#include <array>

namespace Orvane {

class ParticleSprite;

/// The glow around a character in the avatar state: a tall one around its figure, a flat one around its medal.
class AuraEffect final : public EffectObject {
 public:
  using Vector3 = engine::Vector3;

  static constexpr int32_t PHASE_LOAD = 0, PHASE_WAIT = 1;

  explicit AuraEffect(Define::Aura aura) : f_aura(aura) {}

  void Show();
  void Hide();
  bool IsShown() const { return f_shown; }
  void SetViewMode(CharacterViewMode viewMode);
  void SetPosition(const Vector3& position);
  void SetScale(const Vector3& scale);

  void OnAwake() override;
  void OnUpdate() override;

 private:
  void Load();
  void FaceCamera();

  /// One for each view mode.
  std::array<engine::Ref<ParticleSprite>, 2> f_sprites;
  const Define::Aura f_aura;
  CharacterViewMode f_viewMode = CharacterViewMode::Figure;
  bool f_shown = true, f_ready = false;
  Vector3 f_position, f_scale{1, 1, 1};
};

}  // namespace Orvane
