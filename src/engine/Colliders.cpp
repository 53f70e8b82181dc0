/*
 * Keeps the enabled colliders of the current world, answers rays against them and reports which
 * objects touch. The enable and disable hooks maintain two lists in a state held by the world. The
 * raycasts go through a list, turn the ray into each object's own space and ask the collider's Hit
 * for a distance; contacts compare world boxes instead. The contacts of one update are kept for
 * the next, so that only changes are told.
 */
#include "engine/Colliders.h"

#include "engine/World.h"

namespace engine {

DEFINE_CLASS(Collider, Component, "engine.Collider", FIELD(Collider, isTrigger), FIELD(Collider, center))
DEFINE_CLASS(BoxCollider, Collider, "engine.BoxCollider", FIELD(BoxCollider, size))
DEFINE_CLASS(SphereCollider, Collider, "engine.SphereCollider", FIELD(SphereCollider, radius))
DEFINE_CLASS(CapsuleCollider, Collider, "engine.CapsuleCollider", FIELD(CapsuleCollider, radius),
             FIELD(CapsuleCollider, height), FIELD(CapsuleCollider, direction))
DEFINE_CLASS(Collider2D, Component, "engine.Collider2D", FIELD(Collider2D, offset), FIELD(Collider2D, isTrigger))
DEFINE_CLASS(PolygonCollider2D, Collider2D, "engine.PolygonCollider2D", FIELD(PolygonCollider2D, points))
DEFINE_CLASS(CircleCollider2D, Collider2D, "engine.CircleCollider2D", FIELD(CircleCollider2D, radius))
DEFINE_CLASS(BoxCollider2D, Collider2D, "engine.BoxCollider2D", FIELD(BoxCollider2D, size))
DEFINE_CLASS(Rigidbody, Component, "engine.Rigidbody", FIELD(Rigidbody, freezeAll), FIELD(Rigidbody, useGravity),
             FIELD(Rigidbody, isKinematic), FIELD(Rigidbody, detectCollisions))
DEFINE_CLASS(Rigidbody2D, Component, "engine.Rigidbody2D", FIELD(Rigidbody2D, freezeAll), FIELD(Rigidbody2D, isKinematic),
             FIELD(Rigidbody2D, simulated), FIELD(Rigidbody2D, gravityScale))

namespace {

/// Two objects that touch; the lower instance id first.
struct Contact {
  int32_t a, b;
  // Orders by a, then by b; the sorting, the removal of duplicates and the binary search in
  // UpdateContacts rest on it.
  auto operator<=>(const Contact&) const = default;
};

struct Physics {
  // Bare pointers in order of enabling: HandleDisable has to take a collider out before it is
  // deleted.
  std::vector<Collider*> colliders;
  std::vector<Collider2D*> colliders2D;
  std::vector<Contact> contacts, before;
};

Physics& Get() { return World::Current().State<Physics>(); }

WorldBox BoundsOf(const SceneObject& object, const Vector3& center, const Vector3& half) {
  const Matrix4& m = object.localToWorld();
  const Vector3 middle = m.MultiplyPoint(center);
  // Half the extent along one world axis: absolute values add up what each local side contributes,
  // whatever the rotation or mirroring. A square with half sides of 1, turned by 45 degrees about
  // z, reaches 0.707 + 0.707 = 1.414 along x.
  const auto reach = [&](int row) {
    return std::abs(m.at(row, 0)) * half.x + std::abs(m.at(row, 1)) * half.y + std::abs(m.at(row, 2)) * half.z;
  };
  const Vector3 side{reach(0), reach(1), reach(2)};
  return {middle - side, middle + side};
}

/// Out of the world into the object's own space; nothing for an object that has shrunk to nothing, which no ray can hit.
std::optional<Matrix4> ToLocal(const SceneObject& object) {
  constexpr float PLATE = 1e-4f;  // what is flat keeps so much depth
  Matrix4 m = object.localToWorld();
  const auto axis = [&](int i) { return Vector3(m.at(0, i % 3), m.at(1, i % 3), m.at(2, i % 3)); };
  for (int i = 0; i < 3; ++i) {
    // A scale of zero leaves a column of zeros, and the matrix would have no inverse. A thin
    // column at right angles to the other two takes its place: with scale (2, 3, 0) and no
    // rotation, the third becomes (0, 0, 0.0001). With two columns gone the cross product is zero
    // as well, and the matrix stays singular.
    if (axis(i) != Vector3()) continue;
    const Vector3 depth = Vector3::Cross(axis(i + 1), axis(i + 2)).Normalized() * PLATE;
    for (int row = 0; row < 3; ++row) m.at(row, i) = (&depth.x)[row];
  }
  const Matrix4 inverse = m.Inverse();
  // An inverse equal to Matrix4() counts as a failure, unless the matrix was Matrix4() itself.
  return inverse == Matrix4() && m != Matrix4() ? std::nullopt : std::optional(inverse);
}

/// Where the ray enters and leaves the box; the entry lies behind the exit for a miss.
std::pair<float, float> Cross(const WorldBox& box, const Ray& ray) {
  float enter = -std::numeric_limits<float>::infinity(), leave = std::numeric_limits<float>::infinity();
  const float* origin = &ray.origin.x;
  const float* direction = &ray.direction.x;
  for (int axis = 0; axis < 3; ++axis) {
    const float low = (&box.min.x)[axis] - origin[axis], high = (&box.max.x)[axis] - origin[axis];
    // A ray parallel to these two sides never crosses them: it misses when it starts outside them,
    // and otherwise this axis sets no limit. Dividing would give NaN for an origin exactly on a
    // side.
    if (direction[axis] == 0) {
      if (low > 0 || high < 0) return {1, 0};
      continue;
    }
    const float a = low / direction[axis], b = high / direction[axis];
    // The ray is in the box while it is between the sides on all axes, hence the latest entry and
    // the earliest exit. From the origin along (0.6, 0.8), sides at x 3 to 6 give 5 to 10 and y
    // 1.6 to 12 gives 2 to 15, together 5 to 10. A negative direction swaps a and b.
    enter = std::max(enter, std::min(a, b));
    leave = std::min(leave, std::max(a, b));
  }
  return {enter, leave};
}

/// Nearer end of the part of a ray inside a sphere; `offset` is the ray's origin seen from the middle.
template <class Vector>
std::optional<float> EnterSphere(const Vector& offset, const Vector& direction, float radius) {
  // Solves a*t*t + 2*b*t + c = 0. With offset (-5, 0, 0), direction (1, 0, 0) and radius 2: b =
  // -5, c = 21, root = 4, so t = 3.
  const float a = Vector::Dot(direction, direction), b = Vector::Dot(offset, direction);
  const float c = Vector::Dot(offset, offset) - radius * radius;
  const float root = b * b - a * c;
  // No direction, a ray that passes by, or a start inside the sphere.
  if (a == 0 || root < 0 || c < 0) return std::nullopt;
  const float t = (-b - std::sqrt(root)) / a;
  return t >= 0 ? std::optional(t) : std::nullopt;
}

std::optional<float> HitOutline(std::span<const Vector2> points, Vector2 origin, Vector2 direction) {
  const auto cross = [](Vector2 a, Vector2 b) { return a.x * b.y - a.y * b.x; };
  bool inside = false;
  std::optional<float> nearest;
  for (size_t i = 0, last = points.size() - 1; i < points.size(); last = i++) {
    const Vector2 a = points[last] - origin, b = points[i] - origin, edge = b - a;
    // Counts the edges that a line from the origin towards positive x crosses; an odd number means
    // inside. An edge from (2, -1) to (4, 1) crosses at x = 3. The first test also keeps edge.y
    // from being zero in the division.
    if ((a.y > 0) != (b.y > 0) && a.x - a.y * edge.x / edge.y > 0) inside = !inside;
    const float slope = cross(direction, edge);
    // The edge runs along the ray, or the ray has no direction. In the latter case all edges are
    // skipped and only the inside test can give a hit.
    if (slope == 0) continue;
    // Where origin + direction * t meets a + edge * along; an along from 0 to 1 lies on the edge.
    const float t = cross(a, edge) / slope, along = cross(a, direction) / slope;
    if (t >= 0 && along >= 0 && along <= 1 && (!nearest || t < *nearest)) nearest = t;
  }
  return inside ? std::optional(0.0f) : nearest;
}

}  // namespace

WorldBox Collider::bounds() const { return BoundsOf(*sceneObject(), center, HalfSize()); }
void Collider::HandleEnable() { Get().colliders.push_back(this); }
// Erasing keeps the order of the rest, which decides between colliders hit at equal distance.
void Collider::HandleDisable() { std::erase(Get().colliders, this); }

std::optional<float> BoxCollider::Hit(const Ray& local) const {
  const auto [enter, leave] = Cross({center - size * 0.5f, center + size * 0.5f}, local);
  // A negative entry means that the ray starts inside the box or has it behind; both are misses.
  return enter >= 0 && enter <= leave ? std::optional(enter) : std::nullopt;
}

std::optional<float> SphereCollider::Hit(const Ray& local) const {
  return EnterSphere(local.origin - center, local.direction, radius);
}

Vector3 CapsuleCollider::HalfSize() const {
  // Along its axis the pill reaches half its height, but never less than the radius: one lower
  // than its own width is a ball.
  Vector3 half{radius, radius, radius};
  (&half.x)[std::clamp(direction, 0, 2)] = std::max(radius, height * 0.5f);
  return half;
}

std::optional<float> CapsuleCollider::Hit(const Ray& local) const {
  // The pill is a cylinder between two balls.
  Vector3 axis;
  (&axis.x)[std::clamp(direction, 0, 2)] = 1;
  // From the centre to the middle of either ball: height 2 and radius 0.5 give 0.5.
  const float half = std::max(height * 0.5f - radius, 0.0f);
  const Vector3 offset = local.origin - center;
  // Takes away the part along the axis, so that the cylinder becomes a circle for EnterSphere.
  const auto across = [&](const Vector3& v) { return v - axis * Vector3::Dot(v, axis); };
  const float along = std::clamp(Vector3::Dot(offset, axis), -half, half);
  // Starting inside has to be ruled out for the whole pill first: a ray from within one ball could
  // still enter the other and report a hit on an inner surface.
  if ((offset - axis * along).LengthSquared() < radius * radius) return std::nullopt;
  std::optional<float> nearest;
  const auto add = [&](std::optional<float> t) {
    if (t && (!nearest || *t < *nearest)) nearest = t;
  };
  const std::optional<float> side = EnterSphere(across(offset), across(local.direction), radius);
  // The cylinder has no ends of its own, so an entry beyond the middles of the balls is left to
  // the balls. A ray along the axis has nothing across it and gets no side hit.
  if (side && std::abs(Vector3::Dot(offset + local.direction * *side, axis)) <= half) add(side);
  for (float end : {-half, half}) add(EnterSphere(offset - axis * end, local.direction, radius));
  return nearest;
}

WorldBox Collider2D::bounds() const {
  const Rect box = LocalBounds();
  const Vector2 middle = offset + box.center();
  // As deep as need be: depth does not count in the plane.
  WorldBox bounds = BoundsOf(*sceneObject(), middle, Vector3(box.width / 2, box.height / 2));
  bounds.min.z = -std::numeric_limits<float>::max();
  bounds.max.z = std::numeric_limits<float>::max();
  return bounds;
}
void Collider2D::HandleEnable() { Get().colliders2D.push_back(this); }
void Collider2D::HandleDisable() { std::erase(Get().colliders2D, this); }

std::optional<float> PolygonCollider2D::Hit(Vector2 origin, Vector2 direction) const {
  return points.empty() ? std::nullopt : HitOutline(points, origin - offset, direction);
}

Rect PolygonCollider2D::LocalBounds() const {
  if (points.empty()) return {};
  Vector2 min = points[0], max = points[0];
  for (const Vector2& p : points) {
    min = {std::min(min.x, p.x), std::min(min.y, p.y)};
    max = {std::max(max.x, p.x), std::max(max.y, p.y)};
  }
  return {min.x, min.y, max.x - min.x, max.y - min.y};
}

std::optional<float> CircleCollider2D::Hit(Vector2 origin, Vector2 direction) const {
  // Tested first, because EnterSphere takes a start inside for a miss.
  if ((origin - offset).Length() <= radius) return 0;
  return EnterSphere(origin - offset, direction, radius);
}

std::optional<float> BoxCollider2D::Hit(Vector2 origin, Vector2 direction) const {
  const Vector2 half = size * 0.5f;
  // The corners must go round the box, since HitOutline joins each to the one before it.
  const std::array<Vector2, 4> corners{-half, Vector2(-half.x, half.y), half, Vector2(half.x, -half.y)};
  return HitOutline(corners, origin - offset, direction);
}

namespace physics {

namespace {

// The mask keeps the shift below 32; layer 5 is let through by bit 5, 0x20.
bool OnLayers(const Component& collider, uint32_t layers) { return (layers >> (collider.sceneObject()->layer & 31) & 1) != 0; }

}  // namespace

RaycastHit Raycast(const Ray& ray, uint32_t layers, float distance) {
  RaycastHit hit;
  const Ray world{ray.origin, ray.direction.Normalized()};
  for (Collider* collider : Get().colliders) {
    if (!OnLayers(*collider, layers)) continue;
    // The world box is tried first and spares most misses the matrix inverse.
    const auto [enter, leave] = Cross(collider->bounds(), world);
    if (enter > leave || leave < 0 || enter > distance) continue;
    const std::optional<Matrix4> inverse = ToLocal(*collider->sceneObject());
    if (!inverse) continue;
    // The local direction is not made unit length again, so t stays a distance in the world. A
    // ball of radius 0.5 at scale 2, 10 units away, is seen from 5 units with a direction of
    // length 0.5, and t comes out as 9.
    const std::optional<float> t =
        collider->Hit({inverse->MultiplyPoint(world.origin), inverse->MultiplyVector(world.direction)});
    // At equal distance the collider enabled earlier stays the hit.
    if (!t || *t > distance || (hit && *t >= hit.distance)) continue;
    hit = {collider, collider->sceneObject(), world.GetPoint(*t), *t};
  }
  return hit;
}

RaycastHit Raycast2D(const Ray& ray, uint32_t layers) {
  RaycastHit hit;
  const Vector2 direction = Vector2(ray.direction.x, ray.direction.y).Normalized();
  for (Collider2D* collider : Get().colliders2D) {
    if (!OnLayers(*collider, layers)) continue;
    const SceneObject& object = *collider->sceneObject();
    const std::optional<Matrix4> inverse = ToLocal(object);
    if (!inverse) continue;
    // The origin takes the object's own depth, so the distance between them along z plays no part.
    const Vector3 origin = inverse->MultiplyPoint({ray.origin.x, ray.origin.y, object.position().z});
    const std::optional<float> t =
        collider->Hit(static_cast<Vector2>(origin), static_cast<Vector2>(inverse->MultiplyVector(direction)));
    if (!t || (hit && *t >= hit.distance)) continue;
    hit = {collider, collider->sceneObject(), Vector3(Vector2(ray.origin.x, ray.origin.y) + direction * *t), *t};
  }
  return hit;
}

namespace {

/// Pairs of which one has a body that takes part.
template <class Body, class C>
void AddContacts(const std::vector<C*>& colliders, bool Body::*takesPart, std::vector<Contact>& contacts) {
  for (C* moving : colliders) {
    const Body* body = moving->sceneObject()->template GetComponentInParent<Body>();
    if (body == nullptr || !(body->*takesPart)) continue;
    const WorldBox bounds = moving->bounds();
    for (C* other : colliders) {
      // Colliders under the same body do not touch each other; this also leaves out the collider
      // itself.
      if (!bounds.Meets(other->bounds()) || other->sceneObject()->template GetComponentInParent<Body>() == body) continue;
      const int32_t a = moving->sceneObject()->instanceID(), b = other->sceneObject()->instanceID();
      // Two bodies find each other from both sides: ids 12 and 7 give {7, 12} twice, and
      // UpdateContacts drops one.
      contacts.push_back({std::min(a, b), std::max(a, b)});
    }
  }
}

void Tell(int32_t objectID, int32_t otherID, bool entered) {
  // Looked up anew, because a listener told earlier, or the event that ended the contact, may have
  // removed the object.
  auto* object = Cast<SceneObject>(World::Current().scene().FindByInstanceID(objectID));
  if (object == nullptr) return;
  for (Component* component : object->components()) {
    // Only the first listener of an object is told. Returning at once also means that the
    // component list is not read on after a hook that may have changed it.
    if (auto* listener = dynamic_cast<ContactListener*>(component)) return listener->OnContact(otherID, entered);
  }
}

}  // namespace

std::span<Collider2D* const> Colliders2D() { return Get().colliders2D; }

void UpdateContacts() {
  Physics& physics = Get();
  // The last result becomes the one to compare with, and the older vector is refilled without
  // giving up its memory.
  std::swap(physics.contacts, physics.before);
  physics.contacts.clear();
  AddContacts(physics.colliders, &Rigidbody::detectCollisions, physics.contacts);
  AddContacts(physics.colliders2D, &Rigidbody2D::simulated, physics.contacts);
  // unique removes only equal neighbours, so sorting comes first; the comparison and the binary
  // search need the order too.
  std::ranges::sort(physics.contacts);
  physics.contacts.erase(std::unique(physics.contacts.begin(), physics.contacts.end()), physics.contacts.end());
  if (physics.contacts == physics.before) return;

  // Copies, because a listener could call UpdateContacts again and change the lists in the middle
  // of the loops.
  const std::vector<Contact> now = physics.contacts, before = physics.before;
  const auto tellNew = [](const std::vector<Contact>& from, const std::vector<Contact>& known, bool entered) {
    for (const Contact& contact : from) {
      if (std::ranges::binary_search(known, contact)) continue;
      Tell(contact.a, contact.b, entered);
      Tell(contact.b, contact.a, entered);
    }
  };
  // Ends are told before beginnings: going from {3, 7} to {3, 9}, object 3 hears that 7 has left
  // before it hears of 9.
  tellNew(before, now, false);
  tellNew(now, before, true);
}

}  // namespace physics

}  // namespace engine
