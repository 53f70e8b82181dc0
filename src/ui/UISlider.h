/*
 * Declares a slider whose value can be reached as a share of its range or as whole steps. Both
 * views lead to the one value kept by the engine's slider, so setting one changes the other. A
 * tween moves the share over time, driven by HandleLate.
 */
#pragma once

#include "engine/Controls.h"
#include "framework/Tween.h"
#include "ui/ControlWidget.h"

namespace Orvane {

/// A value that a finger slides. Code sets it as a share of its range, or in steps.
class UISlider final : public engine::Slider, public ControlWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::Slider;

  using ProcessCallback = SliderCallback;

  /// From 0 to 1, whatever the range.
  void SetValue(float share) { SetNormalizedValue(share); }
  float GetValue() const { return normalizedValue(); }
  // With steps from 2 to 12, step 7 is the share 0.5.
  void SetSteps(int32_t step) { SetRawValue(static_cast<float>(step)); }
  int32_t GetSteps() const;
  void SetStepsMin(int32_t step) { SetMinValue(static_cast<float>(step)); }
  int32_t GetStepsMin() const;
  void SetStepsMax(int32_t step) { SetMaxValue(static_cast<float>(step)); }
  int32_t GetStepsMax() const;
  void MoveValue(float share, const MoveTiming& timing);
  void CancelMoveValue() { f_tween.CancelMove(); }
  bool IsValueMoving() const { return f_tween.IsRunning(); }
  /// On every change, whatever the cause.
  void SetValueChangedCallback(ProcessCallback callback) { f_onValueChanged = std::move(callback); }

  void Enable() override { SetEnabledState(true); }
  void Disable() override { SetEnabledState(false); }
  bool IsEnabled() const { return f_controlEnabled; }
  // Reads the state that HandleLate last showed, so a change of the global switch counts only from
  // then on.
  bool AnswersTouches() const override { return interactable() && !isControlDisabled(); }
  void StoreControl();
  void RestoreControl();
  void Pause(bool paused);

  WidgetType GetWidgetType() const override { return TYPE; }

  void HandleAwake() override;
  void HandleLate() override;
  void OnPointerDown(const engine::PointerEvent& event) override;
  void OnPointerUp(const engine::PointerEvent& event) override;
  void OnInitializePotentialDrag(engine::PointerEvent& event) override;
  void OnDrag(const engine::PointerEvent& event) override;

 private:
  void SetEnabledState(bool enabled);

  ProcessCallback f_onValueChanged;
  Tween f_tween;
  // f_touched lasts from an accepted press to its release and makes sure that a release without
  // one reports nothing.
  bool f_paused = false, f_touched = false;
  // Means nothing until StoreControl has set f_stored.
  bool f_storeEnabled = true, f_stored = false;
};

}  // namespace Orvane
