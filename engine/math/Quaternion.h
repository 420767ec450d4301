/*
 * Stores turns in three dimensions as four numbers, builds them from angles, axes or directions,
 * joins them, applies them to vectors and blends between them. Turning a vector, reading angles
 * back and measuring angles all count on unit length, which the four-number constructor leaves to
 * its caller. An axis or forward direction too short to use gives the identity. A quaternion and
 * its negative stand for the same turn, so Angle and the blends allow for the sign of the dot
 * product.
 */
#pragma once
#include "engine/math/Vector.h"

namespace engine {

/// A turn. `a * b` turns by b first, then by a.
struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  constexpr Quaternion() = default;
  constexpr Quaternion(float x, float y, float z, float w) : x(x), y(y), z(z), w(w) {}

  static constexpr Quaternion Identity() { return {}; }

  /// Degrees; about z first, then x, then y.
  static Quaternion Euler(float x, float y, float z) {
    return AxisAngle(Vector3::Up(), y) * AxisAngle(Vector3::Right(), x) * AxisAngle(Vector3::Forward(), z);
  }
  static Quaternion Euler(const Vector3& degrees) { return Euler(degrees.x, degrees.y, degrees.z); }

  static Quaternion AxisAngle(const Vector3& axis, float degrees) {
    const Vector3 unit = axis.Normalized();
    if (unit.LengthSquared() == 0) return {};
    // A quaternion holds half the angle, hence 360 and not 180. For 90 degrees about z, half is
    // pi/4 and the result about (0, 0, 0.707, 0.707).
    const double half = degrees * (3.14159265358979323846 / 360);
    const float sine = static_cast<float>(std::sin(half));
    return {unit.x * sine, unit.y * sine, unit.z * sine, static_cast<float>(std::cos(half))};
  }

  /// From three directions at right angles: where x, y and z point after the turn.
  static Quaternion FromAxes(const Vector3& right, const Vector3& up, const Vector3& forward) {
    const float trace = right.x + up.y + forward.z;
    Quaternion q;
    // Each branch takes its root from a component that is well away from zero, because s is four
    // times that component and divides the others. Half a turn about y has a trace of -1 and
    // reaches the third branch, where s = 4 and q = (0, 1, 0, 0).
    if (trace > 0) {
      const float s = std::sqrt(trace + 1) * 2;
      q = {(up.z - forward.y) / s, (forward.x - right.z) / s, (right.y - up.x) / s, s / 4};
    } else if (right.x > up.y && right.x > forward.z) {
      const float s = std::sqrt(1 + right.x - up.y - forward.z) * 2;
      q = {s / 4, (up.x + right.y) / s, (forward.x + right.z) / s, (up.z - forward.y) / s};
    } else if (up.y > forward.z) {
      const float s = std::sqrt(1 + up.y - right.x - forward.z) * 2;
      q = {(up.x + right.y) / s, s / 4, (forward.y + up.z) / s, (forward.x - right.z) / s};
    } else {
      const float s = std::sqrt(1 + forward.z - right.x - up.y) * 2;
      q = {(forward.x + right.z) / s, (forward.y + up.z) / s, s / 4, (right.y - up.x) / s};
    }
    return q.Normalized();
  }

  /// No turn when `forward` has no length.
  static Quaternion LookRotation(const Vector3& forward, const Vector3& up = Vector3::Up()) {
    const Vector3 z = forward.Normalized();
    if (z.LengthSquared() == 0) return {};
    const Vector3 x = Cross(up, z).Normalized();
    // With `up` along `forward` the cross product vanishes and yields no side direction, so the
    // shortest turn is used and `up` has no say.
    if (x.LengthSquared() == 0) return FromToRotation(Vector3::Forward(), z);
    // The second axis is rebuilt from the other two, so `up` may lean and the three still stand at
    // right angles.
    return FromAxes(x, Cross(z, x), z);
  }

  /// The shortest turn that brings one direction onto another.
  static Quaternion FromToRotation(const Vector3& from, const Vector3& to) {
    const Vector3 a = from.Normalized(), b = to.Normalized();
    if (a.LengthSquared() == 0 || b.LengthSquared() == 0) return {};
    const float cosine = Dot(a, b);
    // Nearly opposite directions have a cross product near zero, which gives no axis. Any axis at
    // right angles to a will do, so one is made with x, or with y when a itself lies nearly along
    // x.
    if (cosine < -0.999999f) {
      Vector3 axis = Cross(Vector3::Right(), a);
      if (axis.LengthSquared() < 1e-4f) axis = Cross(Vector3::Up(), a);
      return AxisAngle(axis, 180);
    }
    const Vector3 axis = Cross(a, b);
    // The cross product has the sine as its length. Adding 1 to the cosine and normalizing halves
    // the angle: right to up gives (0, 0, 1, 1), then (0, 0, 0.707, 0.707).
    return Quaternion(axis.x, axis.y, axis.z, 1 + cosine).Normalized();
  }

