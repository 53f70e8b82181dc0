/*
 * Lays the game's own rules over the engine's text field. The engine's field runs as multi-line
 * throughout; for a single line, Validate lets the line end in and OnTextChanged takes it out
 * again. Callbacks go out through Tell. f_controlEnabled holds what was asked for, while
 * interactable() is the result, which HandleLate works out again from that wish and the locks of
 * the system.
 */
#include "ui/UIInputField.h"

#include "engine/Text.h"
#include "framework/TaskManager.h"
#include "graphics/Graphic.h"
#include "ui/BaseMenuSprite.h"

namespace Orvane {

DEFINE_CLASS(UIInputField, InputField, "UIInputField")

void UIInputField::HandleAwake() {
  Attach(*this);
  f_controlEnabled = interactable();
  f_keyboardType = static_cast<InputFieldKeyboardType>(keyboardType);
  shouldHideMobileInput = true;
  // Enter reaches the text, where a single line finds its end.
  lineType = engine::InputLineType::MultiLineNewline;
  onEndEdit = [this](const std::string&) { Tell(f_onEndEdit); };
  onValueChanged = [this](const std::string&) { OnTextChanged(); };
  // The layout may have filled it.
  if (!text().empty()) ForceLabelUpdate();
}

// The cast goes by number, so both enums must keep the same values.
void UIInputField::SetContentType(InputFieldContentType type) {
  contentType = static_cast<engine::InputContentType>(type);
  ForceLabelUpdate();
}

void UIInputField::SetInputValidateCallBack(const ProcessValidateCallBack& callback) {
  if (callback) f_onValidateInput = callback;
}
void UIInputField::SetEditEndCallback(const ProcessEditCallback& callback) {
  if (callback) f_onEndEdit = callback;
}
void UIInputField::SetChangedValueCallback(const ProcessEditCallback& callback) {
  if (callback) f_onValueChanged = callback;
}

char16_t UIInputField::Validate(const std::string& text, int32_t place, char16_t unit) {
  // It ends the line and does not stay, so it fits into every kind of text.
  if (unit == '\n' && f_lineType == InputFieldLineType::Single) return unit;
  // The engine's check comes first. The callback sees only what passed, and may change it or
  // refuse it with 0.
  const char16_t accepted = InputField::Validate(text, place, unit);
  return accepted != 0 && f_onValidateInput ? f_onValidateInput(this, accepted) : accepted;
}

void UIInputField::Tell(const ProcessEditCallback& callback) {
  const CurrentTaskScope scope(GetOwner());
  callback(this);
}

void UIInputField::OnTextChanged() {
  Tell(f_onValueChanged);
  if (f_lineType != InputFieldLineType::Single || text().find('\n') == std::string::npos) return;
  // Read before the line ends are removed. "ab\n" becomes "ab" and closes the field; a pasted
  // "a\nb" becomes "ab" and stays open.
  const bool entered = text().back() == '\n';
  SetText(engine::Replace(text(), "\n", ""));
  entered ? DeactivateInputField() : ForceLabelUpdate();
}

void UIInputField::SetEnabledState(bool enabled) {
  f_controlEnabled = enabled;
  SetInteractable(enabled);
}

// There is one slot: storing again overwrites it, and restoring does not empty it.
void UIInputField::StoreControl() {
  f_storeEnabled = f_controlEnabled;
  f_stored = true;
}

void UIInputField::RestoreControl() {
  if (f_stored) SetEnabledState(f_storeEnabled);
}

void UIInputField::Pause(bool paused) {
  // Only a change acts, so repeated calls with the same value leave the component alone.
  if (std::exchange(f_paused, paused) != paused) SetEnabled(!paused);
}

void UIInputField::HandleLate() {
  InputField::HandleLate();
  const Graphic* graphic = Graphic::GetInstance();
  const bool shownInvalid =
      isSystemStatusInvalidated() || (!graphic->IsInputFieldEnabled() && !graphic->IsInputFieldNotDisabled(instanceID()));
  const bool shown = f_controlEnabled && !shownInvalid;
  // f_controlEnabled is not touched here, so the field comes back by itself once the lock is
  // lifted.
  if (interactable() != shown) SetInteractable(shown);
}

}  // namespace Orvane
