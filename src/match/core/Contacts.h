#pragma once

#include "match/core/Physics.h"

namespace Orvane {

/// How two bodies touch, as the first one sees it.
struct Touch {
  /// Where the first body is pushed; polygons give it any length.
  engine::Vector3 normal;
  float biteDistance = 0;
  /// Of either body.
  engine::Vector3 position, opponentPosition;
};

/// A shape where its body has put it.
struct PlacedShape {
  CollisionShapeKind kind = CollisionShapeKind::None;
  engine::Vector3 position;
  /// From the centre to the sides, along the axes. Without a size nothing touches it.
  float halfX = -1, halfZ = -1;
};

PlacedShape PlaceShape(const RigidBody& body);
/// A corner of a polygon's outline.
engine::Vector3 PlaceVertex(const RigidBody& polygon, int32_t vertex);

/// Whether groups and flags let the two touch at all.
bool CanTouch(const RigidBody& a, const RigidBody& b);
bool TestTouch(const RigidBody& a, const PlacedShape& placedA, const RigidBody& b, const PlacedShape& placedB, Touch& touch);

}  // namespace Orvane
