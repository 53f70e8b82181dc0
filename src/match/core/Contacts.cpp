/*
 * Decides whether two bodies touch on the ground, and which way the first is pushed. PlaceShape
 * works out where a body's shape stands, CanTouch sorts out pairs by type, groups and flags, and
 * TestTouch picks the test for the two kinds and fills in a Touch. A PlacedShape must be made anew
 * once its body has moved, and polygons need the body as well for their corners. Read a Touch only
 * after a result of true, since some tests write to it before they fail. The measures at the end
 * stand apart and can deal with tilted bodies.
 */
#include "match/core/Contacts.h"
#include "match/core/Ground.h"

#include "framework/Mathf.h"

#include <algorithm>
#include <cmath>

namespace Orvane {

using engine::Vector3;
using Kind = CollisionShapeKind;

namespace {

// Seen from above, both are circles with `halfX` as their radius; the height of a capsule plays no
// part in contacts.
bool IsCircle(Kind kind) { return kind == Kind::Sphere || kind == Kind::Capsule; }

/// Flies over characters until its first bounce.
bool FliesOver(const RigidBody& ball) { return ball.isJumping && ball.boundCount < 1; }

bool TestCircles(const PlacedShape& a, const PlacedShape& b, bool capsules, Touch& touch) {
  const float distance = Ground::Distance(a.position, b.position);
  if (distance > a.halfX + b.halfX) return false;
  // On the very same spot any direction will do.
  const Vector3 normal = distance == 0
                             ? Vector3::Forward()
                             : Vector3((a.position.x - b.position.x) / distance, 0, (a.position.z - b.position.z) / distance);
  touch.normal = normal;
  // Radii of 0.5 each at a distance of 0.8 overlap by 0.2.
  touch.biteDistance = a.halfX + b.halfX - distance;
  if (capsules) {
    touch.position = a.position + normal * a.halfX;
    touch.opponentPosition = b.position - normal * b.halfX;
    touch.opponentPosition.y = touch.position.y;
  } else {
    touch.position = a.position - normal * a.halfX;
    touch.opponentPosition = b.position + normal * b.halfX;
  }
  return true;
}

/// `towards` points from the circle to the box.
bool TestBoxAndCircle(const PlacedShape& box, const PlacedShape& circle, Vector3& towards, float& depth) {
  const Vector3& c = circle.position;
  const float r = circle.halfX;
  const float minX = box.position.x - box.halfX, maxX = box.position.x + box.halfX;
  const float minZ = box.position.z - box.halfZ, maxZ = box.position.z + box.halfZ;
  // Compares the box with the square around the circle. The side cases below rely on it: whoever
  // gets there is no further from the side than `r`, so they return true without another test.
  if (c.x + r < minX || c.x - r > maxX || c.z + r < minZ || c.z - r > maxZ) return false;

  const bool outsideX = c.x < minX || c.x > maxX, outsideZ = c.z < minZ || c.z > maxZ;
  // Beyond a corner the square is too generous. With a radius of 1 and gaps of 0.8 along both axes
  // it lets the circle through, but the corner is about 1.13 away, so the real distance decides.
  if (outsideX && outsideZ) {
    towards = {(c.x < minX ? minX : maxX) - c.x, 0, (c.z < minZ ? minZ : maxZ) - c.z};
    const float distance = towards.Length();
    depth = r - distance;
    return distance <= r;
  }
  if (outsideX) {
    towards = {c.x < minX ? 1.0f : -1.0f, 0, 0};
    depth = r - (c.x < minX ? minX - c.x : c.x - maxX);
    return true;
  }
  if (outsideZ) {
    towards = {0, 0, c.z < minZ ? 1.0f : -1.0f};
    depth = r - (c.z < minZ ? minZ - c.z : c.z - maxZ);
    return true;
  }
  // Inside: out through the closer side.
  const bool right = c.x >= box.position.x, upper = c.z >= box.position.z;
  // The circle has to travel to the side and then its whole radius beyond it. With the centre 0.5
  // from the closest side and a radius of 0.5 the depth is 1. `towards` points inward, because
  // callers push the circle against it.
  const float dx = std::fabs(c.x - (right ? maxX : minX)), dz = std::fabs(c.z - (upper ? maxZ : minZ));
  if (dx < dz) towards = {right ? -1.0f : 1.0f, 0, 0};
  else towards = {0, 0, upper ? -1.0f : 1.0f};
  depth = r + std::min(dx, dz);
  return true;
}

// Takes only the turn about the vertical axis, so a tilt of the body does not change the outline
// on the ground.
engine::Quaternion TurnOf(const RigidBody& polygon) {
  return engine::Quaternion::Euler({0, polygon.rotation.y + polygon.rotationOffset.y + polygon.shape.angle.y, 0});
}

/// `normal` is the circle's.
bool TestPolygonAndCircle(const RigidBody& polygon, const PlacedShape& placed, const PlacedShape& circle, Vector3& normal,
                          float& depth, Vector3& point) {
  const CollisionShape& shape = polygon.shape;
  const engine::Quaternion turn = TurnOf(polygon);
  std::array<Vector3, CollisionShape::VERTEX_MAX> v;
  const int32_t n = shape.vertexNum;
  if (n == 0) return false;
  float minX = 200, maxX = -200, minZ = 200, maxZ = -200;
  for (int32_t i = 0; i < n; ++i) {
    // The centre is added to a position that already includes it; PlaceVertex arrives at the same
    // corner, and the two have to stay in step.
    v[i] = placed.position + shape.center + turn * shape.vertexOffsets[i];
    // Corners beyond 200 only make these bounds wider than the outline, so the quick test below
    // never turns away a circle that touches.
    minX = std::min(minX, v[i].x), maxX = std::max(maxX, v[i].x);
    minZ = std::min(minZ, v[i].z), maxZ = std::max(maxZ, v[i].z);
  }
  const Vector3& p = circle.position;
  const float r = circle.halfX;
  if (p.x + r < minX || p.x - r > maxX || p.z + r < minZ || p.z - r > maxZ) return false;

  const Vector3 ground(p.x, 0, p.z);
  float best = 10000;
  bool oneSide = true, firstSide = false;
  for (int32_t j = 0; j + 1 < n; ++j) {
    const Vector3 edge = v[j + 1] - v[j], toCircle(p.x - v[j].x, 0, p.z - v[j].z);
    // The sign tells on which side of the edge the circle's centre lies. Comparing with the first
    // edge instead of a fixed sign makes the outline work in either winding.
    const bool side = Vector3::Cross(edge, toCircle).y > 0;
    if (j == 0) firstSide = side;
    oneSide = oneSide && side == firstSide;
    const Vector3 q = Mathf::GetNearestPointOnSegment(v[j], v[j + 1], ground);
    const float distance = Ground::Distance(p, q);
    if (distance < best) {
      best = distance;
      point = q;
    }
  }
  if (best <= r) {
    // A centre on the same side of these edges counts as inside and is pushed towards the nearest
    // point, out across the edge. Any other centre is pushed away from it.
    normal = oneSide ? Vector3(point.x - p.x, 0, point.z - p.z) : Vector3(p.x - point.x, 0, p.z - point.z);
    depth = r - best;
    return true;
  }
  // The edge from the last corner to the first pushes further.
  point = Mathf::GetNearestPointOnSegment(v[n - 1], v[0], ground);
  const float distance = Ground::Distance(p, point);
  normal = {p.x - point.x, 0, p.z - point.z};
  depth = distance + r;
  return distance <= r;
}

}  // namespace

void PlaceShape(const RigidBody& body, PlacedShape& placed) {
  const CollisionShape& shape = body.shape;
  placed.kind = shape.kind;
  placed.position = body.position + body.positionOffset + shape.center;
  // Stays negative for boxes that leave the switch early and for shapes of kind None, which marks
  // them as untouchable.
  placed.halfX = placed.halfZ = -1;
  switch (shape.kind) {
    case Kind::Box: {
      // Boxes stand along the axes; at any other angle, and below the ground, they touch nothing.
      const float angle = body.rotation.y + body.rotationOffset.y + shape.angle.y;
      // Half a turn leaves a box as it was, so 270 counts as 90 and swaps the sides. The
      // comparison is exact: 90.5 is already another angle.
      const float yaw = angle == 0 ? 0 : std::fmod(angle, 180.0f);
      if (placed.position.y < 0 || (yaw != 0 && yaw != 90)) break;
      placed.halfX = (yaw == 0 ? shape.size.x : shape.size.z) / 2;
      placed.halfZ = (yaw == 0 ? shape.size.z : shape.size.x) / 2;
      break;
    }
    case Kind::Polygon:
      // Its corners tell; this is only a first bound.
      placed.halfX = placed.halfZ = 400;
      break;
    case Kind::None:
      break;
    default:
      placed.halfX = placed.halfZ = shape.radius;
  }
}

Vector3 PlaceVertex(const RigidBody& polygon, int32_t vertex) {
  return polygon.position + polygon.positionOffset + polygon.shape.center + polygon.shape.center +
         TurnOf(polygon) * polygon.shape.vertexOffsets[static_cast<size_t>(vertex)];
}

// Not symmetric: only the first body must not be kinematic, as it is the one to be pushed. Groups
// are asked both ways, and one refusal is enough. A body with `isPass` lets the ball through until
// it is `pushed`.
bool CanTouch(const RigidBody& a, const RigidBody& b) {
  const auto passesBall = [](const RigidBody& passer, const RigidBody& other) {
    return passer.isPass && !passer.pushed && other.gameType == RigidBodyGameType::Ball;
  };
  return a.type != RigidBodyType::Kinematic && !a.IsNotAffectGroup(b.groupNo) && !b.IsNotAffectGroup(a.groupNo) &&
         !a.nothit && !b.nothit && !passesBall(a, b) && !passesBall(b, a);
}

bool TestTouch(const RigidBody& a, const PlacedShape& placedA, const RigidBody& b, const PlacedShape& placedB, Touch& touch) {
  const Kind kindA = placedA.kind, kindB = placedB.kind;
  if (kindA == Kind::Sphere && kindB == Kind::Capsule && FliesOver(a)) return false;
  if (kindA == Kind::Capsule && kindB == Kind::Sphere && FliesOver(b)) return false;
  if (IsCircle(kindA) && IsCircle(kindB)) {
    return TestCircles(placedA, placedB, kindA == Kind::Capsule && kindB == Kind::Capsule, touch);
  }
  if (IsCircle(kindA) && kindB == Kind::Box) {
    // Has to come before the test: with negative halves the bounds change places, and a large
    // enough circle would still pass the comparison.
    if (placedB.halfX < 0) return false;
    Vector3 towards;
    if (!TestBoxAndCircle(placedB, placedA, towards, touch.biteDistance)) return false;
    // `towards` leads from circle to box. The first body is the circle here and is pushed away
    // from the box; with the box first, the same vector already points the right way.
    touch.normal = -towards;
    touch.position = touch.opponentPosition = placedA.position + towards * placedA.halfX;
    return true;
  }
  if (kindA == Kind::Box && IsCircle(kindB)) {
    if (placedA.halfX < 0) return false;
    Vector3 towards;
    if (!TestBoxAndCircle(placedA, placedB, towards, touch.biteDistance)) return false;
    touch.normal = towards;
    touch.position = touch.opponentPosition = placedB.position - towards * placedB.halfX;
    return true;
  }
  if (IsCircle(kindA) && kindB == Kind::Polygon) {
    const bool hit = TestPolygonAndCircle(b, placedB, placedA, touch.normal, touch.biteDistance, touch.position);
    touch.opponentPosition = touch.position;
    return hit;
  }
  if (kindA == Kind::Polygon && IsCircle(kindB)) {
    const bool hit = TestPolygonAndCircle(a, placedA, placedB, touch.normal, touch.biteDistance, touch.position);
    // The test answers for the circle, which is the second body here, so the push is turned around
    // for the polygon.
    touch.normal = -touch.normal;
    touch.opponentPosition = touch.position;
    return hit;
  }
  // Things with corners do not meet each other.
  return false;
}

// Measures

namespace {

engine::Quaternion RotationOf(const RigidBody& body) {
  return engine::Quaternion::Euler(body.rotation + body.rotationOffset + body.shape.angle);
}
Vector3 CenterOf(const RigidBody& body) { return body.position + body.positionOffset + body.shape.center; }
bool IsUpright(const RigidBody& body) {
  // A turn about the vertical axis does not matter, since it leaves the middle line of a capsule
  // where it is.
  const Vector3 rotation = body.rotation + body.rotationOffset + body.shape.angle;
  return rotation.x == 0 && rotation.z == 0;
}
// `half` must not be negative, as std::clamp needs its lower bound to be no greater than the upper
// one.
Vector3 Clamp(const Vector3& point, const Vector3& half) {
  return {std::clamp(point.x, -half.x, half.x), std::clamp(point.y, -half.y, half.y), std::clamp(point.z, -half.z, half.z)};
}

}  // namespace

float GetDistanceWhenIsNormal(const Vector3& boxSize, const Vector3& point) {
  // Zero for a point inside. For a box of size 2 each way, (4, 5, 0) is clamped to (1, 1, 0),
  // which leaves (3, 4, 0) and a distance of 5.
  return (point - Clamp(point, boxSize * 0.5f)).Length();
}

std::array<Vector3, 3> GetDirectionVector(const RigidBody& body) {
  const engine::Quaternion rotation = RotationOf(body);
  return {rotation * Vector3(1, 0, 0), rotation * Vector3(0, 1, 0), rotation * Vector3(0, 0, 1)};
}

std::array<Vector3, 2> GetSegmentPosition(const RigidBody& capsule) {
  // The height includes the round ends: 2 with a radius of 0.5 puts the ends 0.5 above and below
  // the centre. A capsule no higher than it is wide shrinks to a point.
  const Vector3 up(0, std::max(capsule.shape.height / 2 - capsule.shape.radius, 0.0f), 0), center = CenterOf(capsule);
  const Vector3 way = IsUpright(capsule) ? up : RotationOf(capsule) * up;
  return {center + way, center - way};
}

float GetDistanceToCapsule(const RigidBody& a, const RigidBody& b, Vector3& closestA, Vector3& closestB) {
  if (IsUpright(a) && IsUpright(b)) {
    closestA = CenterOf(a);
    closestB = CenterOf(b);
    // Two upright capsules are compared on the ground alone, so a difference in height does not
    // count. The radii are not taken off the result.
    closestB.y = closestA.y;
    return (closestA - closestB).Length();
  }
  const auto lineA = GetSegmentPosition(a), lineB = GetSegmentPosition(b);
  return Mathf::GetDistanceFromSegmentToSegment(lineA[0], lineA[1], lineB[0], lineB[1], closestA, closestB);
}

float LenSegOnSeparateAxis(const Vector3& axis, const std::array<Vector3, 3>& halves) {
  float length = 0;
  // Absolute values make the signs of the three ways irrelevant. The result is a length only if
  // `axis` has length 1.
  for (const Vector3& half : halves) length += std::fabs(Vector3::Dot(axis, half));
  return length;
}

bool HitCheckAABBToSphere(const Vector3& center, float radius, const Vector3& boxSize, Vector3& position, Vector3& normal) {
  const Vector3 half = boxSize * 0.5f;
  position = Clamp(center, half);
  if (position != center) {
    const Vector3 way = center - position;
    normal = way.Normalized();
    return way.Length() <= radius;
  }
  // From within, the closest side is the way out.
  const float x = half.x - std::fabs(center.x), y = half.y - std::fabs(center.y), z = half.z - std::fabs(center.z);
  // Equal distances go to z first, then to y. In a box of size 2, a centre at (0.9, 0, 0) is 0.1
  // from the x side and leaves along (1, 0, 0). With copysign, a coordinate of zero still yields a
  // full normal.
  if (z <= x && z <= y) {
    normal = {0, 0, std::copysign(1.0f, center.z)};
    position.z = std::copysign(half.z, center.z);
  } else if (y <= x) {
    normal = {0, std::copysign(1.0f, center.y), 0};
    position.y = std::copysign(half.y, center.y);
  } else {
    normal = {std::copysign(1.0f, center.x), 0, 0};
    position.x = std::copysign(half.x, center.x);
  }
  return true;
}

}  // namespace Orvane
