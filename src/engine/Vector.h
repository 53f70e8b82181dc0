/*
 * Defines the plain value types with which the engine does its geometry and colours. Short
 * arithmetic stands inline, while what needs trigonometry or many steps is just declared.
 * Quaternions turn vectors and combine with each other; Trs joins such a turn with a position and
 * a scale in one matrix, and the projections carry points on to clip space. The types own nothing,
 * so copies are independent of each other. Comparison is exact, component by component, without a
 * tolerance.
 */
#pragma once

#include <cmath>
#include <cstdint>

namespace engine {

/// The world is left-handed: +x right, +y up, +z forward. Vectors are zero by default, and a tiny one normalises to zero.
struct Vector2 {
  float x = 0, y = 0;

  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : x(x), y(y) {}
  constexpr Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
  constexpr Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator*(float s) const { return {x * s, y * s}; }
  // Zero is not caught here: it gives infinities or NaN, which is why Normalized looks at the
  // length first.
  constexpr Vector2 operator/(float s) const { return {x / s, y / s}; }
  constexpr Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  constexpr Vector2& operator-=(Vector2 b) { return *this = *this - b; }
  constexpr Vector2& operator*=(float s) { return *this = *this * s; }
  // Values that differ by rounding are unequal, and so is a NaN to itself; 0 and -0 are equal.
  constexpr bool operator==(const Vector2&) const = default;
  float Length() const { return std::sqrt(x * x + y * y); }
  Vector2 Normalized() const;
  static constexpr float Dot(Vector2 a, Vector2 b) { return a.x * b.x + a.y * b.y; }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z = 0) : x(x), y(y), z(z) {}
  // Implicit, so a Vector2 fits wherever a Vector3 is expected, with z = 0. The way back is
  // explicit because it drops z.
  constexpr Vector3(Vector2 v) : x(v.x), y(v.y) {}
  constexpr explicit operator Vector2() const { return {x, y}; }
  constexpr Vector3 operator+(const Vector3& b) const { return {x + b.x, y + b.y, z + b.z}; }
  constexpr Vector3 operator-(const Vector3& b) const { return {x - b.x, y - b.y, z - b.z}; }
  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator*(float s) const { return {x * s, y * s, z * s}; }
  constexpr Vector3 operator/(float s) const { return {x / s, y / s, z / s}; }
  constexpr Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
  constexpr Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
  constexpr Vector3& operator*=(float s) { return *this = *this * s; }
  constexpr bool operator==(const Vector3&) const = default;
  // Saves the square root where lengths are just compared: {1, 2, 2} gives 9, and Length gives 3.
  constexpr float LengthSquared() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(LengthSquared()); }
  Vector3 Normalized() const;

  /// Component by component.
  static constexpr Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
  static constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
  // Right x Up is Forward and Up x Forward is Right; swapping the arguments flips the sign.
  // Parallel vectors give zero, which FromTo and LookRotation have to provide for.
  static constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
  }
  static float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
  /// `t` is held to 0..1.
  static Vector3 Lerp(const Vector3& a, const Vector3& b, float t);
  /// Degrees between the directions, 0 to 180.
  static float Angle(const Vector3& a, const Vector3& b);

  static constexpr Vector3 Zero() { return {}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
};
// Lets the number stand on the left as well.
constexpr Vector3 operator*(float s, const Vector3& v) { return v * s; }

// Under a Matrix4 the last component decides about the translation: 1 for a point that is moved, 0
// for a direction that is not.
struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;

  constexpr bool operator==(const Vector4&) const = default;
};

/// Colours of the engine are floats, 0 to 1.
struct Color {
  // Opaque white by default, which leaves another colour as it is when the two are multiplied.
  float r = 1, g = 1, b = 1, a = 1;

  constexpr bool operator==(const Color&) const = default;
  constexpr Color operator*(const Color& c) const { return {r * c.r, g * c.g, b * c.b, a * c.a}; }
  // Alpha is scaled along with the rest. None of these operators holds its result to 0..1.
  constexpr Color operator*(float s) const { return {r * s, g * s, b * s, a * s}; }
  constexpr Color operator+(const Color& c) const { return {r + c.r, g + c.g, b + c.b, a + c.a}; }
  static Color Lerp(const Color& a, const Color& b, float t);
  static constexpr Color Clear() { return {0, 0, 0, 0}; }
  static constexpr Color Black() { return {0, 0, 0, 1}; }
};

