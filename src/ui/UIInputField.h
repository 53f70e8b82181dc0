#pragma once

#include "engine/Controls.h"
#include "ui/ControlWidget.h"

namespace Orvane {

/// A text that the player types. Enter ends a single line; pasted lines become one.
class UIInputField final : public engine::InputField, public ControlWidget {
 public:
  DECLARE_CLASS()
  static constexpr WidgetType TYPE = WidgetType::InputField;

  using ProcessEditCallback = InputEditCallback;
  using ProcessValidateCallBack = InputValidateCallback;

  // An empty callback leaves the one before.
  void SetInputValidateCallBack(const ProcessValidateCallBack& callback);
  void SetEditEndCallback(const ProcessEditCallback& callback);
  void SetChangedValueCallback(const ProcessEditCallback& callback);

  void SetLineType(InputFieldLineType type) { f_lineType = type; }
  InputFieldLineType GetLineType() const { return f_lineType; }
  /// What stands in it is shown or hidden at once.
  void SetContentType(InputFieldContentType type);
  InputFieldContentType GetContentType() const { return static_cast<InputFieldContentType>(contentType); }
  /// Only remembered: the keyboard that opens is the layout's.
  void SetKeyboardType(InputFieldKeyboardType type) { f_keyboardType = type; }
  InputFieldKeyboardType GetKeyboardType() const { return f_keyboardType; }

  void Enable() override { SetEnabledState(true); }
  void Disable() override { SetEnabledState(false); }
  bool IsEnabled() const { return f_controlEnabled; }
  bool AnswersTouches() const override { return interactable(); }
  void StoreControl();
  void RestoreControl();
  void Pause(bool paused);

  WidgetType GetWidgetType() const override { return TYPE; }
  /// The object keeps its own name.
  void SetName(std::string_view name) override { f_name = name; }

  void HandleAwake() override;
  void HandleLate() override;

 protected:
  char16_t Validate(const std::string& text, int32_t place, char16_t unit) override;

 private:
  void SetEnabledState(bool enabled);
  void Tell(const ProcessEditCallback& callback);
  void OnTextChanged();

  ProcessEditCallback f_onValueChanged, f_onEndEdit;
  ProcessValidateCallBack f_onValidateInput;
  InputFieldLineType f_lineType = InputFieldLineType::Single;
  InputFieldKeyboardType f_keyboardType = InputFieldKeyboardType::Default;
  bool f_paused = false;
  bool f_storeEnabled = true, f_stored = false;
};

}  // namespace Orvane
