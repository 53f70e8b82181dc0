/*
 * Shows the status marks of a character and the passing arrow of a whole team. A StatusEffect
 * keeps position, scale and view as plain fields, so they can be set before its sprites exist;
 * OnStart creates the sprites and SetLayout applies what has been stored, again whenever the view
 * changes. Its updates set the animation to the frame shared through the work area and turn the
 * sprites to the camera. TeamStatusEffect builds one menu sprite on awaking and exits when its
 * animation is over.
 */
#include "match/show/StatusEffect.h"

#include "assets/Resource.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

namespace Orvane {

using engine::Vector3;

namespace {

constexpr int32_t DRAW_PRIORITY = 100;
constexpr std::string_view FIGURE_PREFAB_NAME = "SpritePrefabs/Effects/Status/Figures/effect_status_figure_";
constexpr std::string_view FIGURE_FOOT_PREFAB_NAME = "SpritePrefabs/Effects/Status/Figures/effect_status_foot_";
constexpr std::string_view MEDAL_PREFAB_NAME = "SpritePrefabs/Effects/Status/Medals/effect_status_medal_";

/// The avatar state shows by its aura alone.
constexpr engine::EnumArray<StatusEffectType, int32_t> IMAGE_IDS{
    {2031000, 2011000, 2021000, 2041000, 2051000, 2061000, 2071000, 2081000, 2091000, 2101000, 2111000, -1}};

// A negative image ID means no sprite at all. The foot sprite hangs on the order of the enum:
// types up to and including Stun have none, so a type inserted among them changes who gets one.
bool HasImage(StatusEffectType type, StatusEffect::SpriteType spriteType) {
  return IMAGE_IDS[type] >= 0 && (spriteType == StatusEffect::SpriteType::Main || type > StatusEffectType::Stun);
}

}  // namespace

StatusEffect::StatusEffect(Type type, const Vector3& position, CharacterViewMode viewMode) : f_type(type), f_viewMode(viewMode) {
  f_positions.values.fill(position);
}

std::string StatusEffect::GetFileName(SpriteType type) const {
  if (!HasImage(f_type, type)) return {};
  const bool main = type == SpriteType::Main;
  // A medal has no look for the feet. The empty name makes SetLayout hide the sprite.
  if (f_viewMode == CharacterViewMode::Medal && !main) return {};
  const std::string_view name = f_viewMode == CharacterViewMode::Medal ? MEDAL_PREFAB_NAME
                                : main                                 ? FIGURE_PREFAB_NAME
                                                                       : FIGURE_FOOT_PREFAB_NAME;
  return std::string(name) + std::to_string(IMAGE_IDS[f_type]);
}

void StatusEffect::OnStart() {
  for (const SpriteType type : {SpriteType::Main, SpriteType::Sub}) {
    // The view is not asked here: a mark that starts as a medal still gets its foot sprite,
    // hidden, so that SetViewMode has one to fill when the figure comes.
    if (!HasImage(f_type, type)) continue;
    f_sprites[type] = graphic()->AddSprite(this);
    SetLayout(type);
    // SetLayout shows whatever has a look, so a Hide from before the start has to be applied
    // again.
    if (!f_showed) f_sprites[type]->Hide();
  }
}

void StatusEffect::SetLayout(SpriteType type) {
  Sprite& sprite = *f_sprites[type];
  const std::string fileName = GetFileName(type);
  if (fileName.empty()) return sprite.Hide();
  sprite.SetRenderLayer(Define::RENDER_LAYER_OBJECT);
  sprite.SetData(fileName);
  sprite.SetDrawPriority(DRAW_PRIORITY);
  sprite.Show();
  sprite.SetPosition(f_positions[type]);
  sprite.SetScale(f_scales[f_viewMode]);
  UpdateRotation();
  sprite.PlayAnimation("animation_00", Work().sharedAnimationFrame, true);
}

void StatusEffect::OnUpdate() {
  for (Sprite* sprite : f_sprites)
    if (sprite != nullptr && sprite->IsShown()) sprite->SetAnimationFrame(Work().sharedAnimationFrame);
  UpdateRotation();
}

void StatusEffect::UpdateRotation() {
  Vector3 rotation{0, Playing().viewAngle(), 0};
  // At a view angle of 0 a medal is turned by 0 and a figure by 180; at 180 it is the other way
  // round. Without an object camera the tilt is 0.
  if (f_viewMode != CharacterViewMode::Medal) {
    const Camera* camera = Work().cameras[Define::CAMERA_OBJECT];
    rotation = {f_autoRotation && camera != nullptr ? -camera->GetRotation().x : 0, 180 - Playing().viewAngle(), 0};
  }
  for (Sprite* sprite : f_sprites) if (sprite != nullptr) sprite->SetRotation(rotation);
}

void StatusEffect::SetPosition(SpriteType type, const Vector3& position) {
  f_positions[type] = position;
  if (Sprite* sprite = f_sprites[type]) sprite->SetPosition(position);
}
void StatusEffect::SetPosition(const Vector3& position) {
  SetPosition(SpriteType::Main, position);
  SetPosition(SpriteType::Sub, position);
}
void StatusEffect::SetScale(const Vector3& scale, CharacterViewMode viewMode) {
  if (viewMode == CharacterViewMode::Num) f_scales.values.fill(scale);
  else f_scales[viewMode] = scale;
  // A scale for the view that is not on display is merely stored; SetLayout picks it up when that
  // view comes.
  if (viewMode != CharacterViewMode::Num && viewMode != f_viewMode) return;
  for (Sprite* sprite : f_sprites) if (sprite != nullptr) sprite->SetScale(scale);
}
void StatusEffect::SetViewMode(CharacterViewMode viewMode) {
  if (IsExited() || viewMode == f_viewMode) return;
  // Has to change before SetLayout, which reads it for the file name, the scale and the rotation.
  f_viewMode = viewMode;
  for (const SpriteType type : {SpriteType::Main, SpriteType::Sub}) if (f_sprites[type] != nullptr) SetLayout(type);
}

void StatusEffect::Show() {
  f_showed = true;
  if (Sprite* sprite = f_sprites[SpriteType::Main]) sprite->Show();
  if (Sprite* sprite = f_sprites[SpriteType::Sub]; sprite != nullptr && f_viewMode == CharacterViewMode::Figure) sprite->Show();
}
void StatusEffect::Hide() {
  f_showed = false;
  for (Sprite* sprite : f_sprites) if (sprite != nullptr) sprite->Hide();
}

TeamStatusEffect::TeamStatusEffect(bool up, const Vector3& position, int32_t drawPriority, engine::SceneObject* hookObject)
    : f_up(up), f_position(position), f_drawPriority(drawPriority), f_hookObject(hookObject) {}

void TeamStatusEffect::OnAwake() {
  EffectObject::OnAwake();
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(f_up ? "MenuPrefabs/Effects/effect_team_statusup" : "MenuPrefabs/Effects/effect_team_statusdown");
  f_menuSprite->SetRenderLayer(Define::RENDER_LAYER_FRONT_SUBSCREEN);
  if (f_hookObject != nullptr) f_menuSprite->Hook(f_hookObject);
  f_menuSprite->SetPosition(f_position);
  f_menuSprite->SetDrawPriority(f_drawPriority);
}
void TeamStatusEffect::OnUpdate() {
  const char* animation = f_up ? "status_up" : "status_down";
  // The first update starts the animation. Asking then whether it still plays would end the effect
  // before it began.
  if (GetPhaseTime() == 0) f_menuSprite->PlayAnimation(animation);
  else if (!f_menuSprite->IsAnimatingByName(animation)) Exit();
}

}  // namespace Orvane
