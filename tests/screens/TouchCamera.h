/*
 * Sets up one camera for menus and touches: its scene object carries the engine camera, which
 * serves as menu camera, and the touch panel aims through the UI camera's engine camera, so
 * fingers and drawing share one view.
 */
#pragma once

#include "engine/Camera.h"
#include "engine/Scene.h"
#include "engine/World.h"
#include "framework/Define.h"
#include "framework/Input.h"
#include "framework/Services.h"
#include "framework/TouchPanel.h"
#include "graphics/Camera.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"

namespace Orvane {

/// Without a picture fingers find what they touch all the same.
inline void AddTouchCamera() {
  engine::SceneObject* object = engine::World::Current().scene().Create("camera(menu)");
  Services::graphic()->SetMenuCamera(object->AddComponent<engine::Camera>());
  Camera* camera = Services::graphic()->AddUICamera(object);
  // Cleared first, so that only the three layers below are left.
  camera->ClearRenderLayer();
  for (const int32_t layer : {Define::RENDER_LAYER_UI, Define::RENDER_LAYER_SUBSCREEN, Define::RENDER_LAYER_HEADER})
    camera->AddRenderLayer(layer);
  Services::display()->Adjust(camera, 640, 1136);
  Services::input()->touchPanel()->SetTargetCamera(camera->GetEngineCamera());
}

}  // namespace Orvane
