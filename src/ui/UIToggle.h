#pragma once

#include "ui/PressWidget.h"

namespace Orvane {

/// An on/off switch. It works like a button without animations, in every rendered frame, and whatever the state of all
/// buttons is. A tap first cancels and then decides: both are told.
class UIToggle final : public engine::Toggle, public PressWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::Toggle;

  using ProcessCallback = ToggleCallback;

  UIToggle() : PressWidget(this) {}

  void SetStatus(ToggleStatus status);
  void SetCallback(ProcessCallback callback, ToggleStatus status);
  /// After a decision.
  void SetValueChangedCallback(ProcessCallback callback) { f_onValueChanged = std::move(callback); }

  void Enable() override;
  void Disable() override;
  bool IsEnabledEvent() const { return f_eventTriggerEnabled; }
  bool AnswersTouches() const override { return !f_paused && IsEnabledEvent(); }
  void EnableEvent() override;
  void DisableEvent() override;

  WidgetType GetWidgetType() const override { return TYPE; }

  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnPointerClick(const engine::PointerEvent& event) override;
  void OnPointerEnter(const engine::PointerEvent& event) override;
  void OnPointerExit(const engine::PointerEvent& event) override;
  void HandleAwake() override;
  void HandleDisable() override;
  void HandlePause(bool paused) override;
  void HandleLate() override;

 protected:
  void DoStateTransition(engine::SelectionState state, bool instant) override;

 private:
  void Call(ButtonStatus status) override;
  void Cancel() override;
  void SwitchOff() override { DisableEvent(); }
  void Decide();
  bool AcceptsFinger(const engine::PointerEvent& event) const {
    return event.pointerId == f_currentMainFingerID && f_eventTriggerEnabled && !f_paused;
  }

  /// Decided since the last update.
  bool f_clickEventFrame = false;
  ProcessCallback f_onValueChanged;
  engine::EnumArray<ButtonStatus, ProcessCallback> f_callbacks;
};

/// The state that a button would have.
ButtonStatus ToButtonStatus(ToggleStatus status);

}  // namespace Orvane
