/*
 * Runs a fixed sequence by counting its updates: icons drop, burst, gather at the centre and give
 * way to lights, which fly to the targets or go out at the figure. On arrival the owner's callback
 * is called and may play further layouts on the panel; the task ends itself when those have
 * finished. Icons and lights hang at the same centre, so their places are all converted to its
 * coordinates.
 */
#include "screens/growth/MaterialEffect.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "engine/Colliders.h"
#include "engine/Scene.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/TouchPanel.h"
#include "graphics/Graphic.h"
#include "player/Reward.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace Orvane {

using engine::Vector3;
using Mode = Interpolation::Mode;

namespace {

// In ticks
constexpr int32_t SOUND_TIME = 5, BURST_TIME = 45, GATHER_TIME = 50, SHINE_TIME = 60, FLIGHT_TIME = 15, FADE_TIME = 6,
                  GATHERING_TIME = 5;
constexpr size_t FEW_ICONS = 5;
/// The light of more icons than this is greater.
constexpr size_t GREAT_FROM = 11;
/// Over the panel's buttons and cards, which a light flies to, but for what glows behind them.
constexpr int32_t DRAW_PRIORITY = 2;
constexpr std::string_view BACK = "null_back";
constexpr std::string_view GRADES[] = {"grade_0", "grade_1", "grade_2"};

}  // namespace

MaterialEffect::MaterialEffect(MenuSprite& panel, const StrengtheningMaterials& materials, Targets targets, Absorbed absorbed)
    : f_panel(&panel), f_targets(std::move(targets)), f_absorbed(std::move(absorbed)),
      f_center(panel.GetGameObject("null_gimmick")) {
  // Each piece gets its own icon until ICON_MAX is reached: 15 of one item and 8 of another give
  // 15 and 5. Materials after that get none, and a negative number counts as 0.
  for (const auto& [itemID, num] : materials)
    f_itemIDs.insert(f_itemIDs.end(),
                     static_cast<size_t>(std::clamp<int64_t>(num, 0, static_cast<int64_t>(ICON_MAX - f_itemIDs.size()))), itemID);
}

// The place must not be null, since its name decides how the sprite is sorted.
MenuSprite* MaterialEffect::Add(std::string_view layout, engine::SceneObject* place) {
  MenuSprite* sprite = graphic()->AddMenuSprite(this);
  sprite->SetData(layout);
  sprite->SetRenderLayer(f_panel->GetRenderLayer());
  sprite->Hook(place);
  sprite->SetDrawPriority(DRAW_PRIORITY);
  if (place->name() == BACK) sprite->DisableCanvasOverrideSorting();
  return sprite;
}

void MaterialEffect::Play(std::string_view layout, engine::SceneObject* place) {
  MenuSprite* sprite = Add(layout, place);
  sprite->PlayAnimation("open");
  // Only these sprites are waited for at the end, not the icons or lights.
  f_played.emplace_back(sprite);
}

Vector3 MaterialEffect::PlaceOf(const engine::SceneObject* object) const {
  return f_center->InverseTransformPoint(object->position());
}

void MaterialEffect::OnUpdate() {
  // If the panel or its centre is gone, it ends without calling f_absorbed.
  if (f_panel == nullptr || f_center == nullptr) return Exit();
  // Who does not want to see them fall touches the screen.
  if (f_time > 0 && f_time < SHINE_TIME && input()->touchPanel()->GetTouchStatus() == TouchPanel::TouchStatus::Began)
    f_time = SHINE_TIME;
  // Tick 75 with targets, 66 without. A touch has already moved the time to SHINE_TIME, so Shine
  // follows in this same update and the steps between are left out.
  const int32_t arrival = SHINE_TIME + (f_targets.empty() ? FADE_TIME : FLIGHT_TIME);
  if (f_time == 0) Drop();
  if (f_time == SOUND_TIME) SOUND::SE().PLAY(f_icons.size() < FEW_ICONS ? Define::SE::BookEffect : Define::SE::BuildUp);
  if (f_time == BURST_TIME) Burst();
  if (f_time == GATHER_TIME)
    for (const auto& icon : f_icons) icon->MovePosition({}, {GATHERING_TIME, Mode::Sub});
  if (f_time == SHINE_TIME) Shine();
  // The arrival tick is included, because there the offset comes back to zero.
  if (f_time >= SHINE_TIME && f_time <= arrival && !f_targets.empty()) Swing();
  if (f_time == arrival) {
    for (const auto& light : f_lights) light->PlayAnimation("close");
    f_absorbed(*this);
  }
  // At least FADE_TIME ticks pass after the arrival, so that the lights can close.
  if (++f_time > arrival + FADE_TIME && !IsPlaying()) Exit();
}

