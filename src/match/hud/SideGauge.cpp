/*
 * Shows one side's points at the left or right edge, as a slider or as a number. SetGaugeValue is
 * what moves the slider: AddGaugeValue calls it at once or lets a tween feed it from OnUpdate,
 * which also drives the blinking. Values may come before the layout does; they are stored, and
 * OnMenuSpriteSet draws them and leaves the gauge hidden until it is opened. A press changes the
 * view of both sides' gauges together.
 */
#include "match/hud/SideGauge.h"

#include "assets/ResourceLoader.h"
#include "assets/SoundPlayers.h"
#include "framework/WorkArea.h"
#include "match/play/Game.h"
#include "match/play/Player.h"
#include "match/play/Playing.h"
#include "ui/MenuSprite.h"

namespace Orvane {

namespace {
constexpr std::string_view GAUGE = "gauge", COUNT = "count", BUTTON = "button", NUMBER = "number", GUIDE = "guide";
constexpr engine::EnumArray<Define::TeamMenuDirection, std::string_view, 2> LAYOUTS{"MenuPrefabs/Subs/sub_game_side_gauge_left",
                                                                                    "MenuPrefabs/Subs/sub_game_side_gauge_right"};
}  // namespace

void SideGauge::OnAwake() {
  Menu::OnAwake();
  SetName("SideGauge");
  HideBaseAtClose();
}

void SideGauge::OnLoad() { resourceLoader()->LoadRsPrefab(LAYOUTS[f_direction], this); }

void SideGauge::OnMenuSpriteSet() {
  f_sprite = SetData(LAYOUTS[f_direction], 0, 0);
  f_sprite->SetRenderLayer(8);
  f_sprite->SetDrawPriority(500);
  // The maximum is written to the layout here and nowhere else, so SetGaugeValueMax has to be
  // called before.
  f_sprite->SetText("/" + std::to_string(f_gaugeValueMax), "text_gauge_value_denom");
  f_sprite->DisableSlider("slider");
  f_sprite->SetAttachMode(IsLeft() ? AttachMode::Left : AttachMode::Right);
  f_sprite->SetButtonSound(-1, ButtonStatus::Decided);
  SetGaugeValue(f_gaugeValue);
  ChangeViewMode(ViewMode::Gauge);
  HideGuide();
  Hide();
}

void SideGauge::SetGaugeValue(int32_t value) {
  // A value above the maximum is cut to it, 25 of 20 to 20, so AddGaugeValue may pass sums that go
  // too far.
  f_gaugeValue = std::min(value, f_gaugeValueMax);
  if (f_sprite == nullptr) return;
  f_sprite->SetSliderValue(f_gaugeValueMax != 0 ? static_cast<float>(f_gaugeValue) / static_cast<float>(f_gaugeValueMax) : 0,
                           "slider");
  f_sprite->SetText(std::to_string(f_gaugeValue), "text_gauge_value_numer");
  // Being full overrules the stored mode in ChangeViewMode, so the mode is applied again when the
  // gauge has filled or been emptied.
  if (f_gaugeValue == 0 || IsFull()) ChangeViewMode(f_viewMode);
  f_sprite->SetShown(IsFull(), "effect");
}

void SideGauge::AddGaugeValue(int32_t addGaugeValue, bool gaugeAnimationPlayed, bool numberEffectPlayed) {
  // A tween still under way is dropped where it stands, and the new one starts from the value
  // reached by then.
  f_tween.CancelMove();
  f_moving = gaugeAnimationPlayed;
  if (gaugeAnimationPlayed) {
    f_tween.Move({static_cast<float>(f_gaugeValue), 0, 0}, {static_cast<float>(f_gaugeValue + addGaugeValue), 0, 0}, {10});
  } else {
    SetGaugeValue(f_gaugeValue + addGaugeValue);
  }
  if (!numberEffectPlayed || f_sprite == nullptr) return;
  // The number that pops up is the amount added, not the new total.
  f_sprite->SetNumberVolume(addGaugeValue, {NUMBER, COUNT});
  f_sprite->PlayAnimation(COUNT, COUNT);
}

void SideGauge::OnUpdate() {
  Menu::OnUpdate();
  if (f_moving) {
    f_moving = f_tween.Update();
    if (f_moving) SetGaugeValue(static_cast<int32_t>(f_tween.GetProgress().x));
  }
  if (!f_blinking || f_sprite == nullptr) return;
  // With a BLINK_TIME of 12 the gauge is shown at 0, hidden at 6 and shown again at 12; nothing is
  // touched in between.
  if (f_blinkTime % (BLINK_TIME / 2) == 0) f_sprite->SetShown(f_blinkTime % BLINK_TIME == 0, GAUGE);
  ++f_blinkTime;
}

void SideGauge::ChangeViewMode(ViewMode viewMode) {
  f_viewMode = viewMode;
  if (f_sprite == nullptr) return;
  const bool number = viewMode == ViewMode::Number && !IsFull();
  f_sprite->SetShown(number, {NUMBER, BUTTON});
  f_sprite->SetShown(!number, {GAUGE, BUTTON});
}

void SideGauge::StartBlink() {
  f_blinkTime = 0;
  f_blinking = true;
}

void SideGauge::StopBlink() {
  // Blinking may end in its hidden half, so the stored mode is applied once more to settle what is
  // seen.
  ChangeViewMode(f_viewMode);
  f_blinking = false;
}

void SideGauge::ShowGuide() {
  if (f_sprite != nullptr) f_sprite->Show(GUIDE);
}

void SideGauge::HideGuide() {
  if (f_sprite != nullptr) f_sprite->Hide(GUIDE);
}

bool SideGauge::IsGuideShown() const { return f_sprite != nullptr && f_sprite->IsShown(GUIDE); }
bool SideGauge::IsTouching(const engine::Vector2& point) const { return f_sprite != nullptr && f_sprite->HitTest(point); }
engine::Vector3 SideGauge::GetGaugePosition() const {
  return f_sprite != nullptr ? f_sprite->GetPositionByAbsolute(GAUGE) : engine::Vector3();
}

void SideGauge::Open() {
  if (f_openEnabled) Menu::Open();
}

void SideGauge::OnClosed(int32_t groupNo) {
  Menu::OnClosed(groupNo);
  Hide();
}

// A full gauge only answers with a sound; any other turns both gauges into numbers and back.
void SideGauge::OnButtonDecided(std::string_view buttonName, int32_t spriteIndex, int32_t groupNo) {
  const GameTeam team = IsLeft() ? Playing().myTeam : Turns::Opponent(Playing().myTeam);
  const TeamPoints& points = Match().side(team).points;
  // The points of the match decide here, not f_gaugeValue, which may lag behind while a tween
  // runs.
  if (points.ohajikiPoint() == points.maxOhajikiPoint) {
    SOUND::SE().PLAY(Define::SE::ButtonOhajiki);
    return;
  }
  // Both gauges get the mode reckoned from this one, so they agree afterwards even if they
  // differed before.
  const ViewMode viewMode = f_viewMode == ViewMode::Gauge ? ViewMode::Number : ViewMode::Gauge;
  for (const GameTeam side : {GameTeam::Left, GameTeam::Right}) {
    const Player* player = Playing().game ? Playing().game->GetPlayer(side) : nullptr;
    if (SideGauge* gauge = player != nullptr ? player->GetSideGauge() : nullptr) gauge->ChangeViewMode(viewMode);
  }
  SOUND::SE().PLAY(Define::SE::Decide);
}

}  // namespace Orvane
