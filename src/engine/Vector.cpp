/*
 * Carries out the longer vector, colour, quaternion and matrix arithmetic. Angles enter and leave
 * in degrees and become radians just before a trigonometry call. The quaternion builders give unit
 * quaternions, and identity where the input has no direction; turning a vector and building a
 * matrix from a quaternion rely on that unit length. In a product of quaternions or matrices the
 * right factor acts first. Nothing here keeps state between calls.
 */
#include "engine/Vector.h"

#include "engine/Trigonometry.h"

namespace engine {

namespace {
// The Normalized methods compare it with a length, but FromTo compares it with a squared length,
// where it stands for a length of about 0.003.
constexpr float TINY = 1e-5f;
constexpr float DEGREES = 57.29577951308232f;
constexpr float RADIANS = 0.017453292519943295f;

// A NaN fails both comparisons and comes back unchanged.
float Clamp01(float t) { return t < 0 ? 0 : t > 1 ? 1 : t; }
}  // namespace

Vector2 Vector2::Normalized() const {
  const float length = Length();
  // Testing before the division keeps a zero vector from turning into NaN. {3, 4} has length 5 and
  // gives {0.6, 0.8}.
  return length > TINY ? *this / length : Vector2();
}

Vector3 Vector3::Normalized() const {
  const float length = Length();
  return length > TINY ? *this / length : Vector3();
}

// With 2 and 6 as x of the two ends, t = 0.25 gives 3; t = 1.5 is held to 1 and gives 6.
Vector3 Vector3::Lerp(const Vector3& a, const Vector3& b, float t) { return a + (b - a) * Clamp01(t); }

float Vector3::Angle(const Vector3& a, const Vector3& b) {
  const float lengths = std::sqrt(a.LengthSquared() * b.LengthSquared());
  // The limit is for the product of both lengths, so two vectors of length 1e-6, with a product of
  // 1e-12, still get their angle.
  if (lengths < 1e-15f) return 0;
  const float cosine = Dot(a, b) / lengths;
  // Rounding can push the cosine of parallel vectors just past 1 or -1, where the arc cosine is
  // not defined.
  return trigonometry::Acos(cosine < -1 ? -1 : cosine > 1 ? 1 : cosine) * DEGREES;
}

Color Color::Lerp(const Color& a, const Color& b, float t) {
  t = Clamp01(t);
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

// The result turns by b first and then by this one, so swapping the factors gives another
// rotation.
Quaternion Quaternion::operator*(const Quaternion& b) const {
  return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
          w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
}

// Two cross products do the work of q * v * inverse(q), which holds for a unit quaternion. For 90
// degrees about y, axis is {0, 0.707, 0} and w 0.707: forward {0, 0, 1} gives t = {1.414, 0, 0},
// then {0, 0, 1} + {1, 0, 0} + {0, 0, -1} = {1, 0, 0}, which is right.
Vector3 Quaternion::operator*(const Vector3& v) const {
  const Vector3 axis{x, y, z};
  const Vector3 t = Vector3::Cross(axis, v) * 2.0f;
  return v + t * w + Vector3::Cross(axis, t);
}

Quaternion Quaternion::Normalized() const {
  const float length = std::sqrt(x * x + y * y + z * z + w * w);
  // Falls back to identity and not to zeros, so that the result still works as a rotation.
  if (length < TINY) return {};
  return {x / length, y / length, z / length, w / length};
}

Quaternion Quaternion::Euler(const Vector3& degrees) {
  // Whole turns are nothing, exactly.
  const auto half = [](float angle) { return std::fmod(angle, 360.0f) * RADIANS * 0.5f; };
  // A unit quaternion holds the sine and cosine of half its turn. 450 degrees is first cut to 90
  // and then gives a half angle of about 0.785 radians; the remainder keeps its sign, so -90 stays
  // -90.
  const float hx = half(degrees.x), hy = half(degrees.y), hz = half(degrees.z);
  const Quaternion qx{trigonometry::Sin(hx), 0, 0, trigonometry::Cos(hx)};
  const Quaternion qy{0, trigonometry::Sin(hy), 0, trigonometry::Cos(hy)};
  const Quaternion qz{0, 0, trigonometry::Sin(hz), trigonometry::Cos(hz)};
  // EulerAngles takes apart exactly this order; changing one without the other would break the way
  // there and back.
  return qy * qx * qz;
}

Vector3 Quaternion::EulerAngles() const {
  // One added turn is enough, as the angles passed in reach no further than a turn either way. A
  // tiny negative angle can round up to 360 in the addition, which the second test brings back to
  // 0, and adding 0.0f makes a negative zero positive.
  const auto wrap = [](float degrees) {
    if (degrees < 0) degrees += 360;
    return degrees >= 360 ? degrees - 360 : degrees + 0.0f;
  };
  // The sine of the x angle. For 30 degrees about x alone, x is 0.2588 and w 0.9659, so it is 2 *
  // 0.25 = 0.5.
  const float sine = 2 * (w * x - y * z);
  // Reached within about a quarter of a degree of 90. There y and z turn about the same line, so
  // just their combination can be told, and z is given as 0. It also keeps a sine rounded past 1
  // away from Asin.
  if (sine > 0.99999f || sine < -0.99999f) {  // looking straight up or down: all of the turn goes to y
    const float sign = sine > 0 ? 1.0f : -1.0f;
    return {wrap(90 * sign), wrap(2 * sign * trigonometry::Atan2(-z, w) * DEGREES), 0};
  }
  return {wrap(trigonometry::Asin(sine) * DEGREES),
          wrap(trigonometry::Atan2(2 * (w * y + x * z), 1 - 2 * (x * x + y * y)) * DEGREES),
          wrap(trigonometry::Atan2(2 * (w * z + x * y), 1 - 2 * (x * x + z * z)) * DEGREES)};
}

// The axis may have any length; one too short to have a direction gives identity. Unlike Euler,
// whole turns are not taken off, so 360 degrees ends near w = -1: the same orientation with the
// opposite sign.
Quaternion Quaternion::AngleAxis(float degrees, const Vector3& axis) {
  const Vector3 n = axis.Normalized();
  if (n == Vector3()) return {};
  const float half = degrees * RADIANS * 0.5f, s = trigonometry::Sin(half);
  return {n.x * s, n.y * s, n.z * s, trigonometry::Cos(half)};
}

Quaternion Quaternion::FromTo(const Vector3& from, const Vector3& to) {
  const Vector3 a = from.Normalized(), b = to.Normalized();
  const float cosine = Vector3::Dot(a, b);
  if (cosine > 0.999999f) return {};
  // For opposite directions the cross product vanishes and 1 + cosine is 0, so no axis is left to
  // read. Any axis at right angles to a will do; when a lies along x, the product with Right
  // vanishes too and Up takes its place.
  if (cosine < -0.999999f) {
    Vector3 axis = Vector3::Cross(Vector3::Right(), a);
    if (axis.LengthSquared() < TINY) axis = Vector3::Cross(Vector3::Up(), a);
    return AngleAxis(180, axis);
  }
  const Vector3 c = Vector3::Cross(a, b);
  // Adding 1 to the cosine halves the angle without trigonometry. At 90 degrees the cross product
  // has length 1 and w is 1; normalised, both are 0.707, the sine and cosine of 45 degrees. A zero
  // input leaves {0, 0, 0, 1}, identity.
  return Quaternion{c.x, c.y, c.z, 1 + cosine}.Normalized();
}

// Builds three axes at right angles, the columns of a rotation matrix, and reads the quaternion
// from them. Forward is met exactly, `up` just as nearly as forward allows.
Quaternion Quaternion::LookRotation(const Vector3& forward, const Vector3& up) {
  const Vector3 f = forward.Normalized();
  if (f == Vector3()) return {};
  Vector3 r = Vector3::Cross(up, f).Normalized();
  // `up` was zero or parallel to the view. The test on f.y picks a substitute that cannot be
  // parallel to f as well.
  if (r == Vector3()) r = Vector3::Cross(std::abs(f.y) > 0.9f ? Vector3::Forward() : Vector3::Up(), f).Normalized();
  const Vector3 u = Vector3::Cross(f, r);
  // The trace equals 4 * w * w - 1. Each of the four cases below divides by s, four times a
  // component that is at least one half, so no division comes near zero. Axes without any turn
  // give trace 3, s = 4 and w = 1.
  const float trace = r.x + u.y + f.z;
  if (trace > 0) {
    const float s = std::sqrt(trace + 1) * 2;
    return {(u.z - f.y) / s, (f.x - r.z) / s, (r.y - u.x) / s, 0.25f * s};
  }
  // With w small, the largest diagonal entry tells which of x, y and z is largest. Half a turn
  // about x has the diagonal 1, -1, -1, so s = 4 and x = 1.
  if (r.x > u.y && r.x > f.z) {
    const float s = std::sqrt(1 + r.x - u.y - f.z) * 2;
    return {0.25f * s, (u.x + r.y) / s, (f.x + r.z) / s, (u.z - f.y) / s};
  }
  if (u.y > f.z) {
    const float s = std::sqrt(1 + u.y - r.x - f.z) * 2;
    return {(u.x + r.y) / s, 0.25f * s, (f.y + u.z) / s, (f.x - r.z) / s};
  }
  const float s = std::sqrt(1 + f.z - r.x - u.y) * 2;
  return {(f.x + r.z) / s, (f.y + u.z) / s, 0.25f * s, (r.y - u.x) / s};
}

// A quaternion and its negative are the same orientation; dropping the sign of the product treats
// them alike and keeps the result within 0 to 180.
float Quaternion::Angle(const Quaternion& a, const Quaternion& b) {
  const float cosine = std::abs(a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w);
  // Anything closer than about 0.16 degrees counts as equal, which also covers products rounded
  // past 1.
  return cosine > 0.999999f ? 0 : trigonometry::Acos(cosine) * 2 * DEGREES;
}

// Each column of the result is this matrix applied to that column of b, so b acts first on a
// vector.
Matrix4 Matrix4::operator*(const Matrix4& b) const {
  Matrix4 result;
  for (int column = 0; column < 4; column++)
    for (int row = 0; row < 4; row++)
      result.m[column * 4 + row] = m[row] * b.m[column * 4] + m[4 + row] * b.m[column * 4 + 1] +
                                   m[8 + row] * b.m[column * 4 + 2] + m[12 + row] * b.m[column * 4 + 3];
  return result;
}

Vector4 Matrix4::operator*(const Vector4& v) const {
  return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
          m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
}

Vector3 Matrix4::ProjectPoint(const Vector3& p) const {
  const Vector4 v = *this * Vector4{p.x, p.y, p.z, 1};
  // Under a matrix from Perspective w is the depth z, so a point level with the eye has w = 0 and
  // comes back undivided.
  return v.w == 0 ? Vector3{v.x, v.y, v.z} : Vector3{v.x / v.w, v.y / v.w, v.z / v.w};
}

Matrix4 Matrix4::Inverse() const {
  // The 2 x 2 minors of the upper and the lower half.
  const float s0 = at(0, 0) * at(1, 1) - at(1, 0) * at(0, 1), s1 = at(0, 0) * at(1, 2) - at(1, 0) * at(0, 2);
  const float s2 = at(0, 0) * at(1, 3) - at(1, 0) * at(0, 3), s3 = at(0, 1) * at(1, 2) - at(1, 1) * at(0, 2);
  const float s4 = at(0, 1) * at(1, 3) - at(1, 1) * at(0, 3), s5 = at(0, 2) * at(1, 3) - at(1, 2) * at(0, 3);
  const float c5 = at(2, 2) * at(3, 3) - at(3, 2) * at(2, 3), c4 = at(2, 1) * at(3, 3) - at(3, 1) * at(2, 3);
  const float c3 = at(2, 1) * at(3, 2) - at(3, 1) * at(2, 2), c2 = at(2, 0) * at(3, 3) - at(3, 0) * at(2, 3);
  const float c1 = at(2, 0) * at(3, 2) - at(3, 0) * at(2, 2), c0 = at(2, 0) * at(3, 1) - at(3, 0) * at(2, 1);
  // Each minor of the upper two rows meets the one of the lower two rows that uses the other two
  // columns. The same twelve minors then serve all sixteen entries below.
  const float determinant = s0 * c5 - s1 * c4 + s2 * c3 + s3 * c2 - s4 * c1 + s5 * c0;
  // Just an exact zero counts as having no inverse, as when Trs is given a scale of 0 on one axis.
  if (determinant == 0) return {};
  const float d = 1 / determinant;
  Matrix4 r;
  r.at(0, 0) = (at(1, 1) * c5 - at(1, 2) * c4 + at(1, 3) * c3) * d;
  r.at(0, 1) = (-at(0, 1) * c5 + at(0, 2) * c4 - at(0, 3) * c3) * d;
  r.at(0, 2) = (at(3, 1) * s5 - at(3, 2) * s4 + at(3, 3) * s3) * d;
  r.at(0, 3) = (-at(2, 1) * s5 + at(2, 2) * s4 - at(2, 3) * s3) * d;
  r.at(1, 0) = (-at(1, 0) * c5 + at(1, 2) * c2 - at(1, 3) * c1) * d;
  r.at(1, 1) = (at(0, 0) * c5 - at(0, 2) * c2 + at(0, 3) * c1) * d;
  r.at(1, 2) = (-at(3, 0) * s5 + at(3, 2) * s2 - at(3, 3) * s1) * d;
  r.at(1, 3) = (at(2, 0) * s5 - at(2, 2) * s2 + at(2, 3) * s1) * d;
  r.at(2, 0) = (at(1, 0) * c4 - at(1, 1) * c2 + at(1, 3) * c0) * d;
  r.at(2, 1) = (-at(0, 0) * c4 + at(0, 1) * c2 - at(0, 3) * c0) * d;
  r.at(2, 2) = (at(3, 0) * s4 - at(3, 1) * s2 + at(3, 3) * s0) * d;
  r.at(2, 3) = (-at(2, 0) * s4 + at(2, 1) * s2 - at(2, 3) * s0) * d;
  r.at(3, 0) = (-at(1, 0) * c3 + at(1, 1) * c1 - at(1, 2) * c0) * d;
  r.at(3, 1) = (at(0, 0) * c3 - at(0, 1) * c1 + at(0, 2) * c0) * d;
  r.at(3, 2) = (-at(3, 0) * s3 + at(3, 1) * s1 - at(3, 2) * s0) * d;
  r.at(3, 3) = (at(2, 0) * s3 - at(2, 1) * s1 + at(2, 2) * s0) * d;
  return r;
}

// Scales first, then turns, then moves. Each column of the rotation is multiplied by the scale of
// its own axis; the bottom row stays 0, 0, 0, 1 from the default matrix. The quaternion must have
// unit length.
Matrix4 Matrix4::Trs(const Vector3& position, const Quaternion& q, const Vector3& scale) {
  const float xx = q.x * q.x, yy = q.y * q.y, zz = q.z * q.z, xy = q.x * q.y, xz = q.x * q.z, yz = q.y * q.z;
  const float wx = q.w * q.x, wy = q.w * q.y, wz = q.w * q.z;
  Matrix4 r;
  r.m[0] = (1 - 2 * (yy + zz)) * scale.x, r.m[1] = 2 * (xy + wz) * scale.x, r.m[2] = 2 * (xz - wy) * scale.x;
  r.m[4] = 2 * (xy - wz) * scale.y, r.m[5] = (1 - 2 * (xx + zz)) * scale.y, r.m[6] = 2 * (yz + wx) * scale.y;
  r.m[8] = 2 * (xz + wy) * scale.z, r.m[9] = 2 * (yz - wx) * scale.z, r.m[10] = (1 - 2 * (xx + yy)) * scale.z;
  r.m[12] = position.x, r.m[13] = position.y, r.m[14] = position.z;
  return r;
}

Matrix4 Matrix4::Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane) {
  // The cotangent of half the angle: at 90 degrees it is 1, so a point as high as it is far away
  // lands on the upper edge.
  const float scale = 1 / trigonometry::Tan(verticalDegrees * RADIANS * 0.5f);
  Matrix4 r;
  r.m[0] = scale / aspect;
  r.m[5] = scale;
  // The eye looks along +z; clip space keeps -1 at the near and 1 at the far plane.
  r.m[10] = (farPlane + nearPlane) / (farPlane - nearPlane);
  // Puts z into w, so that the division in ProjectPoint shrinks what is far away. The 1 that the
  // default matrix has at m[15] must go for that.
  r.m[11] = 1;
  // With planes at 1 and 3, m[10] is 2 and m[14] is -3: z = 1 gives (2 - 3) / 1 = -1 and z = 3
  // gives (6 - 3) / 3 = 1. Equal planes would divide by zero.
  r.m[14] = -2 * farPlane * nearPlane / (farPlane - nearPlane);
  r.m[15] = 0;
  return r;
}

// Maps the box to -1..1 on each axis and leaves w at 1, so size does not change with depth. From
// left 0 to right 640, m[0] is 2 / 640 and m[12] is -1, which takes 0 to -1 and 640 to 1. Opposite
// sides must differ.
Matrix4 Matrix4::Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane) {
  Matrix4 r;
  r.m[0] = 2 / (right - left), r.m[5] = 2 / (top - bottom), r.m[10] = 2 / (farPlane - nearPlane);
  r.m[12] = -(right + left) / (right - left), r.m[13] = -(top + bottom) / (top - bottom);
  r.m[14] = -(farPlane + nearPlane) / (farPlane - nearPlane);
  return r;
}

}  // namespace engine
