#include "engine/Controls.h"
#include "engine/Keyboard.h"
#include "engine/Text.h"
#include "engine/World.h"

namespace engine {

DEFINE_CLASS(InputField, Selectable, "engine.InputField", FIELD(InputField, textComponent), FIELD(InputField, placeholder),
             FIELD(InputField, contentType), FIELD(InputField, lineType), FIELD(InputField, keyboardType),
             FIELD(InputField, characterLimit), FIELD(InputField, readOnly), FIELD(InputField, shouldHideMobileInput),
             FIELD_NAMED(InputField, f_text, "text"))

Keyboard& Keyboard::Current() { return World::Current().State<Keyboard>(); }

void Keyboard::Open(Settings settings) {
  f_settings = std::move(settings);
  f_text = f_settings.text;
  f_status = Status::Visible;
}

void Keyboard::Type(std::string_view text) {
  if (!visible()) return;
  for (const char c : text) {
    if (c == '\n' && !f_settings.multiLine) return Finish();
    f_text += c;
  }
}

void Keyboard::DeleteLast() {
  // A letter may be several bytes long.
  while (visible() && !f_text.empty()) {
    const char last = f_text.back();
    f_text.pop_back();
    if ((last & 0xC0) != 0x80) break;
  }
}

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

void InputField::Append(std::string_view text) {
  std::u16string units = ToUtf16(f_text);
  for (const char16_t typed : ToUtf16(text)) {
    if (characterLimit > 0 && static_cast<int32_t>(units.size()) >= characterLimit) break;
    if (typed < ' ' && !(typed == '\n' && lineType != InputLineType::SingleLine)) continue;
    if (const char16_t unit = Validate(ToUtf8(units), static_cast<int32_t>(units.size()), typed)) units += unit;
  }
  SetText(ToUtf8(units));
}

void InputField::ForceLabelUpdate() {
  if (textComponent) {
    const bool hidden = contentType == InputContentType::Password || contentType == InputContentType::Pin;
    textComponent->SetText(hidden ? std::string(ToUtf16(f_text).size(), '*') : f_text);
  }
  if (placeholder) placeholder->SetEnabled(f_text.empty());
}

void InputField::ActivateInputField() {
  if (f_focused || readOnly || !isActiveAndEnabled() || !interactable()) return;
  f_focused = true;
  const bool numbers = contentType == InputContentType::IntegerNumber || contentType == InputContentType::Pin;
  Keyboard::Current().Open({f_text, numbers, lineType != InputLineType::SingleLine,
                            contentType == InputContentType::Password || contentType == InputContentType::Pin});
}

void InputField::DeactivateInputField() {
  if (!f_focused) return;
  f_focused = false;
  Keyboard::Current().Close();
  onEndEdit(f_text);
}

void InputField::OnPointerClick(const PointerEvent&) { ActivateInputField(); }
void InputField::OnDeselect() { DeactivateInputField(); }

void InputField::HandleDisable() {
  DeactivateInputField();
  Selectable::HandleDisable();
}

void InputField::HandleLate() {
  if (!f_focused) return;
  Keyboard& keyboard = Keyboard::Current();
  if (keyboard.status() == Keyboard::Status::Cancelled) SetText(keyboard.settings().text);
  else if (keyboard.text() != f_text) {
    // What the rules drop leaves the keyboard's line too.
    const std::string typed = keyboard.text();
    const std::string before = std::exchange(f_text, {});
    std::u16string units;
    for (const char16_t unit : ToUtf16(typed)) {
      if (characterLimit > 0 && static_cast<int32_t>(units.size()) >= characterLimit) break;
      if (const char16_t kept = Validate(ToUtf8(units), static_cast<int32_t>(units.size()), unit)) units += kept;
    }
    f_text = before;
    SetText(ToUtf8(units));
    keyboard.SetText(f_text);
  }
  if (!keyboard.visible()) DeactivateInputField();
}

}  // namespace engine
