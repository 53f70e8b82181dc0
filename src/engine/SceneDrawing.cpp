#include "engine/SceneDrawing.h"

namespace engine {

void DrawScene(Scene& scene) {}

}  // namespace engine
