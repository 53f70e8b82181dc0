/*
 * Creates the keyboards, joypads and touch panels as children of its own scene object, and
 * measures the pinch of two fingers. The configuration fixes the number of slots at the start;
 * SetMax then makes or destroys devices within that number. UpdatePinching has to be called for
 * the pinch values to change.
 */
#include "framework/Input.h"

#include "engine/Camera.h"
#include "framework/HwKeyboard.h"
#include "framework/Joypad.h"
#include "framework/SwKeyboard.h"
#include "framework/SystemConfig.h"

namespace Orvane {

DEFINE_CLASS(Input, Object, "Input")

namespace {

template <class T>
T* AddDevice(Input& input, const std::string& name) {
  return input.scene().Create(name, input.sceneObject())->AddComponent<T>();
}

}  // namespace

void Input::OnAwake() {
  SetName("Input");
  swKeyboard = AddDevice<SwKeyboard>(*this, "SwKeyboard");
  hwKeyboard = AddDevice<HwKeyboard>(*this, "HwKeyboard");
  const SystemConfig* system = systemConfig();
  const SystemConfig::Input config = system != nullptr ? system->input : SystemConfig::Input();
  // The slots come before SetJoypadMax, which takes its upper limit from their number and does
  // nothing when there are none.
  joypads.resize(static_cast<size_t>(std::max(config.numJoypads, 0)));
  SetJoypadMax(config.numJoypads);
  touchPanels.resize(static_cast<size_t>(std::max(config.numTouchPanels, 0)));
  SetTouchMax(config.numTouchPanels);
}

template <class T>
void Input::SetMax(std::vector<engine::Ref<T>>& slots, int32_t& current, int32_t max) {
  if (slots.empty()) return;
  // At least one device remains, because the free slots name the first. With 5 slots, a max of 0
  // becomes 1 and a max of 9 becomes 5.
  max = std::clamp(max, 1, static_cast<int32_t>(slots.size()));
  for (; current < max; current++) {
    T* device = AddDevice<T>(*this, std::string(T::Class().name) + std::to_string(current));
    device->InitParam(current);
    slots[static_cast<size_t>(current)] = device;
    // Slot 0 is filled in the first round, so its camera can be handed to each later panel.
    if constexpr (std::is_same_v<T, TouchPanel>) device->SetTargetCamera(slots[0]->GetTargetCamera());
  }
  for (; current > max; current--) scene().DestroyNow(slots[static_cast<size_t>(current) - 1]->sceneObject());
  // With 5 slots and a max of 2, slots 2 to 4 name device 0, so none is left pointing to a
  // destroyed one.
  std::fill(slots.begin() + current, slots.end(), slots[0]);
}

void Input::SetTouchMax(int32_t touchMax) { SetMax(touchPanels, f_touchMax, touchMax); }
void Input::SetJoypadMax(int32_t joypadMax) { SetMax(joypads, f_joypadMax, joypadMax); }

void Input::SetControlModeOfTouchPanel(TouchPanel::ControlMode controlMode) {
  for (int32_t i = 0; i < f_touchMax; i++) touchPanels[static_cast<size_t>(i)]->SetControlMode(controlMode);
}

void Input::UpdatePinching() {
  // Below two panels, slot 1 is missing or names the first panel, and there is no second finger to
  // measure.
  if (f_touchMax < 2 || touchPanels[0]->GetTargetCamera() == nullptr) return;
  const bool touched = touchPanels[1]->GetTouchStatus() != TouchPanel::TouchStatus::None;
  constexpr auto SCREEN = TouchPanel::PositionType::Screen;
  const float distance =
      engine::Vector3::Distance(touchPanels[0]->GetTouchPosition(SCREEN), touchPanels[1]->GetTouchPosition(SCREEN));
  f_pinchDistance = 0;
  if (!f_touching) {
    // The first call with the second finger down only notes the distance. If that is 200 and the
    // next call finds 260, pinching begins with 60; fingers moving together give a negative value.
    if (touched) f_firstDistance = distance;
    f_touching = touched;
  } else if (touched) {
    f_pinching = true;
    f_pinchDistance = distance - f_firstDistance;
  } else {
    f_pinching = f_touching = false;
  }
}

}  // namespace Orvane
