/*
 * Defines float vectors of two, three and four components and whole-number ones of two and three,
 * with their arithmetic and the free functions for distance, blending, angles and products.
 * Operators return new values, and the assigning forms are written through them. Float vectors
 * compare with a tolerance, whole-number vectors exactly. Whole-number vectors turn into float
 * vectors implicitly, which lets them use the float functions. Normalized gives an exact zero for
 * vectors that are too short, and the quaternion code tests for that zero.
 */
#pragma once
#include "engine/math/Scalar.h"

namespace engine {

/// Vectors are equal when the square of their distance is below this.
inline constexpr float SameVectorLimit = 9.99999944e-11f;

struct Vector2 {
  float x = 0, y = 0;

  constexpr Vector2() = default;
  constexpr Vector2(float x, float y) : x(x), y(y) {}

  static constexpr Vector2 Zero() { return {}; }
  static constexpr Vector2 One() { return {1, 1}; }
  static constexpr Vector2 Right() { return {1, 0}; }
  static constexpr Vector2 Left() { return {-1, 0}; }
  static constexpr Vector2 Up() { return {0, 1}; }
  static constexpr Vector2 Down() { return {0, -1}; }

  // Saves the root where lengths are only compared, as in ClampLength and the equality test.
  constexpr float LengthSquared() const { return x * x + y * y; }
  float Length() const { return std::sqrt(LengthSquared()); }
  /// Zero when it is too short to have a direction.
  Vector2 Normalized() const {
    const float length = Length();
    // The limit keeps a tiny length from dividing: (0.000003, 0) gives zero, not (1, 0).
    return length > 1e-5f ? *this / length : Vector2();
  }

  // 0 selects x and any other index y; there is no range check.
  constexpr float operator[](int axis) const { return axis == 0 ? x : y; }
  constexpr float& operator[](int axis) { return axis == 0 ? x : y; }

  constexpr Vector2 operator-() const { return {-x, -y}; }
  constexpr Vector2 operator+(const Vector2& o) const { return {x + o.x, y + o.y}; }
  constexpr Vector2 operator-(const Vector2& o) const { return {x - o.x, y - o.y}; }
  constexpr Vector2 operator*(float f) const { return {x * f, y * f}; }
  constexpr Vector2 operator/(float f) const { return {x / f, y / f}; }
  friend constexpr Vector2 operator*(float f, const Vector2& v) { return v * f; }
  constexpr Vector2& operator+=(const Vector2& o) { return *this = *this + o; }
  // The whole result is built before it is stored, so `v -= v` is well defined and gives zero.
  constexpr Vector2& operator-=(const Vector2& o) { return *this = *this - o; }
  constexpr Vector2& operator*=(float f) { return *this = *this * f; }
  // The factor is passed by value, so `v /= v.x` divides both components by the old x.
  constexpr Vector2& operator/=(float f) { return *this = *this / f; }
  // Allows a distance of about 0.00001, whatever the size of the vectors. Equality therefore does
  // not carry over: a may equal b and b equal c while a and c differ. Not-a-number never compares
  // equal.
  constexpr bool operator==(const Vector2& o) const { return (*this - o).LengthSquared() < SameVectorLimit; }
};

// The product of both lengths and the cosine between them: zero at right angles, negative when the
// directions point apart.
constexpr float Dot(const Vector2& a, const Vector2& b) { return a.x * b.x + a.y * b.y; }
inline float Distance(const Vector2& a, const Vector2& b) { return (a - b).Length(); }
// A share outside 0..1 goes beyond the ends: from (0, 0) to (2, 0) with 1.5 gives (3, 0).
constexpr Vector2 LerpUnclamped(const Vector2& from, const Vector2& to, float share) {
  return from + (to - from) * share;
}
constexpr Vector2 Lerp(const Vector2& from, const Vector2& to, float share) {
  return LerpUnclamped(from, to, Clamp01(share));
}
inline Vector2 MoveTowards(const Vector2& current, const Vector2& target, float maxDelta) {
  const Vector2 way = target - current;
  const float distance = way.Length();
  // Distance 0 is tested first because it would otherwise divide by zero. Returning `target`
  // itself avoids overshoot and rounding at the end. From (0, 0) to (3, 4) with maxDelta 1 the
  // result is (0.6, 0.8); a negative maxDelta moves away from the target.
  return distance == 0 || (maxDelta >= 0 && distance <= maxDelta) ? target : current + way / distance * maxDelta;
}
/// Component by component.
constexpr Vector2 Scale(const Vector2& a, const Vector2& b) { return {a.x * b.x, a.y * b.y}; }
// Works per component, so the result can be neither input: (1, 5) and (3, 2) give (1, 2).
constexpr Vector2 Min(const Vector2& a, const Vector2& b) { return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y}; }
constexpr Vector2 Max(const Vector2& a, const Vector2& b) { return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y}; }
inline Vector2 ClampLength(const Vector2& v, float most) {
  // Comparing squares spares the root for vectors that are short enough, and those come back
  // unchanged.
  return v.LengthSquared() > most * most ? v.Normalized() * most : v;
}
/// Degrees between two directions, 0..180; 0 when either has no length.
inline float Angle(const Vector2& from, const Vector2& to) {
  const float lengths = std::sqrt(from.LengthSquared() * to.LengthSquared());
  // Rounding can push the quotient slightly past 1 or -1, where acos gives not-a-number, so it is
  // clamped first.
  return lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) * RadiansToDegrees;
}
/// Positive when the turn goes against the clock.
inline float SignedAngle(const Vector2& from, const Vector2& to) {
  // The sign comes from the cross product in the plane: (1, 0) to (0, 1) is 90, the reverse -90.
  // Since Sign(0) is 1, exactly opposite directions give 180.
  return Angle(from, to) * Sign(from.x * to.y - from.y * to.x);
}