  Quaternion Normalized() const {
    const float length = std::sqrt(x * x + y * y + z * z + w * w);
    return length > 1e-15f ? Quaternion(x / length, y / length, z / length, w / length) : Quaternion();
  }
  /// Of a turn of unit length.
  constexpr Quaternion Inverse() const { return {-x, -y, -z, w}; }

  /// Degrees, each 0..360, for `Euler`.
  Vector3 EulerAngles() const {
    // These are entries of the rotation matrix, named by the turned axis and its component. In the
    // order used by Euler, forwardY is minus the sine of x, and the other pairs share the cosine
    // of x, which atan2 cancels.
    const double rightX = 1 - 2.0 * (double(y) * y + double(z) * z), rightY = 2.0 * (double(x) * y + double(w) * z);
    const double rightZ = 2.0 * (double(x) * z - double(w) * y), upY = 1 - 2.0 * (double(x) * x + double(z) * z);
    const double forwardX = 2.0 * (double(x) * z + double(w) * y), forwardY = 2.0 * (double(y) * z - double(w) * x);
    const double forwardZ = 1 - 2.0 * (double(x) * x + double(y) * y);
    const auto degrees = [](double radians) {
      const float angle = static_cast<float>(radians * (180 / 3.14159265358979323846));
      const float positive = angle < 0 ? angle + 360 : angle;
      // A tiny negative angle plus 360 can round to exactly 360 in float, so that becomes 0.
      return positive >= 360 ? 0 : positive;
    };
    // Only the difference or the sum of y and z can be told here, so z is set to 0: Euler(90, 50,
    // 20) reads back as (90, 30, 0).
    if (forwardY > 0.999999 || forwardY < -0.999999)  // straight up or down: y and z turn about one line
      return {forwardY < 0 ? 90.0f : 270.0f, degrees(std::atan2(-rightZ, rightX)), 0};
    return {degrees(std::asin(-forwardY)), degrees(std::atan2(forwardX, forwardZ)), degrees(std::atan2(rightY, upY))};
  }

  constexpr Quaternion operator*(const Quaternion& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
  }
  // The new factor stands on the right, so it turns before the turn already held.
  constexpr Quaternion& operator*=(const Quaternion& o) { return *this = *this * o; }
  constexpr Vector3 operator*(const Vector3& v) const {
    const Vector3 axis(x, y, z);
    const Vector3 twice = Cross(axis, v) * 2;
    return v + twice * w + Cross(axis, twice);
  }
  constexpr bool operator==(const Quaternion& o) const { return x * o.x + y * o.y + z * o.z + w * o.w > 0.999999f; }
};

constexpr float Dot(const Quaternion& a, const Quaternion& b) { return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w; }

/// Degrees between two turns, 0..180.
inline float Angle(const Quaternion& a, const Quaternion& b) {
  // The dot product of unit quaternions is the cosine of half the angle, hence the doubling below.
  // Turns closer than about 0.16 degrees count as 0, which also keeps rounding above 1 away from
  // acos.
  const float cosine = std::abs(Dot(a, b));
  return cosine > 0.999999f ? 0 : std::acos(cosine) * 2 * RadiansToDegrees;
}

inline Quaternion SlerpUnclamped(const Quaternion& from, Quaternion to, float share) {
  float cosine = Dot(from, to);
  // Flipping one end leaves its turn unchanged but makes the blend take the shorter way round.
  if (cosine < 0) {
    cosine = -cosine;
    to = {-to.x, -to.y, -to.z, -to.w};
  }
  float a = 1 - share, b = share;
  // For closer turns the sine nears zero, so the plain linear weights stay in use and normalizing
  // corrects the length.
  if (cosine < 0.9995f) {
    const float angle = std::acos(cosine), sine = std::sin(angle);
    a = std::sin(a * angle) / sine;
    b = std::sin(b * angle) / sine;
  }
  return Quaternion(from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b)
      .Normalized();
}
inline Quaternion Slerp(const Quaternion& from, const Quaternion& to, float share) {
  return SlerpUnclamped(from, to, Clamp01(share));
}
inline Quaternion Lerp(const Quaternion& from, const Quaternion& to, float share) {
  const float a = 1 - Clamp01(share), b = Dot(from, to) < 0 ? -Clamp01(share) : Clamp01(share);
  return Quaternion(from.x * a + to.x * b, from.y * a + to.y * b, from.z * a + to.z * b, from.w * a + to.w * b)
      .Normalized();
}
inline Quaternion RotateTowards(const Quaternion& from, const Quaternion& to, float maxDegrees) {
  const float angle = Angle(from, to);
  // An angle of 0 would divide by zero. With 90 degrees to go and maxDegrees 30 the share is 1/3;
  // a larger step stops at `to`.
  return angle == 0 ? to : SlerpUnclamped(from, to, maxDegrees < angle ? maxDegrees / angle : 1);
}

}  // namespace engine
