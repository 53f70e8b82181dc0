/*
 * Draws one place of the formation as a medal sprite with an aura and two arrow effects hooked
 * onto it. OnAwake creates these sprites, so it has to run before anything that draws, moves or
 * hits. SetData decides whether the place is taken, and that answer gates the arrows, the touch
 * and the gliding. The position itself is kept by the main sprite.
 */
#include "screens/team/FormationMedal.h"

#include "assets/ResourceLoader.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "masterdata/Characters.h"
#include "masterdata/Data.h"
#include "masterdata/Figures.h"
#include "ui/MenuSprite.h"

#include <algorithm>

namespace Orvane {

namespace {

constexpr engine::EnumArray<Define::FieldPosition, std::string_view, 4> MATCH_ANIMATIONS{"match_fw", "match_mf", "match_df",
                                                                                         "match_gk"};
constexpr int32_t CAPTAIN_DRAW_PRIORITY = 901;
/// How far around the medal a finger finds it.
constexpr float TOUCH_RADIUS = 50;
const Color UNTOUCHABLE(128, 128, 128);

}  // namespace

void FormationMedal::OnAwake() {
  SetName("FormationMedal");
  f_sprite = graphic()->AddMenuSprite(this);
  f_sprite->SetData(MEDAL_CHARACTER_SPRITE);
  f_sprite->SetRenderLayer(f_renderLayer);
  f_sprite->Hide("captainmark");
  f_sprite->Hide();
  // The hook is an object inside the medal sprite, so that sprite needs its data before an effect
  // is added.
  const auto addEffect = [this](std::string_view name) {
    MenuSprite* effect = graphic()->AddMenuSprite(this);
    effect->SetData(name);
    effect->SetRenderLayer(f_renderLayer);
    effect->Hook(f_sprite->GetGameObject("null_effect_kavir"));
    effect->Hide();
    return effect;
  };
  f_auraEffect = addEffect(AURA_EFFECT);
  // Keeps the order of PARAM_EFFECTS, 0 for down and 1 for up, which PlayPosition relies on when
  // it takes a bool as index.
  std::ranges::transform(PARAM_EFFECTS, f_paramEffects.begin(), addEffect);
}

void FormationMedal::SetData(int32_t characterID) {
  const CharacterInfo* info = Data::GetCharacterInfo(characterID);
  // An ID without master data counts as an empty place, just like -1.
  f_characterID = info != nullptr ? characterID : -1;
  f_enable = info != nullptr;
  f_sprite->SetShown(f_enable);
  f_auraEffect->SetShown(f_enable && info->aura != Define::Aura::None);
  if (!f_enable || info->figureInfo == nullptr) return;
  const std::string& seal = info->figureInfo->GetSealTextureName(Define::TextureSize::X256);
  resourceLoader()->LoadRsTexture(seal, this);
  f_sprite->SetTexture(seal, "character");
}

void FormationMedal::PlayPosition(Define::FieldPosition position, bool matches, bool effectPlay) {
  f_sprite->SetImage(POSITION_ICONS[position], "position");
  f_sprite->Show("position");
  f_sprite->PlayAnimation(matches ? MATCH_ANIMATIONS[position] : "unmatch");
  if (!effectPlay || f_characterID == -1) return;
  // With matches true, entry 0 is hidden and entry 1 plays status_up.
  f_paramEffects[!matches]->Hide();
  f_paramEffects[matches]->Show();
  f_paramEffects[matches]->PlayAnimation(matches ? "status_up" : "status_down");
}

void FormationMedal::SetWait() {
  f_sprite->Show("position");
  f_sprite->PlayAnimation("wait");
}

void FormationMedal::SetOff() {
  f_sprite->Hide("position");
  f_sprite->PlayAnimation("off");
  for (const engine::Ref<MenuSprite>& effect : f_paramEffects) effect->Hide();
}

void FormationMedal::SetCaptain(bool captain, bool animation) {
  f_isCaptain = captain;
  f_sprite->SetShown(captain, "captainmark");
  // Runs the unchanged priority through again, since f_isCaptain has a say in what is drawn on
  // top.
  SetDrawPriority(f_drawPriority);
  if (animation) f_sprite->PlayAnimation("set");
}

void FormationMedal::SetTeamColor(const Color& teamColor) { f_sprite->SetColor(teamColor, "medal_base"); }

void FormationMedal::Enable() {
  if (f_characterID == -1) return;
  f_enable = true;
  f_sprite->Show();
}

void FormationMedal::Disable() {
  f_enable = false;
  f_sprite->Hide();
}

void FormationMedal::SetTouchEnabled(bool enabled) {
  f_touchEnable = enabled;
  f_sprite->SetColor(enabled ? Color::white() : UNTOUCHABLE);
}

bool FormationMedal::HitTest(const Vector3& touchPoint) const {
  // Depth is left out, so only the distance across the view counts: 30 to the side and 40 up gives
  // 50, which is still a hit.
  const Vector3 distance = touchPoint - GetGlobalPosition();
  return f_enable && f_touchEnable && Vector3(distance.x, distance.y, 0).Length() <= TOUCH_RADIUS;
}

void FormationMedal::Hook(engine::SceneObject* target) { f_sprite->Hook(target); }
void FormationMedal::SetPosition(const Vector3& position) {
  // Ends a running glide, which would otherwise go on moving the sprite.
  f_sprite->CancelMovePosition();
  f_sprite->SetPosition(position);
}
engine::Vector3 FormationMedal::GetPosition() const { return f_sprite->GetPosition(); }
engine::Vector3 FormationMedal::GetGlobalPosition() const { return f_sprite->GetPositionByAbsolute("character"); }
void FormationMedal::MovePosition(const Vector3& position, int32_t time) {
  // An empty place is hidden, and what is hidden never arrives.
  if (!f_enable) return SetPosition(position);
  f_sprite->MovePosition(position, {time});
}
bool FormationMedal::IsPositionMoving() const { return f_sprite->IsPositionMoving(); }

/// The captain lies over the others.
void FormationMedal::SetDrawPriority(int32_t drawPriority) {
  // The wished priority is kept apart from the shown one, so that a former captain falls back to
  // it. With 10 the aura gets 9, the medal 10 and the arrows 11; for a captain it is 900, 901 and
  // 902.
  f_drawPriority = drawPriority;
  const int32_t shown = f_isCaptain ? CAPTAIN_DRAW_PRIORITY : drawPriority;
  f_sprite->SetDrawPriority(shown);
  f_auraEffect->SetDrawPriority(shown - 1);
  for (const engine::Ref<MenuSprite>& effect : f_paramEffects) effect->SetDrawPriority(shown + 1);
}

}  // namespace Orvane
