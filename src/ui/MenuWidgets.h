/*
 * Declares a base class that gives a layout its calls for buttons, toggles, sliders and input
 * fields, and some that span kinds. The derived class supplies one thing, the registry returned by
 * GetMenuSpriteInfo, and the rest is built on it. Callers select widgets by part address, or leave
 * it out and pass a default one, and the questions answer with plain values. The class holds no
 * data, so its answers reflect the widgets at the moment of the call.
 */
#pragma once

#include "framework/Tween.h"
#include "graphics/PartAddress.h"
#include "ui/MenuSpriteTypes.h"

namespace Orvane {

// A forward declaration is enough for the pointer used here; code that works with the registry
// includes the full type.
class MenuSpriteInfo;

/// The operations on what answers touches in a layout, by part address. Setters reach all selected widgets; a question is
/// answered by the first one with something to say.
class MenuWidgets {
 public:
  /// The layout's registry of widgets; null without one.
  virtual MenuSpriteInfo* GetMenuSpriteInfo() const = 0;

  // Buttons
  bool IsButtonEnabled(const PartAddress& address = {}) const;
  void EnableButton(const PartAddress& address = {});
  // Switches the button's events, which is separate from the greying done by InvalidateButton.
  void DisableButton(const PartAddress& address = {});
  /// Greyed out. Pressed, it still decides: whoever greys it asks for this.
  void InvalidateButton(Switch invalidated, const PartAddress& address = {});
  bool IsButtonInvalidated(const PartAddress& address = {}) const;
  // This and the touch questions down to IsButtonOuted are false for a disabled or hidden button.
  // The two about a decision don't depend on that.
  bool IsButtonDowned(const PartAddress& address = {}) const;
  bool IsButtonTouched(const PartAddress& address = {}) const;
  bool IsButtonCanceled(const PartAddress& address = {}) const;
  bool IsButtonRepeatTouched(const PartAddress& address = {}) const;
  bool IsButtonOuted(const PartAddress& address = {}) const;
  bool IsButtonDecided(const PartAddress& address = {}) const;
  /// Its animation has ended as well.
  bool IsButtonDecidedEnd(const PartAddress& address = {}) const;
  void SetButtonName(std::string_view name, const PartAddress& address = {});
  void SetButtonStatus(ButtonStatus buttonStatus, const PartAddress& address = {});
  // Gives one status even if several hold: decided goes before downed, downed before touched. An
  // inactive button is Normal.
  ButtonStatus GetButtonStatus(const PartAddress& address = {}) const;
  bool IsButtonAnimating(ButtonStatus buttonStatus, const PartAddress& address = {}) const;
  void SetButtonSound(const WidgetSound& sound, ButtonStatus buttonStatus, const PartAddress& address = {});
  /// While it is greyed.
  void SetInvalidatedButtonSound(const WidgetSound& sound, ButtonStatus buttonStatus, const PartAddress& address = {});
  // ButtonCallback must be the same type as UIButton::ProcessCallback, which the definition names,
  // or the two no longer match. The other callback types are paired in the same way.
  void SetButtonCallback(const ButtonCallback& onCallback, ButtonStatus buttonStatus, const PartAddress& address = {});
  /// The observer hears of each state under its number, beside the callbacks.
  void SetButtonEventID(int32_t eventID, const ButtonEventCallback& onCallback, const PartAddress& address = {});
  void SetSwitchImageNo(int32_t switchImageNo, const PartAddress& address = {});
  int32_t GetSwitchImageNo(const PartAddress& address = {}) const;
  /// In ticks.
  int32_t GetButtonTouchingTime(const PartAddress& address = {}) const;
  void SetButtonColor(int32_t colorSetNo, const PartAddress& address = {});
  int32_t GetButtonColor(const PartAddress& address = {}) const;
  void PauseButton(Switch paused, const PartAddress& address = {});
  void SetButtonOperationMode(OperationMode operationMode, const PartAddress& address = {});
  void SetButtonControlMask(uint32_t controlMask, const PartAddress& address = {});
  // Of the whole layout, whatever their state; 0 without a registry.
  int32_t GetNumOfButtons() const;
  /// What can be touched, in the world.
  engine::Rect GetButtonRange(const PartAddress& address = {}) const;

  // Toggles
  void EnableToggle(const PartAddress& address = {});
  void DisableToggle(const PartAddress& address = {});
  void SetToggleName(std::string_view name, const PartAddress& address = {});
  void SetToggle(Switch toggleOn, const PartAddress& address = {});
  bool IsToggleOn(const PartAddress& address = {}) const;
  void SetToggleCallback(const ToggleCallback& onCallback, ToggleStatus toggleStatus, const PartAddress& address = {});
  void SetToggleSound(const WidgetSound& sound, ToggleStatus toggleStatus, const PartAddress& address = {});
  void SetInvalidatedToggleSound(const WidgetSound& sound, ToggleStatus toggleStatus, const PartAddress& address = {});
  void PauseToggle(Switch paused, const PartAddress& address = {});
  void SetToggleOperationMode(OperationMode operationMode, const PartAddress& address = {});
  void SetToggleControlMask(uint32_t controlMask, const PartAddress& address = {});
  int32_t GetNumOfToggles() const;

