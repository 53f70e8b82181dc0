#include "framework/Input.h"

#include "engine/Camera.h"
#include "framework/SystemConfig.h"
#include "framework/TouchPanel.h"

namespace Orvane {

DEFINE_CLASS(Input, Object, "Input")

void Input::OnAwake() {
  SetName("Input");
  const SystemConfig* config = systemConfig();
  const int32_t panels = config != nullptr ? config->input.numTouchPanels : SystemConfig::Input().numTouchPanels;
  if (panels < 1) return;
  engine::SceneObject* object = scene().Create("TouchPanel0", sceneObject());
  touchPanels.assign(static_cast<size_t>(panels), object->AddComponent<TouchPanel>());
  SetTouchMax(panels);
}

void Input::SetTouchMax(int32_t touchMax) {
  touchMax = std::clamp(touchMax, 1, static_cast<int32_t>(touchPanels.size()));
  for (int32_t i = f_touchMax; i < touchMax; i++) {
    auto* panel = scene().Create("TouchPanel", sceneObject())->AddComponent<TouchPanel>();
    panel->SetTargetCamera(touchPanels[0]->GetTargetCamera());
    panel->InitParam(i);
    touchPanels[static_cast<size_t>(i)] = panel;
  }
  for (int32_t i = f_touchMax - 1; i >= touchMax; i--) {
    scene().DestroyNow(touchPanels[static_cast<size_t>(i)]->sceneObject());
    touchPanels[static_cast<size_t>(i)] = touchPanels[0];
  }
  f_touchMax = touchMax;
}

void Input::UpdatePinching() {
  if (f_touchMax < 2 || touchPanels[0]->GetTargetCamera() == nullptr) return;
  const bool touched = touchPanels[1]->GetTouchStatus() != TouchPanel::TouchStatus::None;
  constexpr auto SCREEN = TouchPanel::PositionType::Screen;
  const float distance =
      engine::Vector3::Distance(touchPanels[0]->GetTouchPosition(SCREEN), touchPanels[1]->GetTouchPosition(SCREEN));
  f_pinchDistance = 0;
  if (!f_touching) {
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
