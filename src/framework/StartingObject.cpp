/*
 * Brings up the game's singletons in a fixed order. InitSystem publishes the configuration, resets
 * clock and lighting, creates the services and then hands the menu camera to those that need it.
 */
#include "framework/StartingObject.h"

#include "assets/Resource.h"
#include "assets/ResourceLoader.h"
#include "assets/Sound.h"
#include "engine/Camera.h"
#include "engine/Light.h"
#include "framework/GameObjectManager.h"
#include "framework/Input.h"
#include "framework/Random.h"
#include "framework/SystemConfig.h"
#include "framework/TaskManager.h"
#include "framework/TouchPanel.h"
#include "graphics/Display.h"
#include "graphics/Graphic.h"

namespace Orvane {

DEFINE_CLASS(StartingObject, Object, "StartingObject")

void StartingObject::HandleAwake() {
  SetName("StartingObjrect");
  Object::HandleAwake();
}

void StartingObject::InitSystem() {
  auto* config = GetComponent<SystemConfig>();
  // This must come before the singletons are made: Random, for one, reads the configuration in
  // OnAwake to choose how many generators to build.
  SetSystemConfig(config);
  engine::Clock& clock = engine::World::Current().clock();
  // Without a configuration component, a default one supplies the frame rate.
  clock.targetFrameRate = config != nullptr ? config->fps : SystemConfig().fps;
  clock.timeScale = 1;
  // The light of a place that nobody has left.
  engine::SceneLook::Current() = {};

  // Each is made when it is first touched, and may lean on those before it.
  TaskManager::GetInstance();
  Resource::GetInstance();
  ResourceLoader::GetInstance();
  Input* input = Input::GetInstance();
  Graphic* graphic = Graphic::GetInstance();
  Display::GetInstance();
  Sound* sound = Sound::GetInstance();
  Random::GetInstance();
  GameObjectManager::GetInstance();

  graphic->Reset();
  // If the object or its camera is absent, null is handed to the touch panels, sound and graphics.
  const engine::SceneObject* object = scene().Find("camera(menu)");
  auto* camera = object != nullptr ? object->GetComponent<engine::Camera>() : nullptr;
  for (const auto& panel : input->touchPanels) panel->SetTargetCamera(camera);
  sound->SetTargetCamera(camera);
  graphic->SetMenuCamera(camera);
}

}  // namespace Orvane
