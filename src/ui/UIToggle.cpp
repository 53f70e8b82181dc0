/*
 * Turns the pointer events of one finger into the steps of a switch. The events mostly set flags,
 * while a decision or a cancel acts at once with colour, sound and callbacks. HandleLate then
 * reads the flags once a frame, holds or rests the widget and clears them for the next frame.
 * SetStatus starts the same steps from code, without a finger.
 */
#include "ui/UIToggle.h"

#include "framework/TaskManager.h"
#include "ui/BaseMenuSprite.h"

namespace Orvane {

using engine::PointerEvent;

DEFINE_CLASS(UIToggle, Toggle, "UIToggle", PRESS_WIDGET_FIELDS(UIToggle))

ButtonStatus ToButtonStatus(ToggleStatus status) {
  switch (status) {
    case ToggleStatus::Downed: return ButtonStatus::Downed;
    case ToggleStatus::Decided: return ButtonStatus::Decided;
    case ToggleStatus::Touched: return ButtonStatus::Touched;
    case ToggleStatus::Outed: return ButtonStatus::Outed;
    case ToggleStatus::Canceled: return ButtonStatus::Canceled;
    case ToggleStatus::RepeatTouched: return ButtonStatus::RepeatTouched;
    default: return ButtonStatus::Normal;
  }
}

void UIToggle::HandleAwake() {
  Attach(*this);
  f_controlEnabled = interactable();
}

void UIToggle::HandleDisable() {
  Toggle::HandleDisable();
  // It would not hear of the finger again, and no other widget could be pressed.
  Reset();
}

void UIToggle::HandlePause(bool paused) {
  if (paused) OnSuspend();
}

// Only the two resting states set a colour here; the touch steps choose the others themselves.
void UIToggle::DoStateTransition(engine::SelectionState state, bool instant) {
  if (state == engine::SelectionState::Normal || state == engine::SelectionState::Disabled) ShowColor(ButtonStatus::Normal);
}

// Switches

void UIToggle::Enable() {
  // Set before the early return, so the flag follows the request even when the toggle is
  // interactable already.
  f_controlEnabled = true;
  if (interactable()) return;
  SetInteractable(true);
  Reset();
}

void UIToggle::Disable() {
  f_controlEnabled = false;
  if (!interactable()) return;
  SetInteractable(false);
  Reset();
}

void UIToggle::EnableEvent() {
  if (f_eventTriggerEnabled) return;
  Reset();
  ShowColor(ButtonStatus::Normal);
  f_eventTriggerEnabled = true;
}

void UIToggle::DisableEvent() {
  if (!f_eventTriggerEnabled) return;
  Reset();
  ShowColor(ButtonStatus::Normal);
  f_eventTriggerEnabled = false;
}

void UIToggle::SetCallback(ProcessCallback callback, ToggleStatus status) {
  // A callback for Normal or Outed is dropped without notice.
  if (status != ToggleStatus::Normal && status != ToggleStatus::Outed) f_callbacks[ToButtonStatus(status)] = std::move(callback);
}

void UIToggle::Call(ButtonStatus status) {
  const CurrentTaskScope scope(GetOwner());
  f_callbacks[status](this);
}

void UIToggle::SetStatus(ToggleStatus status) {
  switch (status) {
    case ToggleStatus::Normal: SetNormal(); break;
    case ToggleStatus::Downed:
      if (!f_downed) BeginTouch();
      break;
    case ToggleStatus::Decided: Decide(); break;
    case ToggleStatus::Touched: SimulateTouch(); break;
    case ToggleStatus::Canceled:
      if (!f_released) Cancel();
      break;
    case ToggleStatus::RepeatTouched: SimulateRepeat(); break;
    default: break;
  }
}

// Steps

void UIToggle::Decide() {
  // Both flags last until the next HandleLate, so two decisions in one frame flip the value once.
  if (f_decided || f_clickEventFrame) return;
  f_downed = f_touched = f_outed = false;
  f_released = f_decided = f_clickEventFrame = true;
  // Flipped before anyone is told, so a handler that reads isOn() gets the new value.
  SetIsOn(!isOn());
  ShowColor(ButtonStatus::Decided);
  PlaySound(ButtonStatus::Decided);
  Tell(ButtonStatus::Decided);
  const CurrentTaskScope scope(GetOwner());
  f_onValueChanged(this);
}

void UIToggle::Cancel() {
  f_released = true;
  ShowColor(ButtonStatus::Canceled);
  // One by number is left to the update after the release.
  if (HasNamedCancelSound()) PlaySound(ButtonStatus::Canceled);
  Tell(ButtonStatus::Canceled);
}

// Touches

void UIToggle::OnPointerDown(const PointerEvent& event) {
  // CatchFinger stands last, so a toggle that does not listen never claims the finger.
  if (!f_eventTriggerEnabled || f_paused || !f_waitingForInput || !CatchFinger(event.pointerId)) return;
  if (!f_decided && !f_released) BeginTouch();
}

void UIToggle::OnPointerEnter(const PointerEvent& event) {
  if (AcceptsFinger(event) && f_touched) f_outed = false;
}

void UIToggle::OnPointerExit(const PointerEvent& event) {
  // Only noted here: a finger that slides back before it lifts clears the flag, and OnPointerUp
  // does not cancel for it.
  if (AcceptsFinger(event) && f_touched) f_outed = true;
}

void UIToggle::OnPointerUp(const PointerEvent& event) {
  if (!AcceptsFinger(event)) return;
  f_released = f_upped = true;
  if (f_outed) {
    Cancel();
  } else if (!interactable()) {
    ShowColor(ButtonStatus::Decided);
    PlaySound(ButtonStatus::Decided);
  } else if (!f_decided && !event.dragging) {
    Cancel();
  }
}

void UIToggle::OnPointerClick(const PointerEvent& event) {
  if (AcceptsFinger(event)) Decide();
}

// The frame

void UIToggle::HandleLate() {
  AdvanceSwitchImage();
  if (f_decided) FinishOperation();
  // A release outside has been cancelled in OnPointerUp, and a tap has been decided by now.
  if (f_upped && !f_outed && !f_decided) {
    ShowColor(ButtonStatus::Canceled);
    if (!f_paused) PlaySound(ButtonStatus::Canceled);
  }
  f_upped = f_downed = f_decided = false;
  if (f_touched && !f_released) {
    Hold();
  } else {
    Rest();
    LetFingerGo();
  }
  f_released = false;
  // After a decision this gives false once, so OnPointerDown refuses touches until the following
  // HandleLate sets it to true again.
  f_waitingForInput = !std::exchange(f_clickEventFrame, false);
}

}  // namespace Orvane
