/*
 * Draws a looping pair of glow sprites, one per view mode, of which at most one is shown. OnUpdate
 * drives the loading; until that ends, the setters only store their values, and Load then applies
 * the stored position and scale. An aura of None never becomes ready, so its sprites get no data.
 */
#include "match/show/AuraEffect.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/play/Playing.h"
#include "match/show/GameCamera.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

using engine::Vector3;

namespace {

/// All kinds of auras look alike. By view mode.
constexpr std::array FileNames{"SpritePrefabs/Effects/Games/effect_game_aura_kavir_figure",
                               "SpritePrefabs/Effects/Games/effect_game_aura_kavir_medal"};
constexpr float FIGURE_HEIGHT = 5;

}  // namespace

void AuraEffect::OnAwake() {
  EffectObject::OnAwake();
  for (engine::Ref<ParticleSprite>& sprite : f_sprites) {
    sprite = graphic()->AddSprite<ParticleSprite>(this);
    sprite->SetRenderLayer(Define::RENDER_LAYER_CHARACTER);
  }
}

void AuraEffect::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) Load();
  if (f_ready) FaceCamera();
}

// The request goes out at phase time 0; later updates only poll until the loader is idle.
void AuraEffect::Load() {
  if (f_aura == Define::Aura::None) return SetPhase(PHASE_WAIT);
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab(FileNames, this);
  if (resourceLoader()->IsLoading()) return;
  for (size_t i = 0; i < FileNames.size(); ++i) f_sprites[i]->SetData(FileNames[i]);
  // Set before the calls below, since each of them leaves the sprites alone while this is false.
  f_ready = true;
  SetPosition(f_position);
  SetScale(f_scale);
  Show();
  SetPhase(PHASE_WAIT);
}

void AuraEffect::FaceCamera() {
  const bool turned = Playing().isViewTurned();
  if (f_viewMode == CharacterViewMode::Medal) return f_sprites[1]->SetRotation({0, turned ? 0.0f : 180.0f, 0});
  // From high up it leans back.
  const GameCamera* camera = Playing().gameCamera;
  // A camera on the move counts as high too, so the figure's glow already leans by 45 degrees
  // during the change.
  const bool high = camera != nullptr && (camera->IsBirdsEye() || camera->IsMoving() || camera->IsRotating());
  f_sprites[0]->SetRotation({!high ? 0.0f : turned ? -45.0f : 45.0f, 0, 0});
}

void AuraEffect::Show() {
  f_shown = true;
  if (!f_ready) return;
  for (size_t i = 0; i < f_sprites.size(); ++i) {
    ParticleSprite& sprite = *f_sprites[i];
    const bool shown = static_cast<int32_t>(i) == +f_viewMode;
    // Particles of the other view mode are cleared, so that none linger after a switch.
    if (!shown) sprite.ClearParticle();
    sprite.SetShown(shown);
    if (shown) sprite.PlayParticle();
  }
}
void AuraEffect::Hide() {
  f_shown = false;
  if (!f_ready) return;
  for (const engine::Ref<ParticleSprite>& sprite : f_sprites) {
    sprite->ClearParticle();
    sprite->Hide();
  }
}
void AuraEffect::SetViewMode(CharacterViewMode viewMode) {
  f_viewMode = viewMode;
  if (f_shown) Show();
}
void AuraEffect::SetPosition(const Vector3& position) {
  f_position = position;
  if (!f_ready) return;
  // The tall glow is placed higher: a position of (2, 0, 3) puts it at (2, 5, 3), the flat one at
  // (2, 0, 3).
  f_sprites[0]->SetPosition(position + Vector3(0, FIGURE_HEIGHT, 0));
  f_sprites[1]->SetPosition(position);
}
void AuraEffect::SetScale(const Vector3& scale) {
  f_scale = scale;
  if (f_ready) for (const engine::Ref<ParticleSprite>& sprite : f_sprites) sprite->SetScale(scale);
}

}  // namespace Orvane
