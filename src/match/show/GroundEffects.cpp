/*
 * Shows marks and short effects on the pitch and over the screen. The flick mark and the signs
 * load their layouts across ticks and are switched on and off by their callers. The ring, the turn
 * of the view and the lines run once and end their own task, the first two with their animation,
 * the lines by a count of ticks.
 */
#include "match/show/GroundEffects.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

#include <string_view>

namespace Orvane {

namespace {

constexpr std::string_view OHAJIKI_EFFECT_PREFAB_NAME = "MenuPrefabs/Effects/effect_game_ohajiki_ground",
                           RIPPLE_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_circle_2",
                           ROTATE_PREFAB_NAME = "MenuPrefabs/Effects/effect_screen_rotate",
                           LINEWORK_PREFAB_NAME = "MenuPrefabs/Effects/effect_linework_0";
constexpr int32_t RIPPLE_SE = 463204600;

// Loads the layout and uses it in the same call, with no tick of waiting between.
MenuSprite* AddScreenSprite(EffectObject& owner, std::string_view layout) {
  Resource::GetInstance()->LoadRsPrefab(layout, &owner);
  MenuSprite* sprite = Graphic::GetInstance()->AddMenuSprite(&owner);
  sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  sprite->SetData(layout);
  return sprite;
}

}  // namespace

// The flick mode

void OhajikiGroundEffect::OnAwake() {
  SetName("OhajikiGroundEffect");
  f_ohajikiEffectSprite = graphic()->AddSprite(this);
  f_ohajikiEffectSprite->SetName("OhajikiEffectSprite");
  f_ohajikiEffectSprite->Hide();
  f_ohajikiEffectSprite->SetRenderLayer(Define::RENDER_LAYER_BG);
}

void OhajikiGroundEffect::Open() {
  // Just a real change gets through, so a second Open in a row does not start the animation again.
  if (!std::exchange(f_showned, true)) SetPhase(PHASE_OPEN);
}
void OhajikiGroundEffect::Close() {
  if (std::exchange(f_showned, false)) SetPhase(PHASE_CLOSE);
}

void OhajikiGroundEffect::Load() {
  // The first tick of the phase asks for the prefab and later ones wait; without this split each
  // tick would ask again.
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab(OHAJIKI_EFFECT_PREFAB_NAME, this);
  if (resourceLoader()->IsLoading(this)) return;
  f_ohajikiEffectSprite->SetData(OHAJIKI_EFFECT_PREFAB_NAME);
  f_ohajikiEffectSprite->Hide();
  SetPhase(PHASE_WAIT);
}

void OhajikiGroundEffect::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) return Load();
  if (GetPhase() == PHASE_WAIT) return;
  const bool opens = GetPhase() == PHASE_OPEN;
  const std::string_view way = opens ? "open" : "close";
  if (GetPhaseTime() == 0) {
    f_ohajikiEffectSprite->Show();
    return f_ohajikiEffectSprite->PlayAnimation(way);
  }
  if (f_ohajikiEffectSprite->IsAnimatingByName(way)) return;
  // After "open" the mark goes on with "wait" and stays visible; after "close" it goes to "idle"
  // and is hidden.
  f_ohajikiEffectSprite->PlayAnimation(opens ? "wait" : "idle");
  f_ohajikiEffectSprite->SetShown(opens);
  SetPhase(PHASE_WAIT);
}

// The ring

void AreaRippleEffect::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = graphic()->AddSprite(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_OBJECT);
}
void AreaRippleEffect::OnStart() {
  SOUND::SE().PLAY(RIPPLE_SE);
  f_sprite->SetData(RIPPLE_PREFAB_NAME);
  f_sprite->SetPosition(f_position);
  f_sprite->PlayAnimation("animation_00");
}
void AreaRippleEffect::OnUpdate() {
  if (!f_sprite->IsAnimatingByName("animation_00")) Exit();
}

// Signs

AutoModeEffect::AutoModeEffect() : GroundSign("SpritePrefabs/Effects/Games/effect_game_automode") {}
MaterialRuleEffect::MaterialRuleEffect() : GroundSign("SpritePrefabs/Effects/Games/effect_game_guide_ground_attribute") {}

void GroundSign::OnAwake() { resourceLoader()->LoadRsPrefab(f_layout, this); }

void GroundSign::OnUpdate() {
  // Once the sprite exists there is nothing left to do; without the null check each tick would add
  // another.
  if (f_sprite != nullptr || resourceLoader()->IsLoading(this)) return;
  f_sprite = graphic()->AddSprite(this);
  f_sprite->SetData(f_layout);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_BG);
  // SetShown may have been called before there was a sprite; the remembered wish takes effect
  // here.
  SetShown(f_shown);
}

void GroundSign::SetShown(bool shown) {
  f_shown = shown;
  if (f_sprite == nullptr) return;
  f_sprite->SetShown(shown);
  // The angle is read at this moment, so a sign already lying there takes a new view angle with
  // the next SetShown(true).
  if (shown) f_sprite->SetRotation({0, Playing().viewAngle(), 0});
}

// On the screen

void RotateScreenEffect::OnAwake() {
  EffectObject::OnAwake();
  f_sprite = AddScreenSprite(*this, ROTATE_PREFAB_NAME);
}
void RotateScreenEffect::OnUpdate() {
  // The end is asked for from the second tick on, after the animation has been started.
  if (GetPhaseTime() == 0) f_sprite->PlayAnimation("open");
  else if (!f_sprite->IsAnimating()) Exit();
}

void LineWorkEffect::OnAwake() {
  EffectObject::OnAwake();
  AddScreenSprite(*this, LINEWORK_PREFAB_NAME);
}
void LineWorkEffect::OnUpdate() {
  // Compares before it counts down: from 2 the ticks see 2, 1 and 0, and the third exits. Zero or
  // less exits on the first.
  if (f_flame-- < 1) Exit();
}

}  // namespace Orvane
