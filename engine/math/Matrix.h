/*
 * A 4x4 matrix that moves, turns and scales points and directions. TRS builds one from its three
 * parts, and Translate, Rotate and Scale go through it with defaults for the rest. In a product
 * the right-hand matrix acts first, so parent * child takes a point through the child and then
 * through the parent. Position reads back the column that TRS fills with the position.
 */
#pragma once
#include "engine/math/Quaternion.h"

namespace engine {

/// Column by column, as the graphics card reads it.
struct Matrix4 {
  // The default is the identity, which Identity() relies on.
  float m[16] = {1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1};

  // Row 1 of column 3 is m[13], the y of the position.
  constexpr float At(int row, int column) const { return m[column * 4 + row]; }
  constexpr float& At(int row, int column) { return m[column * 4 + row]; }

  static constexpr Matrix4 Identity() { return {}; }
  static constexpr Matrix4 Translate(const Vector3& offset) { return TRS(offset, {}, Vector3::One()); }
  static constexpr Matrix4 Rotate(const Quaternion& rotation) { return TRS({}, rotation, Vector3::One()); }
  static constexpr Matrix4 Scale(const Vector3& scale) { return TRS({}, {}, scale); }
  /// Scales, then turns, then moves.
  static constexpr Matrix4 TRS(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
    // The first three columns are what becomes of the axes. Stretching a turned axis by its own
    // scale equals scaling first and turning afterwards.
    const Vector3 x = rotation * Vector3::Right() * scale.x;
    const Vector3 y = rotation * Vector3::Up() * scale.y;
    const Vector3 z = rotation * Vector3::Forward() * scale.z;
    // The bottom row of 0, 0, 0, 1 keeps a point's w at 1, which is why TransformPoint may drop
    // it.
    return {{x.x, x.y, x.z, 0, y.x, y.y, y.z, 0, z.x, z.y, z.z, 0, position.x, position.y, position.z, 1}};
  }

  constexpr Matrix4 operator*(const Matrix4& o) const {
    Matrix4 result;
    for (int column = 0; column < 4; ++column)
      for (int row = 0; row < 4; ++row)
        result.At(row, column) = At(row, 0) * o.At(0, column) + At(row, 1) * o.At(1, column) +
                                 At(row, 2) * o.At(2, column) + At(row, 3) * o.At(3, column);
    return result;
  }
  constexpr Vector4 operator*(const Vector4& v) const {
    return {m[0] * v.x + m[4] * v.y + m[8] * v.z + m[12] * v.w, m[1] * v.x + m[5] * v.y + m[9] * v.z + m[13] * v.w,
            m[2] * v.x + m[6] * v.y + m[10] * v.z + m[14] * v.w, m[3] * v.x + m[7] * v.y + m[11] * v.z + m[15] * v.w};
  }
  /// For matrices that move, turn and scale; a projection needs the division by w.
  constexpr Vector3 TransformPoint(const Vector3& p) const { return (*this * Vector4(p, 1)).XYZ(); }
  // With w = 0 the position column drops out, so a direction is turned and scaled but not moved.
  // Surface normals under uneven scale need the transposed inverse instead.
  constexpr Vector3 TransformVector(const Vector3& v) const { return (*this * Vector4(v, 0)).XYZ(); }

  constexpr Vector3 Position() const { return {m[12], m[13], m[14]}; }

  constexpr Matrix4 Transposed() const {
    Matrix4 result;
    for (int column = 0; column < 4; ++column)
      for (int row = 0; row < 4; ++row) result.At(row, column) = At(column, row);
    return result;
  }

  /// All zeros when there is none, as with a scale of zero.
  constexpr Matrix4 Inverse() const {
    // Each a is a 2x2 determinant from columns 0 and 1, each b one from columns 2 and 3. The
    // numbers 0 to 5 stand for the row pairs 01, 02, 03, 12, 13 and 23 in both. Doubles keep
    // precision where nearly equal products are subtracted.
    const double a0 = double(m[0]) * m[5] - double(m[1]) * m[4], a1 = double(m[0]) * m[6] - double(m[2]) * m[4];
    const double a2 = double(m[0]) * m[7] - double(m[3]) * m[4], a3 = double(m[1]) * m[6] - double(m[2]) * m[5];
    const double a4 = double(m[1]) * m[7] - double(m[3]) * m[5], a5 = double(m[2]) * m[7] - double(m[3]) * m[6];
    const double b0 = double(m[8]) * m[13] - double(m[9]) * m[12], b1 = double(m[8]) * m[14] - double(m[10]) * m[12];
    const double b2 = double(m[8]) * m[15] - double(m[11]) * m[12], b3 = double(m[9]) * m[14] - double(m[10]) * m[13];
    const double b4 = double(m[9]) * m[15] - double(m[11]) * m[13];
    const double b5 = double(m[10]) * m[15] - double(m[11]) * m[14];
    // Each a meets the b of the two other rows, with alternating signs by row pair. For a scale of
    // 2, 3, 4 only a0 * b5 = 6 * 4 = 24 remains.
    const double determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
    Matrix4 result;
    if (determinant == 0) {
      // The result starts out as the identity, so it has to be cleared.
      for (float& value : result.m) value = 0;
      return result;
    }
    // Cofactors already transposed, in the storage order of the result. For the scale of 2, 3, 4
    // the first is 3 * 4 = 12, and 12 / 24 = 0.5 undoes the 2.
    const double cofactors[16] = {m[5] * b5 - m[6] * b4 + m[7] * b3,     -m[1] * b5 + m[2] * b4 - m[3] * b3,
                                  m[13] * a5 - m[14] * a4 + m[15] * a3,  -m[9] * a5 + m[10] * a4 - m[11] * a3,
                                  -m[4] * b5 + m[6] * b2 - m[7] * b1,    m[0] * b5 - m[2] * b2 + m[3] * b1,
                                  -m[12] * a5 + m[14] * a2 - m[15] * a1, m[8] * a5 - m[10] * a2 + m[11] * a1,
                                  m[4] * b4 - m[5] * b2 + m[7] * b0,     -m[0] * b4 + m[1] * b2 - m[3] * b0,
                                  m[12] * a4 - m[13] * a2 + m[15] * a0,  -m[8] * a4 + m[9] * a2 - m[11] * a0,
                                  -m[4] * b3 + m[5] * b1 - m[6] * b0,    m[0] * b3 - m[1] * b1 + m[2] * b0,
                                  -m[12] * a3 + m[13] * a1 - m[14] * a0, m[8] * a3 - m[9] * a1 + m[10] * a0};
    for (int i = 0; i < 16; ++i) result.m[i] = static_cast<float>(cofactors[i] / determinant);
    return result;
  }
};

}  // namespace engine
