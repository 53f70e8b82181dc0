/*
 * Redraws the collision shapes of the running match as coloured lines in one mesh, once per late
 * frame. Show makes the object that carries the view, HandleLate gathers lines from the bodies in
 * the drawer and writes them to the mesh made on waking, and Draw, which keeps nothing itself,
 * turns one body into lines on whatever drawer it is given.
 */
#include "devtools/CollisionView.h"

#include "engine/Mesh.h"
#include "framework/Define.h"
#include "match/play/Match.h"

namespace Orvane {

namespace {
constexpr float EDGE_WIDTH = 0.12f;
constexpr engine::Color OFF{0.6f, 0.6f, 0.6f, 0.6f};
}  // namespace

DEFINE_CLASS(CollisionView, engine::Component, "CollisionView")

void CollisionView::Show(engine::Scene& scene) {
  engine::SceneObject* object = scene.Create("CollisionView");
  object->survivesSceneChange = true;
  object->layer = Define::RENDER_LAYER_OBJECT;
  object->AddComponent<CollisionView>();
}

void CollisionView::HandleLate() {
  f_drawer.Clear();
  const PhysicsState& physics = Match().physics;
  // The order list holds indices into physics, and its first count entries are the bodies to draw.
  for (int32_t i = 0; i < physics.count; ++i) Draw(f_drawer, physics[physics.order[static_cast<size_t>(i)]]);
  f_drawer.WriteTo(*f_mesh, EDGE_WIDTH);
}

void CollisionView::Draw(DebugDrawer& drawer, const RigidBody& body) {
  const CollisionShape& shape = body.shape;
  const engine::Vector3 center = body.position + body.positionOffset + shape.center;
  const engine::Vector3 rotation = body.rotation + body.rotationOffset + shape.angle;
  const engine::Color& color = body.simulated ? DebugDrawer::GREEN : OFF;
  switch (shape.kind) {
    case CollisionShapeKind::Box: return drawer.Box(center, shape.size, rotation, color);
    case CollisionShapeKind::Sphere: return drawer.Sphere(center, shape.radius, color);
    case CollisionShapeKind::Capsule: return drawer.Capsule(center, shape.height, shape.radius, rotation, color);
    case CollisionShapeKind::Polygon:
      // vertexNum tells how many offsets belong to the polygon. It must not exceed the length of
      // vertexOffsets, as std::span::first demands.
      return drawer.Polygon(center, shape.height, std::span(shape.vertexOffsets).first(static_cast<size_t>(shape.vertexNum)),
                            rotation, color);
    default: return;
  }
}

}  // namespace Orvane
