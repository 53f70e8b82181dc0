#pragma once

#include <array>
#include <cstdint>
#include <limits>
#include <optional>
#include <type_traits>

#include "engine/Vector.h"

namespace Orvane {

/// The sums that every part of the game takes from here, so that they round alike everywhere. Angles are degrees where
/// the name does not say otherwise, distances world units.
struct Mathf {
  using Vector2 = engine::Vector2;
  using Vector3 = engine::Vector3;

  static constexpr float PI = 3.1415927f;
  static constexpr float Deg2Rad = 0.017453292f;
  static constexpr float Rad2Deg = 57.29578f;
  static constexpr float Infinity = std::numeric_limits<float>::infinity();
  static constexpr float Epsilon = std::numeric_limits<float>::denorm_min();

  /// Told by its centre and its full size.
  struct Rect {
    Vector2 position;
    float width = 0, height = 0;
  };
  struct Circle {
    Vector2 position;
    float radius = 0;
  };

  static float Sin(float degrees);
  static float Cos(float degrees);
  static float Tan(float degrees);
  // These answer radians.
  static float Asin(float x);
  static float Acos(float x);
  static float Atan(float x);
  static float Atan2(float y, float x);
  static float Pow(float x, float y);
  static float Sqrt(float x);
  static float Exp(float x);
  static float Log10(float x);

  /// The most negative value stays itself.
  static constexpr int32_t Abs(int32_t v) { return v < 0 ? static_cast<int32_t>(0u - static_cast<uint32_t>(v)) : v; }
  static constexpr int64_t Abs(int64_t v) { return v < 0 ? static_cast<int64_t>(uint64_t{0} - static_cast<uint64_t>(v)) : v; }
  static constexpr float Abs(float v) { return v >= 0 ? v : -v; }
  /// The minimum wins when the borders are crossed.
  template <class T, class U, class V>
  static constexpr auto Clamp(T value, U min, V max) {
    const std::common_type_t<T, U, V> v = value >= max ? max : value;
    return min >= v ? min : v;
  }
  static constexpr float Min(float a, float b) { return a < b ? a : b; }
  static constexpr float Max(float a, float b) { return a > b ? a : b; }
  static constexpr float Lerp(float from, float to, float t) { return from + (to - from) * Clamp(t, 0, 1); }
  /// Halves round away from zero.
  static float Round(float v) { return static_cast<float>(RoundToInt(v)); }
  static int32_t RoundToInt(float v);
  static float Ceil(float v);
  static float Floor(float v);
  static int32_t CeilToInt(float v);
  static int32_t FloorToInt(float v);
  /// Decimal digits without the sign; 0 has one.
  static constexpr int32_t GetDigitNumber(int64_t v) {
    int32_t digits = 1;
    while (v /= 10) ++digits;
    return digits;
  }
  static constexpr float ByteToMByte(int64_t bytes) { return static_cast<float>(bytes) * (1.0f / 1024) * (1.0f / 1024); }

  /// The direction from a to b: 0 along +x, 90 along +y, below 360.
  static float CalcAngle(float ax, float ay, float bx, float by);
  static float CalcAngle(Vector2 a, Vector2 b) { return CalcAngle(a.x, a.y, b.x, b.y); }
  /// Turns the angle into the same one from 0 up to 360.
  static float AdjustAngle(float angle);
  /// The signed way from the second angle to the first, above -180 up to 180.
  static float CalcAngleDistance(float angle1, float angle2);
  /// How far a ball turns that rolls so far.
  static float GetAngleByBallMove(float distance, float radius) { return distance * 360 / (radius * 6.2831855f); }

  static float CalcDistance(float ax, float ay, float bx, float by);
  static float CalcDistance(Vector2 a, Vector2 b) { return CalcDistance(a.x, a.y, b.x, b.y); }

  static float GetSegmentLength(const Vector3& startPoint, const Vector3& endPoint);
  static Vector3 GetNearestPointOnLine(const Vector3& startPoint, const Vector3& vector, const Vector3& point);
  static float GetDistanceToPointFromLine(const Vector3& startPoint, const Vector3& vector, const Vector3& point);
  static Vector3 GetNearestPointOnSegment(const Vector3& startPoint, const Vector3& endPoint, const Vector3& point);
  /// How far one point lies from the plane through the other.
  static float GetDistanceFromPlaneToPoint(const Vector3& normal, const Vector3& pPoint, const Vector3& nPoint);
  /// The smallest distance of an end from the other segment, and the two points that have it. Crossing segments do not
  /// count as touching.
  static float GetDistanceFromSegmentToSegment(const Vector3& startPoint1, const Vector3& endPoint1,
                                               const Vector3& startPoint2, const Vector3& endPoint2, Vector3& out1,
                                               Vector3& out2);
  /// `outPoint` becomes true when the lines have one closest pair of points and it was asked for.
  static float GetDistanceFromLineToLine(const Vector3& point1, const Vector3& direction1, const Vector3& point2,
                                         const Vector3& direction2, Vector3& out1, Vector3& out2, bool& outPoint,
                                         bool needPoint);

  static bool HitTest(const Rect& r1, const Rect& r2);
  static bool HitTest(const Circle& c1, const Circle& c2);
  static bool HitTest(const Rect& rect, const Circle& circle);

  /// Where two segments cross on the ground (x and z); zero when they do not.
  static Vector3 CalcIntersectionLineAndLine(const Vector3& line1StartPosition, const Vector3& line1EndPosition,
                                             const Vector3& line2StartPosition, const Vector3& line2EndPosition);

  // On the ground; heights do not count.
  static bool IsInRangeByPoint(const Vector3& centerPosition, float radius, const Vector3& pointPosition) {
    return IsInRangeByCircle(centerPosition, radius, pointPosition, 0);
  }
  static bool IsInRangeByCircle(const Vector3& centerPosition1, float radius1, const Vector3& centerPosition2, float radius2);
  /// The line is endless. One that touches the circle gives the same point twice.
  static std::optional<std::array<Vector2, 2>> GetIntersectionOfLineAndCircle(Vector2 lineStartPosition, Vector2 lineEndPosition,
                                                                              Vector2 centerPosition, float radius);
};

}  // namespace Orvane
