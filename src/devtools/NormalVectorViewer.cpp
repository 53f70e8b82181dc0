/*
 * Rebuilds the lines in world space on each late pass, from the mesh as it is then. They live in
 * an object of their own that is made on enabling and destroyed on disabling.
 */
#include "devtools/NormalVectorViewer.h"

#include "engine/Mesh.h"
#include "engine/Renderers.h"

#include <algorithm>

namespace Orvane {

namespace {
constexpr float EDGE_WIDTH = 0.02f;
constexpr engine::Vector3 MARK{0.1f, 0.1f, 0.1f};
constexpr engine::Color RED{1, 0, 0, 1}, BLUE{0, 0, 1, 1};
}  // namespace

DEFINE_CLASS(NormalVectorViewer, engine::Component, "NormalVectorViewer", FIELD(NormalVectorViewer, length))

void NormalVectorViewer::HandleEnable() {
  f_lines = scene().Create("normals");
  f_lines->layer = sceneObject()->layer;
  f_linesMesh = DebugDrawer::AddMesh(f_lines);
}

void NormalVectorViewer::HandleLate() {
  const auto* renderer = GetComponent<engine::MeshRenderer>();
  const engine::Mesh* mesh = renderer != nullptr ? renderer->mesh.get() : nullptr;
  if (mesh == nullptr) return;
  const engine::Matrix4& place = sceneObject()->localToWorld();
  f_drawer.Clear();
  // A mesh without normals gives zero turns, so nothing is drawn.
  for (size_t i = 0; i < std::min(mesh->vertices.size(), mesh->normals.size()); ++i) {
    const engine::Vector3 start = place.MultiplyPoint(mesh->vertices[i]);
    // Normalized after the transform, so scale does not stretch the line: at scale 2 it is still
    // 0.35 long.
    const engine::Vector3 end = start + place.MultiplyVector(mesh->normals[i]).Normalized() * length;
    f_drawer.Line(start, end);
    f_drawer.Box(start, MARK, {}, RED);
    f_drawer.Box(end, MARK, {}, BLUE);
  }
  f_drawer.WriteTo(*f_linesMesh, EDGE_WIDTH);
}

}  // namespace Orvane
