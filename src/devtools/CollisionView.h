#pragma once

#include "devtools/DebugDrawer.h"
#include "engine/Scene.h"

#include <memory>

namespace Orvane {

struct RigidBody;

/// Draws what can collide over the match that runs: green what takes part, grey what is switched off for now.
class CollisionView final : public engine::Component {
 public:
  DECLARE_CLASS()
  static void Show(engine::Scene& scene);
  void HandleAwake() override { f_mesh = DebugDrawer::AddMesh(sceneObject()); }
  void HandleLate() override;

  static void Draw(DebugDrawer& drawer, const RigidBody& body);

 private:
  DebugDrawer f_drawer;
  std::shared_ptr<engine::Mesh> f_mesh;
};

}  // namespace Orvane
