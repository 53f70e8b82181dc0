/*
 * Shows the sparks at a draw paid with coins and the halo behind something new. The sparks look
 * after themselves: they load, play once and leave when the particles end. The halo is a menu that
 * its owner opens, moves and switches between figure and item, which works only after its sprite
 * has been set.
 */
#include "screens/gacha/GachaEffects.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/Define.h"
#include "graphics/Graphic.h"
#include "ui/ParticleSprite.h"

namespace Orvane {

namespace {
// Indexed by the draw type, the single draw first.
constexpr std::string_view SPARKS[] = {"MenuPrefabs/Effects/effect_gacha_tap_light_single",
                                       "MenuPrefabs/Effects/effect_gacha_tap_light_multi"};
constexpr std::string_view HALO = "MenuPrefabs/Effects/effect_halo";
constexpr int32_t DRAW_PRIORITY_SPARKS = 90, DRAW_PRIORITY_HALO = 200;
constexpr engine::Vector3 HALO_POSITION{0, 30, 0};
}  // namespace

// Sparks

void GachaTapLightEffect::OnAwake() {
  SetName("GachatapLightEffect");
  // A type without sparks ends the effect before anything is loaded. The cast turns a negative
  // value into a huge one, so it leaves here too.
  if (static_cast<size_t>(f_drawType) >= std::size(SPARKS)) return Exit();
  resourceLoader()->LoadRsPrefab(SPARKS[+f_drawType], this);
}

void GachaTapLightEffect::OnUpdate() {
  // Once the sprite exists this only waits for the particles to end, and the steps below run a
  // single time.
  if (f_sprite != nullptr) {
    if (!f_sprite->IsParticlePlaying()) Exit();
    return;
  }
  // The prefab must have arrived before a sprite can be made from it.
  if (resourceLoader()->IsLoading(this)) return;
  f_sprite = graphic()->AddMenuSprite<ParticleMenuSprite>(this);
  f_sprite->SetName("GachaTapLightEffect");
  f_sprite->SetData(SPARKS[+f_drawType]);
  f_sprite->SetPosition(f_position);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->SetDrawPriority(DRAW_PRIORITY_SPARKS);
  f_sprite->PlayParticle();
  SOUND::SE().PLAY(Define::SE::MinigameBonusA);
}

// The light

void GachaGetItem::OnAwake() {
  Menu::OnAwake();
  SetName("GachaGetItem");
}

void GachaGetItem::OnLoad() { resourceLoader()->LoadRsPrefab(HALO, this); }

void GachaGetItem::OnMenuSpriteSet() {
  f_halo = SetData(HALO, 0, 1);
  f_halo->SetName("Halo");
  f_halo->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_halo->SetDrawPriority(DRAW_PRIORITY_HALO);
  f_halo->SetPosition(HALO_POSITION);
}

void GachaGetItem::OnOpened(int32_t groupNo) {
  Menu::OnOpened(groupNo);
  f_halo->PlayAnimation(ANIMATION_NAME_WAIT);
}

void GachaGetItem::Open(Type type) {
  Open();
  // Just one of the two parts stays visible, so the halo can be opened again for the other type.
  f_halo->SetShown(type == Type::Figure, "figure");
  f_halo->SetShown(type == Type::Item, "item");
}

// Needs the sprite, which OnMenuSpriteSet makes; the same goes for the attach mode.
void GachaGetItem::SetPosition(const engine::Vector3& position) { f_halo->SetPosition(position); }
void GachaGetItem::SetAttachMode(AttachMode attachMode, AttachScreenSize attachScreenSize) {
  f_halo->SetAttachMode(attachMode, attachScreenSize);
}

}  // namespace Orvane
