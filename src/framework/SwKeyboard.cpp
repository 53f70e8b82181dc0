/*
 * Polls the device's on-screen keyboard on each update while open and keeps a copy of its text,
 * stripped and cut to the limit. Once the player is done or the keyboard is no longer visible, the
 * done callbacks are told, and only then does it close. The text outlasts the closing, so it can
 * still be read afterwards.
 */
#include "framework/SwKeyboard.h"

#include "engine/Device.h"
#include "engine/Text.h"

namespace Orvane {

DEFINE_CLASS(SwKeyboard, InputObject, "SwKeyboard")

void SwKeyboard::Open(const std::string& text, int32_t maxChar, bool multiline, bool numberOnly) {
  f_opened = true;
  f_text = text;
  f_maxChar = maxChar;
  f_multiline = multiline;
  f_screenKeyboard = engine::Device::Current().OpenKeyboard(text, numberOnly, multiline);
}

void SwKeyboard::Close() {
  if (f_screenKeyboard) f_screenKeyboard->Deactivate();
  f_screenKeyboard = nullptr;
  f_opened = false;
}

void SwKeyboard::OnUpdate() {
  if (!f_opened) return;
  // A callback may open the keyboard anew, which is then no longer this one.
  const auto keyboard = f_screenKeyboard;
  // Where the device gave no keyboard, the first update closes this again and tells no callback.
  if (keyboard) {
    // Screens show the name while it grows.
    f_text = RoundText(keyboard->text);
    if (keyboard->cancelled) Tell(OnTextChange);
    if (!keyboard->done && keyboard->visible) return;
    Tell(OnTextDone);
    if (f_screenKeyboard != keyboard) return;
  }
  Close();
}

void SwKeyboard::AddEventCallback(const InputEvent& changeCallback, const InputEvent& doneCallback) {
  if (changeCallback) OnTextChange.push_back(changeCallback);
  if (doneCallback) OnTextDone.push_back(doneCallback);
}

void SwKeyboard::RemoveEventCallback(const InputEvent& changeCallback, const InputEvent& doneCallback) {
  std::erase(OnTextChange, changeCallback);
  std::erase(OnTextDone, doneCallback);
}

void SwKeyboard::Tell(const std::vector<InputEvent>& events) {
  // Both are copied because a callback may change the lists or open the keyboard with another text
  // during the loop.
  const std::vector<InputEvent> told = events;
  const std::string text = f_text;
  for (const InputEvent& event : told) event(text);
}

std::string SwKeyboard::RoundText(const std::string& text) const {
  std::string rounded = text;
  // Line breaks go before the cut and so take no room: "ab", a break and "cd" with a limit of 3
  // give "abc". A negative limit counts as 0.
  if (!f_multiline) std::erase_if(rounded, [](char c) { return c == '\r' || c == '\n'; });
  return std::string(engine::CutUnits(rounded, 0, static_cast<size_t>(std::max(f_maxChar, 0))));
}

}  // namespace Orvane
