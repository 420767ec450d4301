#include "engine/render/DebugLines.h"

#include "engine/object/Describe.h"
#include "engine/render/Painter.h"

namespace engine {

DESCRIBE(DebugLines) { FIELDS(color, width); }

void DebugLines::AddBox(const Vector3& center, const Vector3& size) {
  // A corner's bits say on which side it lies along x, y and z; an edge joins corners that differ in one.
  const auto corner = [&](int bits) {
    const auto side = [&](int bit) { return bits & bit ? 0.5f : -0.5f; };
    return center + Vector3(size.x * side(1), size.y * side(2), size.z * side(4));
  };
  for (int bits = 0; bits < 8; ++bits)
    for (const int axis : {1, 2, 4})
      if (!(bits & axis)) lines.Add({corner(bits), corner(bits | axis)});
}

Bounds DebugLines::GetBounds() const {
  Bounds bounds(Position(), {});
  for (const Line& line : lines) {
    bounds.Encapsulate(line.from);
    bounds.Encapsulate(line.to);
  }
  return bounds;
}

void DebugLines::Paint(Painter& painter, const View&) {
  const float widths[] = {width, width};
  const Color colors[] = {color, color};
  painter.Transform({});
  for (const Line& line : lines) {
    const Vector3 ends[] = {line.from, line.to};
    painter.DrawBand(ends, widths, colors);
  }
}

}  // namespace engine
