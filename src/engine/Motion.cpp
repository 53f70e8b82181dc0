#include "engine/Motion.h"

namespace engine {

void AnimateScene(Scene& scene, float seconds) {}
void EvaluateTimelines(Scene& scene) {}

}  // namespace engine
