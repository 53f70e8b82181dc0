/*
 * Keeps a text in step with the device's keyboard while it is edited. ActivateInputField opens the
 * keyboard and remembers the text; HandleLate then polls it, runs what was typed through Accept
 * and Validate, and closes it once it is done, cancelled or no longer visible. Edits end in
 * SetText, which updates the label, the keyboard's line and the listeners but applies no rules
 * itself.
 */
#include "engine/Controls.h"
#include "engine/Device.h"
#include "engine/Text.h"
#include "engine/World.h"

#include <cmath>

namespace engine {

DEFINE_CLASS(InputField, Selectable, "engine.InputField", FIELD(InputField, textComponent), FIELD(InputField, placeholder),
             FIELD(InputField, contentType), FIELD(InputField, lineType), FIELD(InputField, keyboardType),
             FIELD(InputField, characterLimit), FIELD(InputField, readOnly), FIELD(InputField, shouldHideMobileInput),
             FIELD_NAMED(InputField, f_text, "text"))

namespace {
constexpr int32_t NUMBER_PAD = 4;

// Judges one unit against the text before it: a minus fits only at the start and a decimal point
// only once, so "-1.5" passes and the second point of "1.5." does not.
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

// Answers the unit to keep, or 0 to drop it. An answer from onValidateInput replaces the built-in
// rules, also the one that drops Enter in a full field.
char16_t InputField::Validate(const std::string& text, int32_t place, char16_t unit) {
  if (onValidateInput) return onValidateInput(text, place, unit);
  if (unit == '\n' && characterLimit > 0 && place >= characterLimit) return 0;
  return Fits(contentType, text, unit) ? unit : 0;
}

void InputField::SetText(std::string_view text) {
  if (f_text == text) return;
  f_text = text;
  if (f_keyboard != nullptr) f_keyboard->text = f_text;
  ForceLabelUpdate();
  onValueChanged(f_text);
}

// Takes `before` as it stands and tests only `typed`. The limit counts UTF-16 units: with 4 of 5
// taken, an emoji of two units ends the run, and what follows it is dropped as well.
std::string InputField::Accept(std::string_view before, std::string_view typed) {
  std::u16string units = ToUtf16(before);
  for (size_t next = 0; next < typed.size();) {
    const size_t here = next;
    NextCharacter(typed, next);
    const std::u16string letter = ToUtf16(typed.substr(here, next - here));
    const size_t start = units.size();
    // Enter may be the wish to end, which needs no room.
    if (letter != u"\n" && characterLimit > 0 && start + letter.size() > static_cast<size_t>(characterLimit)) break;
    for (const char16_t unit : letter) {
      if (unit < ' ' && !(unit == '\n' && lineType != InputLineType::SingleLine)) continue;
      if (const char16_t kept = Validate(ToUtf8(units), static_cast<int32_t>(units.size()), unit)) units += kept;
    }
    // Half a letter is none.
    if (letter.size() == 2 && units.size() != start + 2) units.resize(start);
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
  const bool numbers = keyboardType == NUMBER_PAD || contentType == InputContentType::IntegerNumber ||
                       contentType == InputContentType::Pin;
  f_textBefore = f_text;
  f_keyboard = Device::Current().OpenKeyboard(f_text, numbers, lineType == InputLineType::MultiLineNewline);
  f_keyboard->hidesLine = shouldHideMobileInput;
}

void InputField::DeactivateInputField() {
  if (f_keyboard == nullptr) return;
  // The field lets go of the keyboard first, so a listener that calls back in here finds nothing
  // to close.
  std::exchange(f_keyboard, nullptr)->Deactivate();
  if (textComponent) textComponent->caret = false;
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
  if (textComponent) textComponent->caret = std::fmod(World::Current().clock().realtimeSinceStartup(), 1.0f) < 0.5f;
  // The last check below then ends the editing, after the old text is back.
  if (f_keyboard->cancelled) {
    SetText(f_textBefore);
  } else if (f_keyboard->text != f_text) {
    // What stands already has passed the rules; what they drop now leaves the keyboard's line too.
    const std::string_view typed = f_keyboard->text;
    // Only what follows the common beginning is tested: in an integer field with "12", a typed
    // "1x2" keeps "1", drops "x" and takes "2" again. The cut moves back to a letter's first byte,
    // since letters such as "é" and "è" share theirs.
    size_t kept =
        static_cast<size_t>(std::mismatch(typed.begin(), typed.end(), f_text.begin(), f_text.end()).first - typed.begin());
    while (kept > 0 && kept < typed.size() && (typed[kept] & 0xC0) == 0x80) --kept;
    SetText(Accept(typed.substr(0, kept), typed.substr(kept)));
    // SetText returns early when everything new was dropped, so the keyboard's line is put right
    // here. A listener may have closed the keyboard meanwhile.
    if (f_keyboard != nullptr) f_keyboard->text = f_text;
  }
  if (f_keyboard == nullptr) return;
  if (f_keyboard->done || f_keyboard->cancelled || !f_keyboard->visible) DeactivateInputField();
}

}  // namespace engine
