/*
 * Plays changes of a character's GP and TP as a small animated gauge, over the figure or at the
 * foot of the screen. Open sets the bars, starts the fade-in and switches to the animation phase;
 * OnUpdate then runs the step that belongs to the current phase, from loading to fading out. Both
 * pools share one sprite, one place and one closing delay, but each has its own StatusInfo, so
 * they can move together. Until loading has created the sprite, Open and Close do not start
 * anything.
 */
#include "match/hud/CharacterGauge.h"

#include "assets/ResourceLoader.h"
#include "framework/Define.h"
#include "framework/WorkArea.h"
#include "graphics/Graphic.h"
#include "match/hud/PitchProjection.h"
#include "match/play/Character.h"
#include "match/play/Playing.h"
#include "player/strength/CharacterStatus.h"
#include "ui/MenuSprite.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace Orvane {

namespace {

using StatusType = CharacterGauge::StatusType;

constexpr const char* MENU_CHARACTER_GUAGE = "MenuPrefabs/Systems/figure_gauge";
constexpr const char *PARTS_NAME_BASIC = "basic", *PARTS_NAME_PLAYER = "player", *PARTS_NAME_ENEMY = "enemy",
                     *PARTS_NAME_SLIDER_FILL = "fill";
struct GaugeParts {
  const char *base, *baseBlack, *slider, *sliderShadow;
};
constexpr engine::EnumArray<StatusType, GaugeParts> PARTS{{{{"base_gp", "base_gp_black", "slider_gp", "slider_gp_shadow"},
                                                            {"base_tp", "base_tp_black", "slider_tp", "slider_tp_shadow"}}}};
constexpr float SCALE = 1.5f;
constexpr int32_t MOVE_TIME = 8, FADE_TIME = 2, DRAW_PRIORITY = 3, DRAW_PRIORITY_NEAR = 211, DRAW_PRIORITY_SCREEN = 510;

constexpr std::array TYPES{StatusType::GP, StatusType::TP};
// The parts of one pool that fade as one: both base plates and the fills of both sliders. They get
// the same timing, so the base alone can be asked whether the fade still runs.
std::array<PartAddress, 4> FadingParts(StatusType type) {
  const GaugeParts& parts = PARTS[type];
  return {PartAddress(parts.base), parts.baseBlack, {PARTS_NAME_SLIDER_FILL, parts.slider}, {PARTS_NAME_SLIDER_FILL, parts.sliderShadow}};
}

}  // namespace

void CharacterGauge::OnUpdate() {
  switch (GetPhase()) {
    case PHASE_LOAD: return Load();
    case PHASE_ANIMATION: return Animate();
    case PHASE_CLOSE: return UpdateClose();
    default: return;
  }
}

void CharacterGauge::Load() {
  // The request goes out only in the first tick of the phase; later ticks wait for it to finish.
  if (GetPhaseTime() == 0) return resourceLoader()->LoadRsPrefab(MENU_CHARACTER_GUAGE, this);
  if (resourceLoader()->IsLoading(this)) return;
  f_menuSprite = graphic()->AddMenuSprite(this);
  f_menuSprite->SetData(MENU_CHARACTER_GUAGE);
  f_menuSprite->SetName("CharacterGauge");
  f_menuSprite->SetRenderLayer(Define::RENDER_LAYER_UI);
  f_menuSprite->SetDrawPriority(DRAW_PRIORITY);
  SetScale(SCALE);
  f_menuSprite->Hide();
  // Both pools start fully transparent, because Open shows the whole sprite even when only one of
  // them changes, and the other must not appear with it.
  for (const StatusType type : TYPES)
    for (const PartAddress& part : FadingParts(type)) f_menuSprite->SetAlpha(0, part);
  SetPhase(PHASE_WAIT);
}