/// Bottom left corner and size.
struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr bool operator==(const Rect&) const = default;
  constexpr float xMax() const { return x + width; }
  constexpr float yMax() const { return y + height; }
  constexpr Vector2 center() const { return {x + width * 0.5f, y + height * 0.5f}; }
  // The lower edges belong to the rectangle and the upper ones do not, so two that touch never
  // share a point. With x = 10 and width = 5, 10 is inside and 15 is not; a width of 0 contains
  // nothing.
  constexpr bool Contains(Vector2 p) const { return p.x >= x && p.x < xMax() && p.y >= y && p.y < yMax(); }
};

struct Ray {
  Vector3 origin, direction;

  // Counts in lengths of `direction`, so it is a true distance just for a unit vector: with {0, 0,
  // 2} a distance of 3 ends 6 ahead.
  Vector3 GetPoint(float distance) const { return origin + direction * distance; }
};

// x, y and z hold the axis times the sine of half the turn, w its cosine. Turning a vector expects
// unit length, and products do not restore it: Normalized removes the rounding that gathers over
// many of them.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  // The same orientation with all signs flipped compares unequal; Angle treats the two as one.
  constexpr bool operator==(const Quaternion&) const = default;
  Quaternion operator*(const Quaternion& b) const;
  Vector3 operator*(const Vector3& v) const;
  // Flipping the axis undoes the turn for a unit quaternion; no division by the length is made for
  // others.
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }
  Quaternion Normalized() const;

  /// Degrees about z, then x, then y, so that a turn to the side acts over a nod.
  static Quaternion Euler(const Vector3& degrees);
  /// Each angle from 0 up to 360.
  Vector3 EulerAngles() const;
  static Quaternion AngleAxis(float degrees, const Vector3& axis);
  static Quaternion FromTo(const Vector3& from, const Vector3& to);
  static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up());
  /// Degrees between two orientations.
  static float Angle(const Quaternion& a, const Quaternion& b);
};

/// Column-major, as the graphics card takes it: column c, row r lies at m[c * 4 + r].
struct Matrix4 {
  // Identity. Trs and the projections start from it and write just the entries that differ, so
  // they depend on this default.
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  constexpr bool operator==(const Matrix4&) const = default;
  // at(1, 3) is m[13], the y of the translation. Indices are not checked.
  float& at(int row, int column) { return m[column * 4 + row]; }
  float at(int row, int column) const { return m[column * 4 + row]; }
  Matrix4 operator*(const Matrix4& b) const;
  Vector4 operator*(const Vector4& v) const;
  /// The point with w = 1, without the division.
  Vector3 MultiplyPoint(const Vector3& p) const {
    // Leaves the bottom row out, which is right for matrices from Trs, where it is 0, 0, 0, 1. A
    // point under Perspective needs ProjectPoint.
    return {m[0] * p.x + m[4] * p.y + m[8] * p.z + m[12], m[1] * p.x + m[5] * p.y + m[9] * p.z + m[13],
            m[2] * p.x + m[6] * p.y + m[10] * p.z + m[14]};
  }
  // Leaves the last column out, so a direction is turned and scaled but not moved.
  Vector3 MultiplyVector(const Vector3& v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z, m[1] * v.x + m[5] * v.y + m[9] * v.z,
            m[2] * v.x + m[6] * v.y + m[10] * v.z};
  }
  /// With the division by w.
  Vector3 ProjectPoint(const Vector3& p) const;
  /// Identity when the matrix has no inverse.
  Matrix4 Inverse() const;

  static Matrix4 Trs(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
  static Matrix4 Perspective(float verticalDegrees, float aspect, float nearPlane, float farPlane);
  static Matrix4 Orthographic(float left, float right, float bottom, float top, float nearPlane, float farPlane);
};

}  // namespace engine
