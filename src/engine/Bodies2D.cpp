/*
 * Moves falling bodies by building a Box2D world for a single call and throwing it away
 * afterwards. MoveBodies chooses a scale, makes one dynamic body for each falling Rigidbody2D, and
 * lets AddCollider hang shapes on these or on a common static ground. After the steps it writes
 * position, rotation and velocities back in the engine's units. Between calls only the list of
 * enabled bodies is kept, in the state of the current World.
 */
#include "engine/Colliders.h"
#include "engine/World.h"

#include <box2d/box2d.h>

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {

namespace {

// Degrees times this are radians; dividing by it leads back.
constexpr float DEGREE = std::numbers::pi_v<float> / 180;
constexpr float LONGEST_STEP = 1.0f / 60;
/// Shapes below this size hold nothing up.
constexpr float THINNEST = 0.01f;

struct Bodies {
  std::vector<Rigidbody2D*> enabled;
};
Bodies& Get() { return World::Current().State<Bodies>(); }

/// Adds colliders to bodies. The library expects things about as large as 1, so its lengths are ours times `scale`.
class Shapes {
 public:
  Shapes(b2Body& body, const Collider2D& collider, float scale)
      : f_body(body), f_matrix(collider.sceneObject()->localToWorld()), f_scale(scale), f_layer(collider.sceneObject()->layer) {}

  void AddCircle(Vector2 center, float radius) {
    b2CircleShape shape;
    shape.m_p = Place(center);
    // A circle stays a circle under uneven scaling and takes the larger reach: radius 0.5 on an
    // object scaled 2 by 1 becomes 1 at a scale of 1.
    shape.m_radius = std::max(Reach({radius, 0}).Length(), Reach({0, radius}).Length());
    if (shape.m_radius > THINNEST) Add(shape);
  }
  void AddBox(const Rect& box) {
    const b2Vec2 side = Reach({box.width / 2, 0}), top = Reach({0, box.height / 2});
    // These are half sides, as SetAsBox wants them, so a box less than twice THINNEST across is
    // left out.
    if (side.Length() < THINNEST || top.Length() < THINNEST) return;
    b2PolygonShape shape;
    // The angle comes from where the box's x side points: after a quarter turn `side` points
    // straight up and atan2 gives half of pi.
    shape.SetAsBox(side.Length(), top.Length(), Place(box.center()), std::atan2(side.y, side.x));
    Add(shape);
  }
  /// Hollow: what lies inside stays inside.
  void AddOutline(std::span<const Vector2> points, Vector2 offset) {
    for (size_t i = 0; i < points.size(); ++i) {
      // The remainder joins the last point to the first: four points make the edges 0-1, 1-2, 2-3
      // and 3-0.
      const b2Vec2 from = Place(points[i] + offset), to = Place(points[(i + 1) % points.size()] + offset);
      if ((to - from).Length() < THINNEST) continue;
      b2EdgeShape shape;
      shape.SetTwoSided(from, to);
      Add(shape);
    }
  }

 private:
  // Fixtures are placed relative to their body. Subtracting the position is enough, because
  // MoveBodies creates its bodies with angle 0 and the object's rotation is already in the matrix.
  b2Vec2 Place(Vector2 point) const {
    const Vector3 world = f_matrix.MultiplyPoint({point.x, point.y, 0}) * f_scale;
    return b2Vec2(world.x, world.y) - f_body.GetPosition();
  }
  b2Vec2 Reach(Vector2 way) const {
    const Vector3 world = f_matrix.MultiplyVector({way.x, way.y, 0}) * f_scale;
    return {world.x, world.y};
  }
  void Add(const b2Shape& shape) {
    b2FixtureDef fixture;
    fixture.shape = &shape;
    fixture.density = 1;
    fixture.friction = 0.4f;
    fixture.userData.pointer = static_cast<uintptr_t>(f_layer);
    // Box2D copies the shape, so the callers may pass a local one.
    f_body.CreateFixture(&fixture);
  }

  b2Body& f_body;
  const Matrix4& f_matrix;
  const float f_scale;
  const int32_t f_layer;
};

/// What one camera shows does not lie on what belongs to another, such as a letter box around it.
class LayerFilter final : public b2ContactFilter {
  // Compares the layers that Shapes::Add stored. This replaces the library's own test of filter
  // bits and groups.
  bool ShouldCollide(b2Fixture* a, b2Fixture* b) override { return a->GetUserData().pointer == b->GetUserData().pointer; }
};

// A polygon is an outline only on the ground: edges have no mass and do not collide with each
// other, so a falling one uses its bounding box instead.
void AddCollider(b2Body& body, const Collider2D& collider, float scale) {
  Shapes shapes(body, collider, scale);
  const auto* polygon = dynamic_cast<const PolygonCollider2D*>(&collider);
  Rect box = collider.LocalBounds();
  box.x += collider.offset.x, box.y += collider.offset.y;
  if (const auto* circle = dynamic_cast<const CircleCollider2D*>(&collider)) shapes.AddCircle(circle->offset, circle->radius);
  else if (polygon != nullptr && body.GetType() == b2_staticBody) shapes.AddOutline(polygon->points, polygon->offset);
  else shapes.AddBox(box);
}

/// How many of the library's lengths make one of ours, so that the first thing that falls is as large as 1.
float ChooseScale() {
  for (const Collider2D* collider : physics::Colliders2D()) {
    const auto* body = collider->sceneObject()->GetComponentInParent<Rigidbody2D>();
    if (body == nullptr || !body->IsFalling()) continue;
    const WorldBox box = collider->bounds();
    // Something 20 wide and 40 high gives 1/40. A collider without size is passed over for the
    // next; with none left the scale is 1.
    if (const float size = std::max(box.max.x - box.min.x, box.max.y - box.min.y); size > 0) return 1 / size;
  }
  return 1;
}

}  // namespace

void Rigidbody2D::HandleEnable() { Get().enabled.push_back(this); }
void Rigidbody2D::HandleDisable() { std::erase(Get().enabled, this); }

void physics::MoveBodies(float seconds) {
  const auto& bodies = Get().enabled;
  if (seconds <= 0 || std::ranges::none_of(bodies, &Rigidbody2D::IsFalling)) return;

  // Few things fall, and only for a moment: each frame builds their little world anew from where everything stands.
  const float scale = ChooseScale();
  // Gravity and velocities are scaled like lengths while time is not, so the motion is the same
  // once divided by the scale again.
  b2World world({GRAVITY.x * scale, GRAVITY.y * scale});
  LayerFilter filter;
  // The world keeps only the pointer, so the filter has to live through the steps below.
  world.SetContactFilter(&filter);
  b2BodyDef definition;
  // Made while the definition still has its defaults, a static body at the origin; the type is
  // changed only afterwards.
  b2Body* ground = world.CreateBody(&definition);
  std::vector<std::pair<Rigidbody2D*, b2Body*>> falling;
  definition.type = b2_dynamicBody;
  definition.allowSleep = false;
  for (Rigidbody2D* body : bodies) {
    if (!body->IsFalling()) continue;
    const Vector3 position = body->sceneObject()->position() * scale;
    // The angle is left at 0 on purpose of the write-back: GetAngle then tells just the turn made
    // during this call.
    definition.position = {position.x, position.y};
    definition.linearVelocity = {body->velocity.x * scale, body->velocity.y * scale};
    definition.angularVelocity = body->angularVelocity * DEGREE;
    definition.gravityScale = body->gravityScale;
    falling.emplace_back(body, world.CreateBody(&definition));
  }
  for (const Collider2D* collider : Colliders2D()) {
    const auto* owner = collider->sceneObject()->GetComponentInParent<Rigidbody2D>();
    if (collider->isTrigger || (owner != nullptr && !owner->simulated)) continue;
    // A collider without a body, or with a simulated one that is not falling, is not found here
    // and becomes part of the ground.
    const auto found = std::ranges::find(falling, owner, &std::pair<Rigidbody2D*, b2Body*>::first);
    AddCollider(found != falling.end() ? *found->second : *ground, *collider, scale);
  }

  // A frame of 0.04 seconds is 2.4 of the longest steps, so it is cut into 3 equal ones of about
  // 0.0133.
  const int steps = static_cast<int>(std::ceil(seconds / LONGEST_STEP));
  for (int i = 0; i < steps; ++i) world.Step(seconds / static_cast<float>(steps), 8, 3);
  for (const auto& [body, moved] : falling) {
    SceneObject* object = body->sceneObject();
    // The simulation is flat, so the object's own z is kept.
    object->SetPosition({moved->GetPosition().x / scale, moved->GetPosition().y / scale, object->position().z});
    // Adds this call's turn to the rotation the object already had.
    object->SetRotation(Quaternion::Euler({0, 0, moved->GetAngle() / DEGREE}) * object->rotation());
    body->velocity = {moved->GetLinearVelocity().x / scale, moved->GetLinearVelocity().y / scale};
    body->angularVelocity = moved->GetAngularVelocity() / DEGREE;
  }
}

}  // namespace engine
