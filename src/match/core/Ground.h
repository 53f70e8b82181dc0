#pragma once

#include "engine/Vector.h"
#include "engine/Wrap.h"
#include "framework/Mathf.h"

namespace Orvane {

/// Measures along the ground: heights do not count. Angles are 0 along +z and 90 along +x.
namespace Ground {

inline float Distance(const engine::Vector3& a, const engine::Vector3& b) { return Mathf::CalcDistance(a.x, a.z, b.x, b.z); }
inline float Angle(const engine::Vector3& from, const engine::Vector3& to) {
  return Mathf::CalcAngle(from.z, from.x, to.z, to.x);
}
inline engine::Vector3 Way(float angle, float length) {
  return {length * Mathf::Sin(angle), 0, length * Mathf::Cos(angle)};
}
/// So far from there, at that height.
inline engine::Vector3 Point(const engine::Vector3& from, float angle, float distance, float height) {
  return {from.x + distance * Mathf::Sin(angle), height, from.z + distance * Mathf::Cos(angle)};
}

// Both devices of a network battle keep pass distances as whole thousandths.
inline constexpr float FIXED_DISTANCE_SCALE = 1000;
inline int32_t ToThousandths(float distance) { return engine::Wrap::To(distance * FIXED_DISTANCE_SCALE); }
inline float FromThousandths(int32_t distance) { return static_cast<float>(distance) / FIXED_DISTANCE_SCALE; }

}  // namespace Ground

}  // namespace Orvane
