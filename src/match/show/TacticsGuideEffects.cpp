/*
 * Plays the effects of tactics, each through one particle sprite. The base creates the sprite on
 * awaking, and on start loads the prefab and applies the position and rotation kept until then; a
 * derived class calls that first and then starts its animation or particles. The updates watch for
 * the end of these and exit.
 */
#include "match/show/TacticsGuideEffects.h"

#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

void TacticsGuideEffect::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = graphic()->AddSprite<ParticleSprite>(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
}
void TacticsGuideEffect::OnStart() {
  f_sprite->SetData(f_fileName);
  f_sprite->SetPosition(f_position);
  f_sprite->SetRotation(f_rotation);
}
void TacticsGuideEffect::SetPosition(const Vector3& position) {
  f_position = position;
  if (f_sprite != nullptr) f_sprite->SetPosition(position);
}
void TacticsGuideEffect::SetRotation(const Vector3& rotation) {
  f_rotation = rotation;
  if (f_sprite != nullptr) f_sprite->SetRotation(rotation);
}

TacticsGroundGuideEffect::TacticsGroundGuideEffect()
    : TacticsGuideEffect("SpritePrefabs/Effects/Games/effect_game_tactics_ground") {}
void TacticsGroundGuideEffect::OnStart() {
  TacticsGuideEffect::OnStart();
  f_sprite->PlayAnimation("animation_0");
}
void TacticsGroundGuideEffect::OnUpdate() {
  if (!f_sprite->IsAnimatingByName("animation_0")) Exit();
}

TacticsMovedGuideEffect::TacticsMovedGuideEffect(const Vector3& position)
    : TacticsGuideEffect("SpritePrefabs/Effects/Games/effect_game_tactics_move", position) {}
void TacticsMovedGuideEffect::OnStart() {
  TacticsGuideEffect::OnStart();
  // A Close that came between awaking and start has set the state already. Playing "open" here
  // would override it, and OnUpdate would exit at once for want of a running "close".
  f_sprite->PlayAnimation(f_animationState == AnimationState::Close ? "close" : "open");
}
// Nothing here leads out of Wait: the mark stays until Close is called, and exits when that
// animation has ended.
void TacticsMovedGuideEffect::OnUpdate() {
  if (f_animationState == AnimationState::Open && !f_sprite->IsAnimatingByName("open")) {
    f_sprite->PlayAnimation("wait");
    f_animationState = AnimationState::Wait;
  } else if (f_animationState == AnimationState::Close && !f_sprite->IsAnimatingByName("close")) {
    Exit();
  }
}
void TacticsMovedGuideEffect::Close() {
  f_animationState = AnimationState::Close;
  f_sprite->PlayAnimation("close");
}

TacticsBallGuideEffect::TacticsBallGuideEffect(const Vector3& position)
    : TacticsGuideEffect("SpritePrefabs/Effects/Games/effect_game_guide_tactics", position) {}
void TacticsBallGuideEffect::OnStart() {
  TacticsGuideEffect::OnStart();
  f_sprite->PlayParticle();
}
void TacticsBallGuideEffect::OnUpdate() {
  if (!f_sprite->IsParticleAlive()) Exit();
}

}  // namespace Orvane
