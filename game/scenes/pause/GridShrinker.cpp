#include "engine/object/Describe.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Rectangle.h"
#include "game/core/Core.h"

namespace gearlock {

/// Makes the cells of the grid beside it smaller until all fit.
class GridShrinker : public Component {
  ENGINE_CLASS(GridShrinker, Component)

  void OnWake() override {
    _cellSize = Find<GridLayout>()->cellSize;
    _spacing = Find<GridLayout>()->spacing;
  }

  void OnLateUpdate() override {
    constexpr float kStep = 0.95f, kLeast = 0.2f;
    GridLayout& grid = *Find<GridLayout>();
    const Vector2 room = Find<Rectangle>()->Size();
    for (float scale = 1; scale > kLeast; scale *= kStep) {
      grid.cellSize = _cellSize * scale;
      grid.spacing = _spacing * scale;
      if (grid.PreferredSize(room.x).y <= room.y) break;
    }
  }

  Vector2 _cellSize, _spacing;
};

DESCRIBE(GridShrinker) { REQUIRES(GridLayout); }

}  // namespace gearlock