  // Sliders. Values are shares of the range.
  void EnableSlider(const PartAddress& address = {});
  void DisableSlider(const PartAddress& address = {});
  void SetSliderName(std::string_view name, const PartAddress& address = {});
  void SetSliderValue(float value, const PartAddress& address = {});
  float GetSliderValue(const PartAddress& address = {}) const;
  // IsSliderValueMoving tells whether a move is running, and CancelMoveSliderValue breaks it off.
  void MoveSliderValue(float value, const MoveTiming& timing, const PartAddress& address = {});
  void CancelMoveSliderValue(const PartAddress& address = {});
  bool IsSliderValueMoving(const PartAddress& address = {}) const;
  void SetSliderSteps(int32_t steps, const PartAddress& address = {});
  int32_t GetSliderSteps(const PartAddress& address = {}) const;
  void SetSliderCallback(const SliderCallback& onCallback, const PartAddress& address = {});
  void PauseSlider(Switch paused, const PartAddress& address = {});
  void SetSliderOperationMode(OperationMode operationMode, const PartAddress& address = {});
  void SetSliderControlMask(uint32_t controlMask, const PartAddress& address = {});
  int32_t GetNumOfSliders() const;

  // Input fields
  void EnableInputField(const PartAddress& address = {});
  void DisableInputField(const PartAddress& address = {});
  void SetInputFieldName(std::string_view name, const PartAddress& address = {});
  void SetInputFieldText(std::string_view text, const PartAddress& address = {});
  // A copy that the caller owns.
  std::string GetInputFieldText(const PartAddress& address = {}) const;
  void SetInputFieldLineType(InputFieldLineType lineType, const PartAddress& address = {});
  // Single without a registry. The content type is then Standard and the keyboard type Default.
  InputFieldLineType GetInputFieldLineType(const PartAddress& address = {}) const;
  void SetInputFieldContentType(InputFieldContentType contentType, const PartAddress& address = {});
  InputFieldContentType GetInputFieldContentType(const PartAddress& address = {}) const;
  void SetInputFieldKeyboardType(InputFieldKeyboardType keyboardType, const PartAddress& address = {});
  InputFieldKeyboardType GetInputFieldKeyboardType(const PartAddress& address = {}) const;
  /// In 16-bit units; 0 for no limit.
  void SetInputFieldCharacterLimit(int32_t characterLimit, const PartAddress& address = {});
  int32_t GetInputFieldCharacterLimit(const PartAddress& address = {}) const;
  /// The keyboard's own line for the text is hidden.
  void EnableInputFieldHiddenMobileInput(const PartAddress& address = {});
  void DisableInputFieldHiddenMobileInput(const PartAddress& address = {});
  void EnableInputFieldReadOnly(const PartAddress& address = {});
  void DisableInputFieldReadOnly(const PartAddress& address = {});
  // The callbacks of input fields take no status, unlike those of buttons and toggles; the method
  // chosen decides what they follow.
  void SetInputFieldValidateCallBack(const InputValidateCallback& onCallback, const PartAddress& address = {});
  void SetInputFieldEditEndCallback(const InputEditCallback& onCallback, const PartAddress& address = {});
  void SetInputFieldChangedValueCallback(const InputEditCallback& onCallback, const PartAddress& address = {});
  void PauseInputField(Switch paused, const PartAddress& address = {});
  void SetInputFieldOperationMode(OperationMode operationMode, const PartAddress& address = {});
  void SetInputFieldControlMask(uint32_t controlMask, const PartAddress& address = {});
  // UpdateControl doesn't cover input fields, so a full update calls both.
  void UpdateInputFieldControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated);
  int32_t GetNumOfInputFields() const;

  // All kinds. Which groups lock them, and what one use of them switches off. Locks leave input fields alone.
  void SetControlMask(uint32_t controlMask, const PartAddress& address = {});
  void UpdateControl(uint32_t controlMask, bool functionDisabled, bool statusInvalidated);
  // Input fields and pin holes don't count: a layout with nothing else answers false.
  bool HasControlComponent() const;
  // Reaches input fields as well, but not pin holes.
  void EnableByOperationMode(OperationMode operationMode);
  void DisableByOperationMode(OperationMode operationMode);
  // Covers input fields but not pin holes. RestoreWidgetControl goes to the same kinds and belongs
  // after it.
  void StoreWidgetControl();
  void RestoreWidgetControl();
  /// All buttons, sliders, scroll views, toggles and pin holes.
  void PauseWidgets(bool paused);

 protected:
  // Protected and not virtual, so outside code can't delete a layout through a MenuWidgets
  // pointer. Owners have to hold the derived type.
  ~MenuWidgets() = default;

 private:
  // These templates are defined and instantiated in MenuWidgets.cpp only. Being private, they are
  // out of reach for derived classes, so a new operation is added as a member there.
  template <class T, class F>
  void Each(const PartAddress& address, F f) const;
  template <class T, class Answer, class F>
  Answer Ask(const PartAddress& address, Answer none, F ask) const;
  template <class T>
  int32_t Count() const;
  // The pack takes all types written at the call and F is deduced from the argument:
  // EachOf<UISlider, UIInputField>({}, f) has two kinds in T.
  template <class... T, class F>
  void EachOf(const PartAddress& address, F f) const;
};

}  // namespace Orvane
