/*
 * Draws three marks for medals: a turning ring, a cancel mark that plays once, and a flat guide in
 * a side's colour. The ring and the guide request their prefab on the first tick of the loading
 * phase and poll until it is there; what Show, Hide and SetType were told before that is kept in
 * fields and applied at the end. The cancel mark has no such phase: it sets up its sprite in
 * OnStart and exits when its animation is over.
 */
#include "match/show/MedalChoiceEffect.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "graphics/Sprite.h"
#include "ui/MenuSprite.h"

#include <array>

namespace Orvane {

using engine::Vector3;

namespace {

constexpr const char* CHOICE_EFFECT_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_guide_turn";
constexpr const char* CANCEL_EFFECT_PREFAB_NAME = "MenuPrefabs/Effects/effect_game_cancel";
constexpr const char* GUIDE_EFFECT_PREFAB_NAME = "SpritePrefabs/Effects/Games/effect_game_guide_medal";
// Stands in the order of MedalEffectType, because SetType compares the index here with the value
// of the type.
constexpr std::array TypePartsName{"default", "player", "enemy"};
/// Ticks of a turn. All rings turn in step.
constexpr int32_t TURN_TIME = 90;

}  // namespace

void MedalChoiceEffect::OnAwake() {
  f_sprite = graphic()->AddSprite(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_BG);
}

void MedalChoiceEffect::OnUpdate() {
  if (GetPhase() == PHASE_LOAD) return Load();
  // The angle comes from a shared counter, not from the age of the ring, so rings that appear at
  // different times still line up. Frame 45 gives 180 degrees; frame 100 wraps to 10 and gives 40.
  f_sprite->SetRotation({0, 360 * static_cast<float>(Work().sharedAnimationFrame % TURN_TIME) / TURN_TIME, 0});
  // f_opening lets "wait" be started once, after the opening animation has ended, and not again on
  // every tick.
  if (!f_opening || f_sprite->IsAnimatingByName("animation_0")) return;
  f_sprite->PlayAnimation("wait");
  f_opening = false;
}

void MedalChoiceEffect::Load() {
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab(CHOICE_EFFECT_PREFAB_NAME, this);
  if (resourceLoader()->IsLoading(this)) return;
  f_sprite->SetData(CHOICE_EFFECT_PREFAB_NAME);
  f_sprite->SetDrawPriority(Define::DRAW_PRIORITY_GAME_MEDAL_CHOICE);
  f_sprite->SetShown(f_shown);
  // The phase has to change before SetType is called, since SetType only stores the type while
  // IsLoading is true.
  SetPhase(PHASE_RUN);
  SetType(f_type);
}

// Before loading is done this sets f_shown for Load to pick up. Without the animation, f_opening
// keeps the value it had.
void MedalChoiceEffect::Show(bool animationPlay) {
  f_shown = true;
  f_sprite->Show();
  if (!animationPlay) return;
  f_sprite->PlayAnimation("animation_0");
  f_opening = true;
}
void MedalChoiceEffect::Hide() {
  f_shown = false;
  f_sprite->Hide();
}

void MedalChoiceEffect::SetType(Type type) {
  f_type = type;
  if (IsLoading()) return;
  // Exactly one part stays visible: for Player, index 1 matches and "player" is shown while
  // "default" and "enemy" are hidden.
  for (size_t i = 0; i < TypePartsName.size(); ++i) f_sprite->SetShown(static_cast<int32_t>(i) == +type, TypePartsName[i]);
}
void MedalChoiceEffect::SetColor(const Color& color) { f_sprite->SetColor(color); }
void MedalChoiceEffect::SetPosition(const Vector3& position) { f_sprite->SetPosition(position); }
void MedalChoiceEffect::SetScale(const Vector3& scale) { f_sprite->SetScale(scale); }

void MedalCancelEffect::OnStart() {
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_sprite->SetData(CANCEL_EFFECT_PREFAB_NAME);
  f_sprite->SetDrawPriority(Define::DRAW_PRIORITY_EFFECT_GAME + 1);
  // f_position lies in the field camera's world, but the sprite is drawn in the UI layer. The
  // viewport position is the common ground: a point in the middle of the field view lands in the
  // middle of the subscreen camera's view. If either camera is missing, the sprite stays where it
  // was created.
  const Camera *field = Work().cameras[Define::CAMERA_OBJECT], *screen = Work().cameras[Define::CAMERA_SUBSCREEN];
  if (field != nullptr && screen != nullptr)
    f_sprite->SetPosition(screen->ViewportToWorldPosition(field->WorldToViewportPosition(f_position)));
  f_sprite->PlayAnimation("animation_0");
}
void MedalCancelEffect::OnUpdate() {
  if (!f_sprite->IsAnimatingByName("animation_0")) Exit();
}

void MedalGuideEffect::OnAwake() {
  f_sprite = graphic()->AddSprite(this);
  f_sprite->SetRenderLayer(Define::RENDER_LAYER_BG);
}
void MedalGuideEffect::OnUpdate() {
  if (GetPhase() != PHASE_LOAD) return;
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab(GUIDE_EFFECT_PREFAB_NAME, this);
  if (resourceLoader()->IsLoading(this)) return;
  f_sprite->SetData(GUIDE_EFFECT_PREFAB_NAME);
  f_sprite->SetDrawPriority(Define::DRAW_PRIORITY_GAME_MEDAL_GUIDE);
  f_sprite->SetShown(f_shown);
  // Unlike the ring's, this SetType does not look at the phase, so it may stand before or after
  // SetPhase.
  SetType(f_type);
  SetPhase(PHASE_RUN);
}
void MedalGuideEffect::Show() {
  f_shown = true;
  f_sprite->Show();
}
void MedalGuideEffect::Hide() {
  f_shown = false;
  f_sprite->Hide();
}
void MedalGuideEffect::SetType(Type type) {
  // Indexed by the value of the type: white for Default, blue for Player, red for Enemy.
  static const std::array TeamColors{Color::white(), Color(0, 144, 255), Color(255, 48, 48)};
  f_type = type;
  f_sprite->SetColor(TeamColors[static_cast<size_t>(+type)]);
}
// Raised by 0.01, so that the flat mark does not lie in the very plane of the given position.
void MedalGuideEffect::SetPosition(const Vector3& position) { f_sprite->SetPosition(position + Vector3(0, 0.01f, 0)); }
void MedalGuideEffect::SetScale(const Vector3& scale) { f_sprite->SetScale(scale); }

}  // namespace Orvane
