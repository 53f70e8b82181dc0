/*
 * Runs a slider that touches, code or a tween can move, and tells its owner about changes and
 * finished touches. HandleLate carries the tween's progress into the value, then shows the slider
 * as usable only if both its own switch and the system allow it. Store and restore concern only
 * the own switch.
 */
#include "ui/UISlider.h"

#include "engine/Wrap.h"
#include "framework/TaskManager.h"
#include "graphics/Graphic.h"
#include "ui/BaseMenuSprite.h"

namespace Orvane {

using engine::PointerEvent;

DEFINE_CLASS(UISlider, Slider, "UISlider")

void UISlider::HandleAwake() {
  Attach(*this);
  f_controlEnabled = interactable();
  onValueChanged = [this](float) {
    const CurrentTaskScope scope(GetOwner());
    f_onValueChanged(this);
  };
}

int32_t UISlider::GetSteps() const { return engine::Wrap::To(value()); }
int32_t UISlider::GetStepsMin() const { return engine::Wrap::To(minValue()); }
int32_t UISlider::GetStepsMax() const { return engine::Wrap::To(maxValue()); }

void UISlider::MoveValue(float share, const MoveTiming& timing) {
  // The tween works on vectors, so the share travels in x. If no move is started, the value is set
  // at once.
  if (!f_tween.Move({GetValue(), 0, 0}, {share, 0, 0}, timing)) SetValue(share);
}

void UISlider::SetEnabledState(bool enabled) {
  f_controlEnabled = enabled;
  SetInteractable(enabled);
}

void UISlider::StoreControl() {
  f_storeEnabled = f_controlEnabled;
  f_stored = true;
}

void UISlider::RestoreControl() {
  if (f_stored) SetEnabledState(f_storeEnabled);
}

void UISlider::Pause(bool paused) {
  if (std::exchange(f_paused, paused) != paused) SetEnabled(!paused);
}

void UISlider::HandleLate() {
  if (!f_paused && f_tween.Update()) SetValue(f_tween.GetProgress().x);
  const Graphic* graphic = Graphic::GetInstance();
  const bool shownInvalid =
      isSystemStatusInvalidated() || (!graphic->IsSliderEnabled() && !graphic->IsSliderNotDisabled(instanceID()));
  // f_controlEnabled is left alone, so the slider becomes usable again once the system allows it.
  const bool shown = f_controlEnabled && !shownInvalid;
  if (interactable() != shown) SetInteractable(shown);
}

void UISlider::OnPointerDown(const PointerEvent& event) {
  if (isControlDisabled()) return;
  f_touched = true;
  Slider::OnPointerDown(event);
}

void UISlider::OnInitializePotentialDrag(PointerEvent& event) {
  if (!isControlDisabled()) Slider::OnInitializePotentialDrag(event);
}

void UISlider::OnDrag(const PointerEvent& event) {
  if (!isControlDisabled()) Slider::OnDrag(event);
}

void UISlider::OnPointerUp(const PointerEvent& event) {
  // Cleared before the control check, so a touch that ends while control is off is not counted
  // later.
  const bool touched = std::exchange(f_touched, false);
  if (isControlDisabled()) return;
  Slider::OnPointerUp(event);
  if (touched) FinishOperation();
}

}  // namespace Orvane
