#pragma once
#include "engine/render/SpriteRenderer.h"
#include "game/core/Core.h"

namespace gearlock {

/// The look of a corner piece for one pattern of cells in range: (0, 0) the own cell, (1, 0) and (0, 1) the corner's
/// two neighbours, (1, 1) the cell between those.
struct ThrowIndicatorVisualInfo {
  List<Vector2Int> validNearbyGrids;
  Ref<Sprite> spriteUsed;
  float spriteRotation = 0;
  ENGINE_STRUCT(ThrowIndicatorVisualInfo, validNearbyGrids, spriteUsed, spriteRotation)
};

/// One corner piece of a tile, and the offsets of the two neighbours that it touches.
struct IndicatorSprite {
  Vector2Int checkPosX, checkPosY;
  Ref<SpriteRenderer> renderer;
  float defaultRotation = 0;
  ENGINE_STRUCT(IndicatorSprite, checkPosX, checkPosY, renderer, defaultRotation)
};

/// One tile of the outline around the cells that a throw can reach.
class ThrowLimitGridView : public Component {
  ENGINE_CLASS(ThrowLimitGridView, Component)

 public:
  void SetIndicator(Vector2Int gridPos, const List<Vector2Int>& validNearbyGrids);
  void SetColor(Color color);
  /// Shapes the tile for random neighbours.
  void TestVisual();

 private:
  List<ThrowIndicatorVisualInfo> possibleIndicatorVisuals;
  List<IndicatorSprite> spriteRenderers;
};

}  // namespace gearlock
