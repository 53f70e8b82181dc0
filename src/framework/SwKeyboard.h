#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Delegate.h"
#include "framework/InputObject.h"

namespace engine {
struct ScreenKeyboard;
}

namespace Orvane {

/// The phone's keyboard on the screen: names are written with it. Whoever opens it reads its text until it is closed.
class SwKeyboard : public InputObject {
 public:
  DECLARE_CLASS()
  using InputEvent = engine::Delegate<void(const std::string& text)>;

  void OnUpdate() override;
  void HandleDisable() override { Close(); }
  void HandleDestroy() override { Close(); }

  /// `maxChar` counts 16-bit units.
  void Open(const std::string& text, int32_t maxChar, bool multiline = false, bool numberOnly = false);
  void Close();
  bool IsOpen() const { return f_opened; }
  const std::string& GetText() const { return f_text; }
  void SetText(const std::string& text) { f_text = text; }

  void AddEventCallback(const InputEvent& changeCallback, const InputEvent& doneCallback);
  void RemoveEventCallback(const InputEvent& changeCallback, const InputEvent& doneCallback);

  /// There is no window of the game's own around the text.
  void Show() {}
  void Hide() {}
  bool IsShown() const { return false; }

  std::vector<InputEvent> OnTextChange, OnTextDone;

 private:
  std::string RoundText(const std::string& text) const;
  void Tell(const std::vector<InputEvent>& events);

  std::shared_ptr<engine::ScreenKeyboard> f_screenKeyboard;
  bool f_opened = false;
  std::string f_text;
  int32_t f_maxChar = 0;
  bool f_multiline = false;
};

}  // namespace Orvane
