#include "engine/Overlay.h"

#include "engine/Camera.h"
#include "engine/Canvas.h"

namespace engine {

namespace {
constexpr int32_t LAYER = 31;
/// Cameras that see every layer look at the scene, not up here. Each overlay has a place that the others do not see.
Vector3 PlaceOf(int32_t depth) { return {static_cast<float>(depth) * 4 * Overlay::HEIGHT, 50'000, 0}; }
}  // namespace

SceneObject* Overlay::Add(Scene& scene, std::string_view name, int32_t depth) {
  SceneObject* top = scene.Create(name);
  top->survivesSceneChange = true;
  top->SetPosition(PlaceOf(depth));
  auto* camera = top->AddComponent<Camera>();
  camera->orthographic = true;
  camera->orthographicSize = HEIGHT / 2;
  camera->nearClipPlane = -10;
  camera->farClipPlane = 10;
  camera->depth = static_cast<float>(1000 + depth);
  camera->cullingMask = 1u << LAYER;
  camera->clearFlag = ClearFlag::Nothing;

  SceneObject* canvas = scene.Create("canvas", top);
  canvas->layer = LAYER;
  canvas->AddComponent<Canvas>();
  canvas->SetActive(false);
  return canvas;
}

SceneObject* Overlay::AddObject(SceneObject* parent, Vector2 size) {
  SceneObject* part = parent->scene().Create("part", parent);
  part->layer = LAYER;
  part->AddComponent<RectTransform>()->SetSizeDelta(size);
  return part;
}

}  // namespace engine
