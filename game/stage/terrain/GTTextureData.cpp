/*
 * Finds the part of an atlas that fits a square's painted corners, as texture coordinates for its
 * north-west and south-east corners.
 */
#include "game/stage/terrain/GTTextureData.h"

#include "engine/render/Material.h"
#include "game/stage/terrain/GTSetting.h"

namespace gearlock {

DESCRIBE(GTTextureData) {
  FIELDS(material, numOfGrid, textOnGrids);
  REQUIRED(material);
}
DESCRIBE(GTWallTextureData) {
  FIELDS(material, seamMaterial, numGridX, heightToWidthTexRatio);
  REQUIRED(material, heightToWidthTexRatio);
}
DESCRIBE(GTBaseTextureData) {
  FIELDS(baseTexData, baseWall, isWallSloped);
  REQUIRED(baseTexData, baseWall);
}

bool GTTextureData::GetTextureCoord(bool NW, bool NE, bool SE, bool SW, int variance, Vector2& NWTexPos,
                                    Vector2& SETexPos) const {
  List<Vector2Int> fitting;
  for (const GTTextureOnGrid& cell : textOnGrids)
    if (cell._NW == NW && cell._NE == NE && cell._SE == SE && cell._SW == SW) fitting.Add(cell._gridId);
  NWTexPos = {0, 0};
  SETexPos = {1, 1};
  // Asks once more for the full square. That call has all four corners set, so it cannot recurse
  // again.
  if (fitting.IsEmpty())
    return !(NW && NE && SE && SW) && GetTextureCoord(true, true, true, true, variance, NWTexPos, SETexPos);

  // The abs keeps a negative variance in range: -5 with 3 cells gives 2.
  const Vector2Int cell = fitting[std::abs(variance % fitting.Count())];
  const Ref<Sprite> picture = material ? material->GetTexture("_MainTex") : nullptr;
  const Vector2 inset =
      picture ? Vector2(1 / picture->Size().x, 1 / picture->Size().y) * GTSetting::textureExtrude() : Vector2();
  const float columns = numOfGrid.x, rows = numOfGrid.y;
  // Rows count from below, so the north side has the larger y: in a 4 by 4 atlas, cell (1, 2) runs
  // from (0.25, 0.75) to (0.5, 0.5) before the inset.
  NWTexPos = {cell.x / columns + inset.x, (cell.y + 1) / rows - inset.y};
  SETexPos = {(cell.x + 1) / columns - inset.x, cell.y / rows + inset.y};
  return true;
}

}  // namespace gearlock
