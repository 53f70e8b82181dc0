#pragma once

#include "match/core/Physics.h"

namespace Orvane {

/// How two bodies touch, as the first one sees it.
struct Touch {
  /// Where the first body is pushed; polygons give it any length.
  engine::Vector3 normal;
  float biteDistance = 0;
  /// Where either body is.
  engine::Vector3 position, opponentPosition;
};

/// A shape where its body has put it.
struct PlacedShape {
  CollisionShapeKind kind = CollisionShapeKind::None;
  engine::Vector3 position;
  /// From the centre to the sides, along the axes. Without a size nothing touches it.
  float halfX = -1, halfZ = -1;
};

/// Written in place: a sub-step does it for every body.
void PlaceShape(const RigidBody& body, PlacedShape& placed);
/// A corner of a polygon's outline.
engine::Vector3 PlaceVertex(const RigidBody& polygon, int32_t vertex);

/// Whether groups and flags let the two touch at all.
bool CanTouch(const RigidBody& a, const RigidBody& b);
bool TestTouch(const RigidBody& a, const PlacedShape& placedA, const RigidBody& b, const PlacedShape& placedB, Touch& touch);

// Measures in space, for whoever asks; contacts happen on the ground.

/// The point is seen from the middle of the box, along its axes.
float GetDistanceWhenIsNormal(const engine::Vector3& boxSize, const engine::Vector3& point);
/// A body's own right, up and forward.
std::array<engine::Vector3, 3> GetDirectionVector(const RigidBody& body);
/// The line in the middle of a capsule, upper end first.
std::array<engine::Vector3, 2> GetSegmentPosition(const RigidBody& capsule);
/// Between the middle lines, with the points that are closest to each other.
float GetDistanceToCapsule(const RigidBody& a, const RigidBody& b, engine::Vector3& closestA, engine::Vector3& closestB);
/// Half of what a box covers of an axis, by the three ways from its middle to its sides.
float LenSegOnSeparateAxis(const engine::Vector3& axis, const std::array<engine::Vector3, 3>& halves);
/// Seen from the middle of the box: where the sphere touches it, and the way out.
bool HitCheckAABBToSphere(const engine::Vector3& center, float radius, const engine::Vector3& boxSize, engine::Vector3& position,
                          engine::Vector3& normal);

}  // namespace Orvane
