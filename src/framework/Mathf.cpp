/*
 * Sums for angles, distances, closest points and hit tests, all without state. The closest-point
 * methods build on each other: the line serves the segment, and the segment serves the pair of
 * segments, so a change in the first reaches them all. The flat tests work on x and y for
 * `Vector2` and on x and z for `Vector3`.
 */
#include "framework/Mathf.h"

#include <cmath>

#include "engine/Trigonometry.h"
#include "engine/Wrap.h"

namespace Orvane {

using namespace engine;

// Multiplies before it divides; using `Deg2Rad` instead could change the last bit of the result.
float Mathf::Sin(float degrees) { return trigonometry::Sin(PI * degrees / 180); }
float Mathf::Cos(float degrees) { return trigonometry::Cos(PI * degrees / 180); }
float Mathf::Tan(float degrees) { return trigonometry::Tan(PI * degrees / 180); }
float Mathf::Asin(float x) { return trigonometry::Asin(x); }
float Mathf::Acos(float x) { return trigonometry::Acos(x); }
float Mathf::Atan(float x) { return trigonometry::Atan(x); }
float Mathf::Atan2(float y, float x) { return trigonometry::Atan2(y, x); }
float Mathf::Pow(float x, float y) { return trigonometry::Pow(x, y); }
float Mathf::Sqrt(float x) { return std::sqrt(x); }
float Mathf::Exp(float x) { return trigonometry::Exp(x); }
float Mathf::Log10(float x) { return trigonometry::Log10(x); }

// Moves the value by a half away from zero first, so 2.5 goes to 3 and -2.5 to -3.
int32_t Mathf::RoundToInt(float v) { return Wrap::To(v < 0 ? v - 0.5f : v + 0.5f); }
float Mathf::Ceil(float v) { return std::ceil(v); }
float Mathf::Floor(float v) { return std::floor(v); }
int32_t Mathf::CeilToInt(float v) { return Wrap::To(std::ceil(v)); }
int32_t Mathf::FloorToInt(float v) { return Wrap::To(std::floor(v)); }

float Mathf::CalcAngle(float ax, float ay, float bx, float by) {
  const float angle = Atan2(by - ay, bx - ax) * Rad2Deg;
  // `Atan2` answers from -180 to 180 degrees, so straight down comes as -90 and leaves as 270.
  return angle < 0 ? angle + 360 : angle;
}

float Mathf::AdjustAngle(float angle) {
  // `fmod` keeps the sign of the angle: -30 stays -30 and needs the turn below to become 330,
  // while 750 becomes 30.
  angle = std::fmod(angle, 360.0f);
  return angle < 0 ? angle + 360 : angle;
}

float Mathf::CalcAngleDistance(float angle1, float angle2) {
  const float difference = angle1 - angle2;
  // Brings the difference into 0 to 360 first. For 10 and 350 it is -340, which becomes 20; for
  // 350 and 10 it is 340, which the next line turns into -20.
  const float d = difference - std::floor(difference / 360) * 360;
  return d > 180 ? d - 360 : d;
}

float Mathf::CalcDistance(float ax, float ay, float bx, float by) {
  return std::sqrt((bx - ax) * (bx - ax) + (by - ay) * (by - ay));
}

float Mathf::GetSegmentLength(const Vector3& startPoint, const Vector3& endPoint) {
  return (endPoint - startPoint).Length();
}

// Only the direction of `vector` counts, not its length. The result may lie before `startPoint` or
// beyond the tip of `vector`.
Vector3 Mathf::GetNearestPointOnLine(const Vector3& startPoint, const Vector3& vector, const Vector3& point) {
  const Vector3 u = vector.Normalized();
  return startPoint + u * Vector3::Dot(point - startPoint, u);
}

float Mathf::GetDistanceToPointFromLine(const Vector3& startPoint, const Vector3& vector, const Vector3& point) {
  const Vector3 u = vector.Normalized(), v = point - startPoint;
  // With a unit direction the length of the cross product is the distance from the line. A zero
  // direction leaves just the start point to measure from.
  return u == Vector3() ? v.Length() : Vector3::Cross(v, u).Length();
}

Vector3 Mathf::GetNearestPointOnSegment(const Vector3& startPoint, const Vector3& endPoint, const Vector3& point) {
  const Vector3 q = GetNearestPointOnLine(startPoint, endPoint - startPoint, point);
  // Takes the ends in either order. The foot on the endless line counts only when it lies between
  // them on all three axes; otherwise the nearer end is the answer.
  const auto between = [](float a, float b, float v) { return a < b ? a <= v && v <= b : b <= v && v <= a; };
  if (between(startPoint.x, endPoint.x, q.x) && between(startPoint.y, endPoint.y, q.y) &&
      between(startPoint.z, endPoint.z, q.z)) {
    return q;
  }
  return (startPoint - point).Length() < (endPoint - point).Length() ? startPoint : endPoint;
}

float Mathf::GetDistanceFromPlaneToPoint(const Vector3& normal, const Vector3& pPoint, const Vector3& nPoint) {
  return Abs(Vector3::Dot(pPoint - nPoint, normal.Normalized()));
}

float Mathf::GetDistanceFromSegmentToSegment(const Vector3& startPoint1, const Vector3& endPoint1,
                                             const Vector3& startPoint2, const Vector3& endPoint2, Vector3& out1,
                                             Vector3& out2) {
  const bool isPoint1 = GetSegmentLength(startPoint1, endPoint1) == 0;
  const bool isPoint2 = GetSegmentLength(startPoint2, endPoint2) == 0;
  // Callers may pass the ends themselves to take the results.
  const Vector3 start1 = startPoint1, end1 = endPoint1, start2 = startPoint2, end2 = endPoint2;
  float best = Infinity;
  // `out1` takes the tested end and `out2` the point on the other segment, so `out1` may lie on
  // either of the two. Of equal distances the first one tried stays.
  const auto tryEnd = [&](const Vector3& end, const Vector3& otherStart, const Vector3& otherEnd) {
    const Vector3 nearest = GetNearestPointOnSegment(otherStart, otherEnd, end);
    const float distance = GetSegmentLength(end, nearest);
    if (distance >= best) return;
    best = distance, out1 = end, out2 = nearest;
  };
  // Two real segments need all four ends. If only the second is a point, it is tested against the
  // first segment; if the first is a point, its start alone is tested.
  if (isPoint1 || !isPoint2) tryEnd(start1, start2, end2);
  if (!isPoint1 && !isPoint2) tryEnd(end1, start2, end2);
  if (!isPoint1) tryEnd(start2, start1, end1);
  if (!isPoint1 && !isPoint2) tryEnd(end2, start1, end1);
  return best;
}

float Mathf::GetDistanceFromLineToLine(const Vector3& point1, const Vector3& direction1, const Vector3& point2,
                                       const Vector3& direction2, Vector3& out1, Vector3& out2, bool& outPoint,
                                       bool needPoint) {
  const Vector3 n = Vector3::Cross(direction1, direction2);
  const float length = n.Length();
  // Parallel lines are equally far apart everywhere, so `point1` is measured against the second
  // line. `outPoint` is not written here, so the caller must set it to false beforehand.
  if (length == 0) {
    const float distance = GetDistanceToPointFromLine(point2, direction2, point1);
    const Vector3 nearest = GetNearestPointOnLine(point2, direction2, point1);
    out1 = point1;
    out2 = nearest;
    return distance;
  }
  const Vector3 r = point2 - point1;
  // The part of `r` along the common normal is the distance; its sign is dropped at the end.
  const float distance = Vector3::Dot(r, n / length);
  if (needPoint) {
    const Vector3 u1 = direction1.Normalized(), u2 = direction2.Normalized();
    const float d1 = Vector3::Dot(r, u1), d2 = Vector3::Dot(r, u2), c = Vector3::Dot(u1, u2);
    // Rounding can bring the cosine of nearly parallel directions to 1, and the divisions below
    // would then be by 0.
    if (Abs(c) < 1) {
      // For lines along x through the origin and along y through (2, 3, 5), c is 0, d1 is 2 and d2
      // is 3. The points become (2, 0, 0) and (2, 0, 5).
      const Vector3 nearest1 = point1 + u1 * ((d1 - d2 * c) / (1 - c * c));
      const Vector3 nearest2 = point2 + u2 * ((d2 - d1 * c) / (c * c - 1));
      out1 = nearest1;
      out2 = nearest2;
      outPoint = true;
    }
  }
  return Abs(distance);
}

namespace {

struct Sides {
  explicit Sides(const Mathf::Rect& r)
      : left(r.position.x - r.width / 2),
        right(left + r.width),
        bottom(r.position.y - r.height / 2),
        top(bottom + r.height) {}
  // Members are initialised in this order, and `right` is derived from `left` and `top` from
  // `bottom`, so the order must stay.
  float left, right, bottom, top;
};

}  // namespace

// Rectangles that merely touch count as a hit, unlike two circles that touch.
bool Mathf::HitTest(const Rect& r1, const Rect& r2) {
  const Sides a(r1), b(r2);
  return !(b.right < a.left || a.right < b.left || a.top < b.bottom || a.bottom > b.top);
}

bool Mathf::HitTest(const Circle& c1, const Circle& c2) {
  const Vector2 d = c2.position - c1.position;
  const float reach = c1.radius + c2.radius;
  return Vector2::Dot(d, d) < reach * reach;
}

bool Mathf::HitTest(const Rect& rect, const Circle& circle) {
  const Sides s(rect);
  const float x = circle.position.x, y = circle.position.y;
  const float r = circle.radius;
  // The rectangle is widened by the radius, first upwards and downwards, then sideways. What
  // remains are the rounded corners, where the centre must be nearer than the radius.
  if (s.left <= x && x <= s.right && s.bottom - r <= y && y <= s.top + r) return true;
  if (s.left - r <= x && x <= s.right + r && s.bottom <= y && y <= s.top) return true;
  const auto reaches = [&](float cornerX, float cornerY) {
    return (cornerX - x) * (cornerX - x) + (cornerY - y) * (cornerY - y) < r * r;
  };
  return reaches(s.left, s.bottom) || reaches(s.right, s.bottom) || reaches(s.right, s.top) || reaches(s.left, s.top);
}

Vector3 Mathf::CalcIntersectionLineAndLine(const Vector3& p1, const Vector3& p2, const Vector3& p3, const Vector3& p4) {
  const float x1 = p2.x - p1.x, z1 = p2.z - p1.z, x2 = p4.x - p3.x, z2 = p4.z - p3.z;
  const float denominator = x1 * z2 - z1 * x2;
  if (denominator == 0) return {};
  const float x = p3.x - p1.x, z = p3.z - p1.z;
  // `t` and `s` are the shares of the way along the first and second segment; both must lie from 0
  // to 1, ends included. For (0, 0) to (4, 4) and (0, 4) to (4, 0) both are 0.5, which gives (2,
  // 0, 2).
  const float t = (x * z2 - z * x2) / denominator;
  const float s = (z1 * x - x1 * z) / denominator;
  if (t < 0 || t > 1 || s < 0 || s > 1) return {};
  return {p1.x + x1 * t, 0, p1.z + z1 * t};
}

bool Mathf::IsInRangeByCircle(const Vector3& centerPosition1, float radius1, const Vector3& centerPosition2, float radius2) {
  const float x = centerPosition2.x - centerPosition1.x, z = centerPosition2.z - centerPosition1.z, reach = radius1 + radius2;
  // Compares squares to spare the root. Circles that just touch are not in range.
  return x * x + z * z < reach * reach;
}

std::optional<std::array<Vector2, 2>> Mathf::GetIntersectionOfLineAndCircle(Vector2 lineStartPosition, Vector2 lineEndPosition,
                                                                            Vector2 centerPosition, float radius) {
  const Vector2 p = lineStartPosition - centerPosition, q = lineEndPosition - centerPosition;
  // With the circle's centre as origin, the line is a * x + b * y = d. For (-5, 3) to (5, 3) and
  // radius 5, `rest` is 2500 - 900 = 1600 and `s` is 40, which gives (4, 3) and (-4, 3).
  const float a = q.y - p.y, b = p.x - q.x, d = a * p.x + b * p.y, n = a * a + b * b;
  const float rest = radius * radius * n - d * d;
  // A negative `rest` means the line misses the circle; `n` is 0 when both line points coincide
  // and give no direction.
  if (rest < 0 || n == 0) return std::nullopt;
  const float s = Sqrt(rest);
  return std::array{Vector2((a * d - b * s) / n, (b * d + a * s) / n) + centerPosition,
                    Vector2((a * d + b * s) / n, (b * d - a * s) / n) + centerPosition};
}

}  // namespace Orvane
