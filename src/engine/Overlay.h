#pragma once

#include "engine/Scene.h"

namespace engine {

/// What a device shows by itself in front of the game: a canvas with a camera of its own, as high as the screen. Positions
/// and sizes are those of a screen of `HEIGHT`.
struct Overlay {
  static constexpr float HEIGHT = 1136;

  /// The canvas, hidden, under an object that carries the camera. Of two overlays the higher depth is in front.
  static SceneObject* Add(Scene& scene, std::string_view name, int32_t depth);

  template <class T>
  static T* AddPart(SceneObject* parent, Vector2 size, const Color& color) {
    T* graphic = AddObject(parent, size)->AddComponent<T>();
    graphic->SetColor(color);
    return graphic;
  }

 private:
  static SceneObject* AddObject(SceneObject* parent, Vector2 size);
};

}  // namespace engine
