#pragma once

#include "engine/Scene.h"

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {
class Mesh;
class MeshRenderer;
}  // namespace engine

namespace Orvane {

/// On the root of a template, it makes one mesh with one material of all that the figure is put together from, so that it is
/// drawn at once. Joints move their parts as before. It suits figures that keep their look: what is set later for a single
/// part, such as team colours, does not reach the mesh.
class FigureMeshConbine final : public engine::Component {
 public:
  DECLARE_CLASS()

  bool HasNormalMaps = true;
  /// Inside out.
  bool InverseNormals = false;
  // What becomes of the parts: the first that is on.
  bool DestroyOldSkinnedMeshRendererGameObject = true, DestroyOldSkinnedMeshRenderer = true, DisableOldSkinnedMeshRenderer = true;
  /// Each side, in pixels.
  int32_t maxAtlasSize = 4096;

  void HandleStart() override;
  void HandleLate() override;

 private:
  /// What moves a run of vertices, up to `end`.
  struct Bone {
    engine::Ref<engine::SceneObject> object;
    size_t end;
    engine::Matrix4 pose;
  };

  void Append(const engine::MeshRenderer& source, const engine::Rect& place);
  void Dispose(engine::MeshRenderer& source) const;
  bool LosesObject(const engine::MeshRenderer& source) const;

  std::vector<Bone> f_bones;
  std::shared_ptr<engine::Mesh> f_mesh;
  /// Each in the space of its bone.
  std::vector<engine::Vector3> f_vertices, f_normals;
};

}  // namespace Orvane
