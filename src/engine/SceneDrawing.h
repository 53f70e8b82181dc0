#pragma once

namespace engine {

class Scene;

/// All cameras by depth, with their image hooks, into the present drawing back end.
void DrawScene(Scene& scene);

}  // namespace engine
