#include "engine/Controls.h"
#include "engine/Device.h"
#include "engine/Text.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(InputField, Selectable, "engine.InputField", FIELD(InputField, textComponent), FIELD(InputField, placeholder),
             FIELD(InputField, contentType), FIELD(InputField, lineType), FIELD(InputField, keyboardType),
             FIELD(InputField, characterLimit), FIELD(InputField, readOnly), FIELD(InputField, shouldHideMobileInput),
             FIELD_NAMED(InputField, f_text, "text"))

namespace {
bool Fits(InputContentType type, const std::string& text, char16_t unit) {
  const bool digit = unit >= '0' && unit <= '9';
  switch (type) {
    case InputContentType::IntegerNumber: return digit || (unit == '-' && text.empty());
    case InputContentType::DecimalNumber:
      return digit || (unit == '-' && text.empty()) || (unit == '.' && text.find('.') == std::string::npos);
    case InputContentType::Pin: return digit;
    case InputContentType::Alphanumeric:
      return digit || (unit >= 'a' && unit <= 'z') || (unit >= 'A' && unit <= 'Z');
    case InputContentType::EmailAddress: return unit > ' ' && unit < 127;
    default: return true;
  }
}
}  // namespace

char16_t InputField::Validate(const std::string& text, int32_t place, char16_t unit) {
  if (onValidateInput) return onValidateInput(text, place, unit);
  return Fits(contentType, text, unit) ? unit : 0;
}

void InputField::SetText(std::string_view text) {
  if (f_text == text) return;
  f_text = text;
  ForceLabelUpdate();
  onValueChanged(f_text);
}

std::string InputField::Accept(std::string_view before, std::string_view typed) {
  std::u16string units = ToUtf16(before);
  for (const char16_t unit : ToUtf16(typed)) {
    const auto place = static_cast<int32_t>(units.size());
    if (characterLimit > 0 && place >= characterLimit) break;
    if (unit < ' ' && !(unit == '\n' && lineType != InputLineType::SingleLine)) continue;
    if (const char16_t kept = Validate(ToUtf8(units), place, unit)) units += kept;
  }
  return ToUtf8(units);
}

void InputField::Append(std::string_view text) { SetText(Accept(f_text, text)); }

void InputField::ForceLabelUpdate() {
  if (textComponent) {
    const bool hidden = contentType == InputContentType::Password || contentType == InputContentType::Pin;
    textComponent->SetText(hidden ? std::string(ToUtf16(f_text).size(), '*') : f_text);
  }
  if (placeholder) placeholder->SetEnabled(f_text.empty());
}

void InputField::ActivateInputField() {
  if (f_keyboard != nullptr || readOnly || !isActiveAndEnabled() || !interactable()) return;
  const bool numbers = contentType == InputContentType::IntegerNumber || contentType == InputContentType::Pin;
  f_textBefore = f_text;
  f_keyboard = Device::Current().OpenKeyboard(f_text, numbers, lineType != InputLineType::SingleLine);
  f_keyboard->hidesLine = shouldHideMobileInput;
}

void InputField::DeactivateInputField() {
  if (f_keyboard == nullptr) return;
  std::exchange(f_keyboard, nullptr)->Deactivate();
  onEndEdit(f_text);
}

void InputField::OnPointerClick(const PointerEvent&) { ActivateInputField(); }
void InputField::OnDeselect() { DeactivateInputField(); }

void InputField::HandleDisable() {
  DeactivateInputField();
  Selectable::HandleDisable();
}

void InputField::HandleLate() {
  if (f_keyboard == nullptr) return;
  if (f_keyboard->cancelled) {
    SetText(f_textBefore);
  } else if (f_keyboard->text != f_text) {
    // What stands already has passed the rules; what they drop now leaves the keyboard's line too.
    const std::string_view typed = f_keyboard->text;
    size_t kept = static_cast<size_t>(std::mismatch(typed.begin(), typed.end(), f_text.begin(), f_text.end()).first - typed.begin());
    while (kept > 0 && kept < typed.size() && (typed[kept] & 0xC0) == 0x80) --kept;
    SetText(Accept(typed.substr(0, kept), typed.substr(kept)));
    if (f_keyboard != nullptr) f_keyboard->text = f_text;
  }
  if (f_keyboard == nullptr) return;
  if (f_keyboard->done || f_keyboard->cancelled || !f_keyboard->visible) DeactivateInputField();
}

}  // namespace engine
