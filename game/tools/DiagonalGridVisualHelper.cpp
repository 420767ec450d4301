#include "engine/render/DebugLines.h"
#include "game/core/Core.h"
#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

/// For laying out stages: a lattice of diagonals over the cells from the origin on, at this object's height.
class DiagonalGridVisualHelper : public Component {
  ENGINE_CLASS(DiagonalGridVisualHelper, Component)

  void OnEnabled() override {
    const Ref<DebugLines> gizmo = Find<DebugLines>();
    if (!gizmo) return;
    gizmo->color = Color::Magenta().WithAlpha(0.7f);
    gizmo->lines.Clear();
    const int width = stageSizeX, depth = stageSizeY;
    // The falling lines are x + z = m, the rising ones z - x = n; both odd.
    for (int m = 1; m < width + depth; m += 2) {
      gizmo->lines.Add(
          {At(std::max(0, m - depth), std::min(m, depth)), At(std::min(m, width), std::max(0, m - width))});
      const int n = depth - depth % 2 - m;
      if (n > -width)
        gizmo->lines.Add(
            {At(std::max(0, -n), std::max(0, n)), At(std::min(depth - n, width), std::min(depth, n + width))});
    }
  }

  Vector3 At(int x, int z) const {
    const float cell = GlobalConstant::instance()->gridSize;
    return {x * cell, Position().y, z * cell};
  }

  int stageSizeX = 0, stageSizeY = 0;  // cells
};

DESCRIBE(DiagonalGridVisualHelper) { FIELDS(stageSizeX, stageSizeY); }

}  // namespace gearlock
