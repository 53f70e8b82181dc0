/*
 * Answers queries for keys and sticks with false and 0, whichever key or name is asked for.
 * `IsKeyRepeatDown` also keeps a count for each key number.
 */
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "framework/InputObject.h"

namespace Orvane {

/// A game controller. Phones report none, so no key is ever held.
class Joypad : public InputObject {
 public:
  DECLARE_CLASS()
  static constexpr int32_t KEY_MAX = 20;

  void InitParam(int32_t index) { f_index = index; }
  bool IsKeyDown(int32_t keyNum) const { return IsHeld(keyNum); }
  bool IsKeyDown(std::string_view) const { return false; }
  bool IsKeyPress(int32_t keyNum) const { return IsHeld(keyNum); }
  bool IsKeyPress(std::string_view) const { return false; }
  bool IsKeyUp(int32_t) const { return false; }
  bool IsKeyUp(std::string_view) const { return false; }
  /// Counts its calls.
  bool IsKeyRepeatDown(int32_t keyNum) {
    // `f_index` starts at -1, so nothing is counted before `InitParam` sets an index of 0 or more.
    // The key number must fit the array: 0 to 19.
    if (f_index < 0 || keyNum < 0 || keyNum >= KEY_MAX) return false;
    int32_t& count = f_keyCount[static_cast<size_t>(keyNum)];
    // The count grows even when the answer is false. With a repeat count of 3, three calls are
    // turned down before `IsHeld` is asked.
    if (count++ < f_repeatCount || !IsHeld(keyNum)) return false;
    count = 0;
    return true;
  }
  float GetHorizontalStrength() const { return 0; }
  float GetVerticalStrength() const { return 0; }
  const std::string& GetControllerName() const { return f_controllerName; }

 private:
  bool IsHeld(int32_t) const { return false; }

  int32_t f_index = -1;
  std::array<int32_t, KEY_MAX> f_keyCount{};
  std::string f_controllerName;
};

}  // namespace Orvane
