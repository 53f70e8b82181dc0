#pragma once

#include "engine/Camera.h"
#include "engine/Canvas.h"
#include "engine/Controls.h"
#include "engine/World.h"

#include <gtest/gtest.h>

/// A canvas that fills the screen, a unit a pixel with its origin in the middle, and fingers that touch it.
class CanvasTest : public testing::Test {
 protected:
  CanvasTest() {
    camera->orthographic = true;
    camera->orthographicSize = camera->pixelRect().height / 2;
    camera->sceneObject()->SetPosition({0, 0, -100});
  }

  engine::SceneObject* MakeCanvas(std::string_view name, int32_t order = 0) {
    engine::SceneObject* object = scene.Create(name);
    auto* made = object->AddComponent<engine::Canvas>();
    made->sortingOrder = order;
    made->overrideSorting = true;
    made->worldCamera = camera;
    object->AddComponent<engine::GraphicRaycaster>();
    object->AddComponent<engine::RectTransform>()->SetSizeDelta({camera->pixelRect().width, camera->pixelRect().height});
    return object;
  }

  /// `T` on a new object, as a rectangle in the middle of its parent at `position`.
  template <class T>
  T* Add(std::string_view name, engine::SceneObject* parent, engine::Vector2 position, engine::Vector2 size) {
    engine::SceneObject* object = scene.Create(name, parent);
    auto* rect = object->AddComponent<engine::RectTransform>();
    rect->SetSizeDelta(size);
    rect->SetAnchoredPosition(position);
    if constexpr (std::is_same_v<T, engine::RectTransform>) return rect;
    else return object->AddComponent<T>();
  }

  /// `at` is a place on the canvas. The touch is seen by the next frame.
  void Post(engine::TouchPhase phase, engine::Vector2 at, int32_t finger = 0) {
    const engine::Vector3 screen = camera->WorldToScreenPoint(at);
    world.touches().Post({finger, phase, {screen.x, screen.y}});
  }
  void Touch(engine::TouchPhase phase, engine::Vector2 at, int32_t finger = 0) {
    Post(phase, at, finger);
    world.Step(1, 1);
  }
  void Tap(engine::Vector2 at) {
    Touch(engine::TouchPhase::Began, at);
    Touch(engine::TouchPhase::Ended, at);
  }
  /// Comes down, moves on by `step` in each of so many frames, and stays down.
  engine::Vector2 Drag(engine::Vector2 from, engine::Vector2 step, int frames) {
    Touch(engine::TouchPhase::Began, from);
    for (int i = 0; i < frames; i++) Touch(engine::TouchPhase::Moved, from += step);
    return from;
  }

  engine::World world;
  engine::Scene& scene = world.scene();
  engine::EventSystem* events = scene.Create("events")->AddComponent<engine::EventSystem>();
  engine::Camera* camera = scene.Create("camera")->AddComponent<engine::Camera>();
  engine::SceneObject* canvas = MakeCanvas("canvas");
};
