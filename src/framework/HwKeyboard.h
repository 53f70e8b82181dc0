/*
 * Answers whether a key is held, has just gone down or up, or repeats, by comparing the key states
 * of the last two updates. OnUpdate moves the current states to the old ones before it reads new
 * ones, so a second update in the same frame would lose the presses and releases of the first.
 */
#pragma once

#include <array>

#include "engine/Keys.h"
#include "framework/InputObject.h"

namespace Orvane {

/// The keys of a desktop, read once a frame. Phones have none, so no screen needs one.
class HwKeyboard : public InputObject {
 public:
  DECLARE_CLASS()
  static constexpr int64_t MOUSE_LEFT = 0, MOUSE_RIGHT = 1, KEY_UP = 2, KEY_DOWN = 3, KEY_LEFT = 4, KEY_RIGHT = 5,
      KEY_SPACE = 6, KEY_ESCAPE = 7, KEY_RETURN = 8, KEY_HOME = 9, KEY_DELETE = 10, KEY_LEFT_SHIFT = 11, KEY_RIGHT_SHIFT = 12,
      KEY_A = 13, KEY_B = 14, KEY_C = 15, KEY_D = 16, KEY_E = 17, KEY_F = 18, KEY_G = 19, KEY_H = 20, KEY_I = 21, KEY_J = 22,
      KEY_K = 23, KEY_L = 24, KEY_M = 25, KEY_N = 26, KEY_O = 27, KEY_P = 28, KEY_Q = 29, KEY_R = 30, KEY_S = 31, KEY_T = 32,
      KEY_U = 33, KEY_V = 34, KEY_W = 35, KEY_X = 36, KEY_Y = 37, KEY_Z = 38, KEY_1 = 39, KEY_2 = 40, KEY_3 = 41, KEY_4 = 42,
      KEY_5 = 43, KEY_6 = 44, KEY_7 = 45, KEY_8 = 46, KEY_9 = 47, KEY_0 = 48, KEY_LEFT_CTRL = 49, KEY_RIGHT_CTRL = 50,
      KEY_PAGE_UP = 51, KEY_PAGE_DOWN = 52, KEY_F1 = 53, KEY_F2 = 54, KEY_F3 = 55, KEY_F4 = 56, KEY_F5 = 57, KEY_F6 = 58,
      KEY_F7 = 59, KEY_F8 = 60, KEY_F9 = 61, KEY_F10 = 62, KEY_F11 = 63;
  static constexpr int32_t KEY_NUM = 64;
  // The first of ten digit slots, 39 to 48, which run from 1 to 9 and then 0.
  static constexpr int32_t KEY_1_ID = 39;

  void OnUpdate() override;

  bool IsKeyPress(int64_t key) const { return IsKey(key) && f_keyData[static_cast<size_t>(key)]; }
  bool IsKeyDown(int64_t key) const { return IsKeyPress(key) && !f_oldKeyData[static_cast<size_t>(key)]; }
  bool IsKeyUp(int64_t key) const {
    return IsKey(key) && !f_keyData[static_cast<size_t>(key)] && f_oldKeyData[static_cast<size_t>(key)];
  }
  // The count starts again at 0 when it reaches f_repeatCount. With 10, KEY_A held down answers
  // true on its 9th frame, then on the 19th and 29th.
  bool IsKeyRepeatDown(int64_t key) const {
    return IsKeyPress(key) && f_keyCounts[static_cast<size_t>(key)] == f_repeatCount - 1;
  }

 private:
  // Tested before each array access, so a key outside 0 to 63 counts as neither held, pressed nor
  // released.
  static constexpr bool IsKey(int64_t key) { return key >= 0 && key < KEY_NUM; }
  void CountHeld(size_t index);

  std::array<bool, KEY_NUM> f_keyData{}, f_oldKeyData{};
  std::array<int32_t, KEY_NUM> f_keyCounts{};
};

}  // namespace Orvane
