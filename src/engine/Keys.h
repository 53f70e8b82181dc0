#pragma once

#include <array>
#include <cstdint>

namespace engine {

/// The keys that the game can ask for, and the mouse's buttons. A phone has none of them.
enum class Key : int32_t {
  MouseLeft, MouseRight, Up, Down, Left, Right, Space, Escape, Return, Home, Delete, LeftShift, RightShift,
  A, B, C, D, E, F, G, H, I, J, K, L, M, N, O, P, Q, R, S, T, U, V, W, X, Y, Z,
  Digit1, Digit2, Digit3, Digit4, Digit5, Digit6, Digit7, Digit8, Digit9, Digit0,
  LeftControl, RightControl, PageUp, PageDown, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11,
  Keypad1, Keypad2, Keypad3, Keypad4, Keypad5, Keypad6, Keypad7, Keypad8, Keypad9, Keypad0,
  Num
};

/// What is held down. A part of the world's state: `World::Current().State<Keys>()`.
struct Keys {
  std::array<bool, static_cast<size_t>(Key::Num)> held{};

  bool IsHeld(Key key) const { return held[static_cast<size_t>(key)]; }
};

}  // namespace engine