void CharacterGauge::Open(StatusType type, int32_t beforeValue, int32_t afterValue, DisplayPosition displayPosition,
                          bool autoClose) {
  if (f_menuSprite == nullptr || f_character == nullptr) return;
  const CharacterParam& total = f_character->GetCharacterEntity()->status().totalParam();
  // At least 1, so that a pool with a maximum of 0 does not divide by zero.
  const auto max = static_cast<float>(std::max(type == StatusType::GP ? total.GP() : total.TP(), 1));
  const GaugeParts& parts = PARTS[type];
  StatusInfo& info = f_statusInfos[type];
  // Resets this pool only; the other keeps moving if it was opened in the same tick.
  info = {};
  info.autoClosed = autoClose;
  f_displayPosition = displayPosition;
  f_closeDelayTime = 0;
  for (const char* slider : {parts.slider, parts.sliderShadow})
    f_menuSprite->SetSliderValue(static_cast<float>(beforeValue) / max, slider);
  SetScale(SCALE);
  // Equal values set the bars but neither show the gauge nor change the phase.
  if (beforeValue == afterValue) return;

  info.gaugeMoved = false;
  info.animationEnabled = true;
  info.gain = afterValue > beforeValue;
  // The share of the bar moved in a tick: from 100 to 60 with a maximum of 200 it is 40 / 200 / 8
  // = 0.025.
  info.addGaugeValue = static_cast<float>(std::abs(beforeValue - afterValue)) / max / MOVE_TIME;
  f_menuSprite->Show();
  SetPlace(displayPosition);
  MoveAlpha(type, 1, 0);
  // The part that changes shows behind the bar.
  f_menuSprite->SetColor(info.gain ? CharacterCard::GAUGE_BACK_COLORS[type] : CharacterCard::GAUGE_COLORS[type],
                         {PARTS_NAME_SLIDER_FILL, parts.sliderShadow});
  // One slider jumps to the end and the other catches up later. Losing 40 from 100 of 200 puts the
  // front at 0.3 and leaves the shadow at 0.5 to drain; a gain puts the shadow ahead and lets the
  // front grow up to it.
  f_menuSprite->SetSliderValue(static_cast<float>(afterValue) / max, info.gain ? parts.sliderShadow : parts.slider);
  SetPhase(PHASE_ANIMATION);
}

// Over a figure the basic part is used. At the foot of the screen, characters of the own side take
// the player part on the right, the others the enemy part on the left.
void CharacterGauge::SetPlace(DisplayPosition displayPosition) {
  const bool onScreen = displayPosition == DisplayPosition::ScreenBottom;
  const bool mine = f_character->GetTeam() == Playing().myTeam;
  f_menuSprite->SetDrawPriority(onScreen                                                  ? DRAW_PRIORITY_SCREEN
                                : displayPosition == DisplayPosition::CharacterNearBottom ? DRAW_PRIORITY_NEAR
                                                                                          : DRAW_PRIORITY);
  f_menuSprite->SetShown(!onScreen, PARTS_NAME_BASIC);
  f_menuSprite->SetShown(onScreen && mine, PARTS_NAME_PLAYER);
  f_menuSprite->SetShown(onScreen && !mine, PARTS_NAME_ENEMY);
  f_menuSprite->SetAttachMode(!onScreen ? AttachMode::None : mine ? AttachMode::RightBottom : AttachMode::LeftBottom);
}

void CharacterGauge::Animate() {
  bool moved = true;
  for (const StatusType type : TYPES) {
    StatusInfo& info = f_statusInfos[type];
    // The bar holds still until its fade-in is over.
    if (!info.gaugeMoved && !f_menuSprite->IsAlphaMoving(PARTS[type].base)) MoveGauge(type, info);
    // A pool that was not opened has no animation enabled and counts as done, so it does not hold
    // up the other.
    moved &= !info.animationEnabled || info.gaugeMoved;
  }
  Follow();
  if (!moved) return;
  // A single pool opened without automatic closing keeps the whole gauge open until Close or
  // QuickClose is called.
  const bool autoClosed = std::ranges::all_of(f_statusInfos, &StatusInfo::autoClosed);
  // Clears that wish after use. Open resets only its own pool, so a false left on GP would
  // otherwise keep a later TP gauge open.
  for (StatusInfo& info : f_statusInfos) info.autoClosed = true;
  SetPhase(autoClosed ? PHASE_CLOSE : PHASE_CLOSE_WAIT);
}

