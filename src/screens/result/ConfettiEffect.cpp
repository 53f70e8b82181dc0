/*
 * Loads the confetti layout, then creates a single sprite from it on the first update after
 * loading and plays its opening animation.
 */
#include "screens/result/ConfettiEffect.h"

#include "assets/ResourceLoader.h"
#include "graphics/Graphic.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view LAYOUT = "MenuPrefabs/Effects/effect_common_confetti_0";
}  // namespace

void ConfettiEffect::OnAwake() {
  SetName("ConfettiEffect");
  resourceLoader()->LoadRsPrefab(LAYOUT, this);
}

void ConfettiEffect::OnUpdate() {
  // The sprite itself marks the work as done, so later updates stop here.
  if (f_sprite != nullptr || resourceLoader()->IsLoading(this)) return;
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(LAYOUT);
  f_sprite->SetRenderLayer(f_renderLayer);
  f_sprite->SetDrawPriority(f_drawPriority);
  f_sprite->PlayAnimation("open");
}

}  // namespace Orvane