// Three floats with x to the right, y up and z forward, as the named directions show. The floor
// plane is therefore x and z.
struct Vector3 {
  float x = 0, y = 0, z = 0;

  constexpr Vector3() = default;
  constexpr Vector3(float x, float y, float z) : x(x), y(y), z(z) {}
  constexpr Vector3(float x, float y) : x(x), y(y) {}
  // Not explicit, so a Vector2 can be passed where a Vector3 is expected and lands at z = 0.
  constexpr Vector3(const Vector2& v, float z = 0) : x(v.x), y(v.y), z(z) {}
  /// Drops z.
  constexpr Vector2 XY() const { return {x, y}; }
  /// On the floor plane.
  constexpr Vector2 XZ() const { return {x, z}; }

  static constexpr Vector3 Zero() { return {}; }
  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
  static constexpr Vector3 Left() { return {-1, 0, 0}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Down() { return {0, -1, 0}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }
  static constexpr Vector3 Back() { return {0, 0, -1}; }

  constexpr float LengthSquared() const { return x * x + y * y + z * z; }
  float Length() const { return std::sqrt(LengthSquared()); }
  /// Zero when it is too short to have a direction.
  Vector3 Normalized() const {
    const float length = Length();
    // Callers such as LookRotation and AxisAngle compare the squared length with 0, so the
    // fallback must stay exactly zero.
    return length > 1e-5f ? *this / length : Vector3();
  }

  // Any index other than 0 and 1 selects z.
  constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : z; }
  constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : z; }

  constexpr Vector3 operator-() const { return {-x, -y, -z}; }
  constexpr Vector3 operator+(const Vector3& o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vector3 operator-(const Vector3& o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vector3 operator*(float f) const { return {x * f, y * f, z * f}; }
  constexpr Vector3 operator/(float f) const { return {x / f, y / f, z / f}; }
  friend constexpr Vector3 operator*(float f, const Vector3& v) { return v * f; }
  constexpr Vector3& operator+=(const Vector3& o) { return *this = *this + o; }
  constexpr Vector3& operator-=(const Vector3& o) { return *this = *this - o; }
  constexpr Vector3& operator*=(float f) { return *this = *this * f; }
  constexpr Vector3& operator/=(float f) { return *this = *this / f; }
  // The same tolerance as for Vector2, measured on the distance in space and not on each
  // component.
  constexpr bool operator==(const Vector3& o) const { return (*this - o).LengthSquared() < SameVectorLimit; }
};

constexpr float Dot(const Vector3& a, const Vector3& b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline float Distance(const Vector3& a, const Vector3& b) { return (a - b).Length(); }
constexpr Vector3 LerpUnclamped(const Vector3& from, const Vector3& to, float share) {
  return from + (to - from) * share;
}
constexpr Vector3 Lerp(const Vector3& from, const Vector3& to, float share) {
  return LerpUnclamped(from, to, Clamp01(share));
}
inline Vector3 MoveTowards(const Vector3& current, const Vector3& target, float maxDelta) {
  const Vector3 way = target - current;
  const float distance = way.Length();
  // Same order of tests as for Vector2: the zero distance must be settled before the division.
  return distance == 0 || (maxDelta >= 0 && distance <= maxDelta) ? target : current + way / distance * maxDelta;
}
/// Component by component.
constexpr Vector3 Scale(const Vector3& a, const Vector3& b) { return {a.x * b.x, a.y * b.y, a.z * b.z}; }
constexpr Vector3 Min(const Vector3& a, const Vector3& b) {
  return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z};
}
// Bounds relies on this and Min to grow a box corner by corner, so each component must be chosen
// on its own.
constexpr Vector3 Max(const Vector3& a, const Vector3& b) {
  return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z};
}
inline Vector3 ClampLength(const Vector3& v, float most) {
  return v.LengthSquared() > most * most ? v.Normalized() * most : v;
}
/// Degrees between two directions, 0..180; 0 when either has no length.
inline float Angle(const Vector3& from, const Vector3& to) {
  const float lengths = std::sqrt(from.LengthSquared() * to.LengthSquared());
  // The clamp keeps acos within its domain when parallel vectors round past 1.
  return lengths < 1e-15f ? 0 : std::acos(Clamp(Dot(from, to) / lengths, -1.0f, 1.0f)) * RadiansToDegrees;
}
// Right crossed with Up gives Forward. Swapping the arguments flips the result, so the order
// matters to every caller. Parallel inputs give zero, which LookRotation uses to detect an `up`
// along its view.
constexpr Vector3 Cross(const Vector3& a, const Vector3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
inline float SignedAngle(const Vector3& from, const Vector3& to, const Vector3& axis) {
  // Only the side of `axis` matters, not its length. Right to Up is 90 about Forward and -90 about
  // Back.
  return Angle(from, to) * Sign(Dot(axis, Cross(from, to)));
}
// `normal` must have unit length, or the part taken off has the wrong size. (1, -1, 0) against (0,
// 1, 0) has a dot product of -1 and becomes (1, 1, 0).
constexpr Vector3 Reflect(const Vector3& v, const Vector3& normal) { return v - normal * (2 * Dot(v, normal)); }

struct Vector4 {
  float x = 0, y = 0, z = 0, w = 0;

  constexpr Vector4() = default;
  constexpr Vector4(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}
  // Also converts implicitly, with w = 0 unless given.
  constexpr Vector4(const Vector3& v, float w = 0) : x(v.x), y(v.y), z(v.z), w(w) {}
  // Drops w without dividing by it.
  constexpr Vector3 XYZ() const { return {x, y, z}; }

  static constexpr Vector4 Zero() { return {}; }
  static constexpr Vector4 One() { return {1, 1, 1, 1}; }

  constexpr float LengthSquared() const { return x * x + y * y + z * z + w * w; }
  float Length() const { return std::sqrt(LengthSquared()); }
  /// Zero when it is too short to have a direction.
  Vector4 Normalized() const {
    const float length = Length();
    return length > 1e-5f ? *this / length : Vector4();
  }

  // Any index other than 0, 1 and 2 selects w.
  constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : axis == 2 ? z : w; }
  constexpr float& operator[](int axis) { return axis == 0 ? x : axis == 1 ? y : axis == 2 ? z : w; }

  constexpr Vector4 operator-() const { return {-x, -y, -z, -w}; }
  constexpr Vector4 operator+(const Vector4& o) const { return {x + o.x, y + o.y, z + o.z, w + o.w}; }
  constexpr Vector4 operator-(const Vector4& o) const { return {x - o.x, y - o.y, z - o.z, w - o.w}; }
  constexpr Vector4 operator*(float f) const { return {x * f, y * f, z * f, w * f}; }
  constexpr Vector4 operator/(float f) const { return {x / f, y / f, z / f, w / f}; }
  friend constexpr Vector4 operator*(float f, const Vector4& v) { return v * f; }
  constexpr Vector4& operator+=(const Vector4& o) { return *this = *this + o; }
  constexpr Vector4& operator-=(const Vector4& o) { return *this = *this - o; }
  constexpr Vector4& operator*=(float f) { return *this = *this * f; }
  constexpr Vector4& operator/=(float f) { return *this = *this / f; }
  constexpr bool operator==(const Vector4& o) const { return (*this - o).LengthSquared() < SameVectorLimit; }
};

