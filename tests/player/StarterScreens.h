/*
 * Adds to the starter fixture what screens need around them: a start object in the scene, a main
 * owner for tasks, and helpers that direct touches and let frames pass.
 */
#pragma once

#include "framework/Input.h"
#include "framework/StartingObject.h"
#include "framework/SystemConfig.h"
#include "graphics/Camera.h"
#include "graphics/Graphic.h"
#include "player/StarterPlayer.h"

namespace Orvane {

/// Such a player in front of screens, which are built without a picture.
class StarterScreens : public StarterPlayer {
 protected:
  StarterScreens() {
    engine::SceneObject* start = store.world.scene().Create("K4");
    start->AddComponent<SystemConfig>();
    start->AddComponent<StartingObject>();
    Work().main = store.owner;
  }

  static void LetFingersReachScreens() {
    engine::Camera* screens = Graphic::GetInstance()->AddUICamera()->GetEngineCamera();
    // Changes only the panels that exist now, so call it after they have been made.
    for (const auto& panel : Input::GetInstance()->touchPanels) panel->SetTargetCamera(screens);
  }

  template <class F>
  bool StepUntil(F done) {
    // `done` is asked before each of at most 600 frames and once more for the result, so it must
    // bear being repeated.
    for (int i = 0; i < 600 && !done(); ++i) store.Step();
    return done();
  }
};

}  // namespace Orvane
