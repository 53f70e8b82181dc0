#include "framework/HwKeyboard.h"

#include "engine/World.h"

namespace Orvane {

DEFINE_CLASS(HwKeyboard, InputObject, "HwKeyboard")

// The engine names its keys in the same order, with the keypad's digits behind them.
static_assert(static_cast<int32_t>(engine::Key::F11) == HwKeyboard::KEY_F11 &&
              static_cast<int32_t>(engine::Key::Digit1) == HwKeyboard::KEY_1_ID);

void HwKeyboard::CountHeld(size_t index) {
  f_keyData[index] = true;
  if (++f_keyCounts[index] >= f_repeatCount) f_keyCounts[index] = 0;
}

void HwKeyboard::OnUpdate() {
  const auto& keys = engine::World::Current().State<engine::Keys>();
  f_oldKeyData = f_keyData;
  f_keyData = {};
  for (size_t i = 0; i < KEY_NUM; i++) {
    if (keys.held[i]) CountHeld(i);
    else f_keyCounts[i] = 0;
  }
  // The keypad's digits count as those of the main row.
  for (size_t i = 0; i < 10; i++) {
    if (keys.held[static_cast<size_t>(engine::Key::Keypad1) + i]) CountHeld(KEY_1_ID + i);
    else f_keyCounts[KEY_1_ID + i] = 0;
  }
}

}  // namespace Orvane
