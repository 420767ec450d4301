/*
 * Describes flat rectangles by corner and size, and boxes in space by centre and half size. Both
 * can be built from two corners and tested for points and overlap, but their edges differ: Rect
 * leaves out its far edges, while Bounds includes all its faces.
 */
#pragma once
#include "engine/math/Vector.h"

namespace engine {

struct Rect {
  float x = 0, y = 0, width = 0, height = 0;

  constexpr Rect() = default;
  constexpr Rect(float x, float y, float width, float height) : x(x), y(y), width(width), height(height) {}
  constexpr Rect(const Vector2& position, const Vector2& size) : Rect(position.x, position.y, size.x, size.y) {}
  static constexpr Rect MinMax(const Vector2& min, const Vector2& max) { return {min, max - min}; }

  constexpr Vector2 Min() const { return {x, y}; }
  constexpr Vector2 Max() const { return {x + width, y + height}; }
  constexpr Vector2 Size() const { return {width, height}; }
  constexpr Vector2 Center() const { return {x + width / 2, y + height / 2}; }

  /// The far edges belong to the neighbour.
  constexpr bool Contains(const Vector2& p) const {
    return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
  }
  constexpr bool Overlaps(const Rect& o) const {
    // Strict comparisons, so rectangles that merely share an edge do not overlap.
    return o.x + o.width > x && o.x < x + width && o.y + o.height > y && o.y < y + height;
  }
  // Compares the floats exactly, unlike Bounds, whose vectors compare with a tolerance.
  constexpr bool operator==(const Rect&) const = default;
};

/// A box along the axes. `extents` is half its size.
struct Bounds {
  Vector3 center, extents;

  constexpr Bounds() = default;
  // Takes the full size and halves it, so MinMax can hand over max - min unchanged.
  constexpr Bounds(const Vector3& center, const Vector3& size) : center(center), extents(size / 2) {}
  static constexpr Bounds MinMax(const Vector3& min, const Vector3& max) { return {(min + max) / 2, max - min}; }

  constexpr Vector3 Min() const { return center - extents; }
  constexpr Vector3 Max() const { return center + extents; }
  constexpr Vector3 Size() const { return extents * 2; }

  // The prefix `engine::` is needed because the members Min and Max hide the free functions. A
  // default box already contains the origin, so growing it keeps the origin inside.
  constexpr void Encapsulate(const Vector3& p) { *this = MinMax(engine::Min(Min(), p), engine::Max(Max(), p)); }
  constexpr void Encapsulate(const Bounds& o) {
    Encapsulate(o.Min());
    Encapsulate(o.Max());
  }
  // `amount` is added to the whole size, half on each side.
  constexpr void Expand(float amount) { extents += Vector3::One() * (amount / 2); }

  // Clamps each component; a point inside comes back as it is.
  constexpr Vector3 ClosestPoint(const Vector3& p) const { return engine::Max(Min(), engine::Min(Max(), p)); }
  constexpr bool Contains(const Vector3& p) const {
    const Vector3 low = Min(), high = Max();
    return p.x >= low.x && p.x <= high.x && p.y >= low.y && p.y <= high.y && p.z >= low.z && p.z <= high.z;
  }
  constexpr bool Intersects(const Bounds& o) const {
    const Vector3 a = Min(), b = Max(), c = o.Min(), d = o.Max();
    // Boxes that only touch count as intersecting.
    return a.x <= d.x && b.x >= c.x && a.y <= d.y && b.y >= c.y && a.z <= d.z && b.z >= c.z;
  }
  constexpr bool operator==(const Bounds&) const = default;
};

}  // namespace engine