/// A loss flashes white, turns red and drains; a gain flashes white, and the bar grows over it.
void CharacterGauge::MoveGauge(StatusType type, StatusInfo& info) {
  const GaugeParts& parts = PARTS[type];
  const PartAddress fill(PARTS_NAME_SLIDER_FILL, parts.sliderShadow);
  // Each colour is started once and then waited for over the following ticks. A gain passes
  // through step 1 only, a loss through 1 and 2, before the bar begins to move.
  if (info.colorStep == 0) {
    const MoveTiming toWhite =
        info.gain ? MoveTiming{8} : MoveTiming{2, Interpolation::Mode::Linear, Interpolation::LoopType::None, 3};
    f_menuSprite->MoveColor(CharacterCard::GAUGE_RECOVERY_COLOR, toWhite, fill);
    info.colorStep = 1;
    return;
  }
  if (f_menuSprite->IsColorMoving(fill)) return;
  if (!info.gain && info.colorStep == 1) {
    f_menuSprite->MoveColor(CharacterCard::GAUGE_DAMAGE_COLOR, {4}, fill);
    info.colorStep = 2;
    return;
  }
  const float front = f_menuSprite->GetSliderValue(parts.slider), shadow = f_menuSprite->GetSliderValue(parts.sliderShadow);
  const char* moving = info.gain ? parts.slider : parts.sliderShadow;
  const float end = info.gain ? shadow : front;
  // Clamping makes the last step land on the end value itself, so the equality below comes true
  // even if rounding makes the steps miss it slightly. From 0.5 down to 0.3 by 0.025 takes about
  // eight ticks.
  const float next = info.gain ? std::min(front + info.addGaugeValue, end) : std::max(shadow - info.addGaugeValue, end);
  f_menuSprite->SetSliderValue(next, moving);
  info.gaugeMoved = next == end;
}

void CharacterGauge::Follow() {
  if (f_displayPosition == DisplayPosition::ScreenBottom) return f_menuSprite->SetPosition({});
  std::optional<engine::Vector3> place = f_character == nullptr ? std::nullopt : ToMenuPosition(f_character->GetPosition());
  // Without a place in the menu the gauge stays where it was last put.
  if (!place) return;
  if (f_displayPosition == DisplayPosition::CharacterBottom) *place += engine::Vector3(0, -90, 0);
  else if (f_displayPosition == DisplayPosition::CharacterNearBottom) *place += engine::Vector3(-16, -40, 0);
  f_menuSprite->SetPosition(*place);
}

void CharacterGauge::Close(int32_t delayTime) {
  f_closeDelayTime = delayTime;
  // The phase is left alone while the sprite is missing, since changing it would break off the
  // loading.
  if (f_menuSprite != nullptr) SetPhase(PHASE_CLOSE);
}
void CharacterGauge::QuickClose() {
  if (f_menuSprite == nullptr) return;
  f_menuSprite->Hide();
  SetPhase(PHASE_WAIT);
}

void CharacterGauge::UpdateClose() {
  if (GetPhaseTime() == 0) {
    for (const StatusType type : TYPES) {
      // Stops whatever was still to move, so the next opening does not pick up an old animation.
      f_statusInfos[type] = {};
      // Only pools that can be seen are faded; one that is already transparent needs no waiting.
      if (f_menuSprite->GetAlpha(PARTS[type].base) != 0) MoveAlpha(type, 0, f_closeDelayTime);
    }
  }
  if (std::ranges::any_of(TYPES, [this](StatusType type) { return f_menuSprite->IsAlphaMoving(PARTS[type].base); })) return;
  // Cleared so that a delay given to Close serves for that one closing.
  f_closeDelayTime = 0;
  QuickClose();
}

void CharacterGauge::MoveAlpha(StatusType type, float alpha, int32_t delayTime) {
  for (const PartAddress& part : FadingParts(type)) {
    // Drops a fade still under way, such as the fade-out when the gauge is opened again while
    // closing.
    f_menuSprite->CancelMoveAlpha(part);
    f_menuSprite->MoveAlpha(alpha, {FADE_TIME, Interpolation::Mode::Linear, Interpolation::LoopType::None, delayTime}, part);
  }
}

void CharacterGauge::SetScale(float scale) {
  // Scales the part used over figures; the two shown at the foot of the screen keep their size.
  if (f_menuSprite != nullptr) f_menuSprite->SetScale({scale, scale, 1}, PARTS_NAME_BASIC);
}
bool CharacterGauge::IsNotClose() const {
  return GetPhase() != PHASE_CLOSE && f_menuSprite != nullptr && f_menuSprite->IsShown();
}

}  // namespace Orvane