void MaterialEffect::Drop() {
  f_panel->PlayAnimation("shake");
  SOUND::SE().PLAY(Define::SE::BuildupSingle);
  Add(LAYOUTS[0], f_center);
  for (const int32_t itemID : f_itemIDs) {
    MenuSprite* icon = Add(LAYOUTS[1], f_center);
    const std::string texture = Reward::GetIconTextureFullName(itemID, Define::TextureSize::X128);
    resourceLoader()->LoadRsTexture(texture, this);
    icon->SetTexture(texture, "icon");
    icon->Hide("icon_burst");
    icon->SetRotation({0, 0, static_cast<float>(Random::NextInt(360, 0))});
    // The icons start spread about 80 to either side of the centre and at least 240 above it.
    const int32_t x = Random::NextInt(160, 0) - 80, y = Random::NextInt(160, 0) + 240;
    icon->SetPosition({static_cast<float>(x), static_cast<float>(y), 0});
    f_icons.emplace_back(icon);
  }
}

void MaterialEffect::Burst() {
  for (const auto& icon : f_icons) {
    auto* body = icon->GetComponent<engine::Rigidbody2D>();
    // Physics has moved the body, so its place is read before the body is reset. The sprite then
    // takes that place over, and the gathering starts from where the icon came to lie.
    const Vector3 place = PlaceOf(body->sceneObject());
    body->simulated = false;
    body->sceneObject()->SetLocalPosition({});
    icon->SetPosition(place);
    icon->Hide("icon");
    icon->Show("icon_burst");
  }
}

void MaterialEffect::Shine() {
  for (const auto& icon : f_icons) icon->Hide();
  const Vector3 figure = PlaceOf(f_panel->GetGameObject({"null_effect", "figure_display"}));
  // Without targets there is still one light, which stays at the figure.
  for (size_t i = 0; i < std::max<size_t>(f_targets.size(), 1); ++i) {
    MenuSprite* light = Add(LAYOUTS[2], f_center);
    // The comparison serves as an index: 10 icons give grade_0, 11 give grade_1.
    const std::string_view grade = GRADES[f_icons.size() >= GREAT_FROM];
    for (const std::string_view name : GRADES) light->SetShown(name == grade, name);
    light->SetPosition(figure);
    light->PlayAnimation("open");
    if (!f_targets.empty()) light->MovePosition(PlaceOf(f_targets[i]), {FLIGHT_TIME, Mode::Sub});
    f_lights.emplace_back(light);
  }
  SOUND::SE().PLAY(Define::SE::StatusUp);
}

/// The lights fly in loops, by turns to the right and to the left.
void MaterialEffect::Swing() {
  constexpr float WIDTH = 190, HEIGHT = 50;
  // The angle runs from 0 to pi during the flight. A quarter of the way the offset is about 134
  // sideways and -50 in height; at both ends it is zero, so each light lands on its target.
  const float turn = static_cast<float>(f_time - SHINE_TIME) / FLIGHT_TIME * std::numbers::pi_v<float>;
  for (size_t i = 0; i < f_lights.size(); ++i)
    f_lights[i]->SetPositionOffset({std::sin(turn) * (i % 2 == 0 ? WIDTH : -WIDTH), std::sin(turn * 2) * -HEIGHT, 0});
}

bool MaterialEffect::IsPlaying() const {
  // A sprite that no longer exists counts as finished.
  return std::ranges::any_of(f_played, [](const auto& sprite) { return sprite != nullptr && sprite->IsAnimating(); });
}

}  // namespace Orvane
