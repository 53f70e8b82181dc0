#pragma once

#include "framework/TouchPanel.h"

#include <vector>

namespace Orvane {

class HwKeyboard;
class Joypad;
class SwKeyboard;

/// Everything that the player can touch or press.
class Input final : public Object {
 public:
  DECLARE_CLASS()

  static Input* GetInstance() { return &Single<Input>("Input"); }

  engine::Ref<SwKeyboard> swKeyboard;
  engine::Ref<HwKeyboard> hwKeyboard;
  // Slots without a device of their own name the first one.
  std::vector<engine::Ref<Joypad>> joypads;
  std::vector<engine::Ref<TouchPanel>> touchPanels;
  /// The first finger's.
  TouchPanel* touchPanel() const { return touchPanels.empty() ? nullptr : touchPanels[0].get(); }

  int32_t GetTouchMax() const { return f_touchMax; }
  /// Not above the number that the system started with.
  void SetTouchMax(int32_t touchMax);
  void SetJoypadMax(int32_t joypadMax);
  int32_t GetJoypadNum() const { return 0; }
  /// Counts for all fingers.
  void SetControlModeOfTouchPanel(TouchPanel::ControlMode controlMode);

  bool IsPinching() const { return f_pinching; }
  /// Pixels that the two fingers have moved apart since the second came down.
  float GetPinchDistance() const { return f_pinchDistance; }
  void UpdatePinching();

  void OnAwake() override;

 private:
  template <class T>
  void SetMax(std::vector<engine::Ref<T>>& slots, int32_t& current, int32_t max);

  int32_t f_joypadMax = 0;
  int32_t f_touchMax = 0;
  bool f_pinching = false, f_touching = false;
  float f_pinchDistance = 0, f_firstDistance = 0;
};

}  // namespace Orvane
