#pragma once

namespace engine {

class Scene;

/// Animators, timelines and particles go on by the frame's scaled seconds; between the frame update and the late update.
void AnimateScene(Scene& scene, float seconds);

/// The timeline evaluations asked for in this frame; at its end.
void EvaluateTimelines(Scene& scene);

}  // namespace engine