constexpr float Dot(const Vector4& a, const Vector4& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }
inline float Distance(const Vector4& a, const Vector4& b) { return (a - b).Length(); }
constexpr Vector4 LerpUnclamped(const Vector4& from, const Vector4& to, float share) {
  return from + (to - from) * share;
}
constexpr Vector4 Lerp(const Vector4& from, const Vector4& to, float share) {
  return LerpUnclamped(from, to, Clamp01(share));
}
inline Vector4 MoveTowards(const Vector4& current, const Vector4& target, float maxDelta) {
  const Vector4 way = target - current;
  const float distance = way.Length();
  // Distance and step are taken over all four components, w included.
  return distance == 0 || (maxDelta >= 0 && distance <= maxDelta) ? target : current + way / distance * maxDelta;
}
/// Component by component.
constexpr Vector4 Scale(const Vector4& a, const Vector4& b) { return {a.x * b.x, a.y * b.y, a.z * b.z, a.w * b.w}; }
constexpr Vector4 Min(const Vector4& a, const Vector4& b) {
  return {a.x < b.x ? a.x : b.x, a.y < b.y ? a.y : b.y, a.z < b.z ? a.z : b.z, a.w < b.w ? a.w : b.w};
}
constexpr Vector4 Max(const Vector4& a, const Vector4& b) {
  return {a.x > b.x ? a.x : b.x, a.y > b.y ? a.y : b.y, a.z > b.z ? a.z : b.z, a.w > b.w ? a.w : b.w};
}

