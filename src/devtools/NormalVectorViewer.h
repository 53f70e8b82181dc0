#pragma once

#include "devtools/DebugDrawer.h"
#include "engine/Scene.h"

#include <memory>

namespace Orvane {

/// Draws where each vertex of its object's mesh faces: a green line from a red mark to a blue one. Content may carry it.
class NormalVectorViewer final : public engine::Component {
 public:
  DECLARE_CLASS()
  /// World units.
  float length = 0.35f;

  void HandleEnable() override;
  void HandleDisable() override { scene().Destroy(f_lines); }
  void HandleLate() override;

 private:
  DebugDrawer f_drawer;
  engine::Ref<engine::SceneObject> f_lines;
  std::shared_ptr<engine::Mesh> f_linesMesh;
};

}  // namespace Orvane
