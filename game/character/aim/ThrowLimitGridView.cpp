/*
 * Draws the outline of a throw's reach one tile at a time: each corner piece takes the sprite
 * whose pattern matches the cells in range around it, or hides if none does.
 */
#include "game/character/aim/ThrowLimitGridView.h"

#include <span>

#include "engine/render/Sprite.h"

namespace gearlock {

DESCRIBE(ThrowLimitGridView) {
  FIELDS(possibleIndicatorVisuals, spriteRenderers);
  OPERATIONS(SetColor, TestVisual);
}

void ThrowLimitGridView::SetIndicator(Vector2Int gridPos, const List<Vector2Int>& validNearbyGrids) {
  for (const IndicatorSprite& corner : spriteRenderers) {
    std::array<Vector2Int, 4> places;
    size_t count = 0;
    // Cells are translated into the corner's own axes, so all corners share one set of patterns.
    // For cell (2, 3) with offsets (-1, 0) and (0, 1), place (1, 1) stands for (1, 4).
    for (const Vector2Int place : {Vector2Int(0, 0), {0, 1}, {1, 0}, {1, 1}})
      if (validNearbyGrids.Contains(gridPos + corner.checkPosX * place.x + corner.checkPosY * place.y))
        places[count++] = place;
    const std::span pattern(places.data(), count);

    const int match = possibleIndicatorVisuals.FindIndex([&](const ThrowIndicatorVisualInfo& look) {
      // The order of cells in a pattern doesn't matter, but their number does.
      return std::ranges::is_permutation(look.validNearbyGrids, pattern);
    });
    corner.renderer->SetActive(match >= 0);
    if (match < 0) continue;
    const ThrowIndicatorVisualInfo& look = possibleIndicatorVisuals[match];
    corner.renderer->SetSprite(look.spriteUsed);
    corner.renderer->GetObject().SetLocalEulerAngles({0, 0, corner.defaultRotation - look.spriteRotation});
  }
}

void ThrowLimitGridView::SetColor(Color color) {
  for (const IndicatorSprite& corner : spriteRenderers) corner.renderer->SetColor(color);
}

void ThrowLimitGridView::TestVisual() {
  List<Vector2Int> cells;
  // The tile's own cell is always in; each of the eight neighbours joins by chance.
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y)
      if ((x == 0 && y == 0) || Random::Current().Range(0, 100) >= 71) cells.Add({x, y});
  SetIndicator({}, cells);
}

}  // namespace gearlock