struct Vector2Int {
  int x = 0, y = 0;

  constexpr Vector2Int() = default;
  constexpr Vector2Int(int x, int y) : x(x), y(y) {}
  // Implicit, so the free functions for Vector2 accept whole-number vectors. A float holds whole
  // numbers exactly only up to 2^24, so larger components may be rounded.
  constexpr operator Vector2() const { return {static_cast<float>(x), static_cast<float>(y)}; }

  static constexpr Vector2Int Zero() { return {}; }
  static constexpr Vector2Int One() { return {1, 1}; }

  // Converts before squaring, because the squares of large ints would overflow.
  float Length() const { return Vector2(*this).Length(); }

  constexpr Vector2Int operator-() const { return {-x, -y}; }
  constexpr Vector2Int operator+(const Vector2Int& o) const { return {x + o.x, y + o.y}; }
  constexpr Vector2Int operator-(const Vector2Int& o) const { return {x - o.x, y - o.y}; }
  // The factor is whole; to scale by a fraction, convert to Vector2 first.
  constexpr Vector2Int operator*(int f) const { return {x * f, y * f}; }
  constexpr Vector2Int& operator+=(const Vector2Int& o) { return *this = *this + o; }
  constexpr Vector2Int& operator-=(const Vector2Int& o) { return *this = *this - o; }
  constexpr bool operator==(const Vector2Int& o) const = default;
};

struct Vector3Int {
  int x = 0, y = 0, z = 0;

  constexpr Vector3Int() = default;
  constexpr Vector3Int(int x, int y, int z) : x(x), y(y), z(z) {}
  // As with Vector2Int, components beyond 2^24 may lose their last digits.
  constexpr operator Vector3() const { return {static_cast<float>(x), static_cast<float>(y), static_cast<float>(z)}; }

  static constexpr Vector3Int Zero() { return {}; }
  static constexpr Vector3Int One() { return {1, 1, 1}; }

  // The squares are taken in float, out of reach of int overflow.
  float Length() const { return Vector3(*this).Length(); }

  constexpr Vector3Int operator-() const { return {-x, -y, -z}; }
  constexpr Vector3Int operator+(const Vector3Int& o) const { return {x + o.x, y + o.y, z + o.z}; }
  constexpr Vector3Int operator-(const Vector3Int& o) const { return {x - o.x, y - o.y, z - o.z}; }
  constexpr Vector3Int operator*(int f) const { return {x * f, y * f, z * f}; }
  constexpr Vector3Int& operator+=(const Vector3Int& o) { return *this = *this + o; }
  constexpr Vector3Int& operator-=(const Vector3Int& o) { return *this = *this - o; }
  // Exact, component by component, without the tolerance of Vector3.
  constexpr bool operator==(const Vector3Int& o) const = default;
};

}  // namespace engine
