/*
 * Plays a particle sprite at a fixed position and ends the effect task once the particles have
 * stopped. The three effects share one helper for placing the sprite, but differ in when they
 * create it and in whether they start it themselves.
 */
#include "screens/map/StageSquareEffects.h"

#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

namespace {
constexpr int32_t PRIORITY_STAGE = 100, PRIORITY_ITEM = 600;

// Works for both sprite classes, which need only offer the same setters.
template <class T>
T* Place(T* sprite, std::string_view fileName, const engine::Vector3& position, int32_t renderLayer, int32_t priority) {
  sprite->SetData(fileName);
  sprite->SetRenderLayer(renderLayer);
  sprite->SetPosition(position);
  sprite->SetDrawPriority(priority);
  return sprite;
}
}  // namespace

void StageUnlockEffect::OnAwake() { SetName("StageUnlockEffect"); }
void StageUnlockEffect::OnStart() {
  // The file name is held as a view, so its text must live at least until this point.
  f_particleSprite =
      Place(graphic()->AddSprite<ParticleSprite>(this), f_fileName, f_position, Define::RENDER_LAYER_OBJECT, PRIORITY_STAGE);
  f_particleSprite->SetName("StageUnlockEffect");
}
void StageUnlockEffect::OnUpdate() {
  // The first tick only starts the animation; asking for particles already here could end the
  // effect before it began.
  if (GetPhaseTime() == 0) return f_particleSprite->PlayAnimation("open");
  if (!f_particleSprite->IsParticlePlaying()) Exit();
}

void FigureLandingEffect::OnAwake() {
  SetName("FigureLandingEffect");
  f_particleSprite =
      Place(graphic()->AddMenuSprite<ParticleMenuSprite>(this), FILE_NAME_EFFECT, f_position, f_renderLayer, f_priority);
}
void FigureLandingEffect::OnUpdate() {
  if (!f_particleSprite->IsParticlePlaying()) Exit();
}

void OpenItemEffect::OnAwake() { SetName("OpenItemEffect"); }
void OpenItemEffect::OnStart() {
  f_sprite = Place(graphic()->AddMenuSprite<ParticleMenuSprite>(this), FILE_NAME, f_position, Define::RENDER_LAYER_OBJECT,
                   PRIORITY_ITEM);
  f_sprite->SetName("EffectOpenItem");
  f_sprite->PlayParticle();
}
void OpenItemEffect::OnUpdate() {
  if (!f_sprite->IsParticlePlaying()) Exit();
}

}  // namespace Orvane
