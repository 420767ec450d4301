#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

DESCRIBE(WorldMapCellModel) {
  FIELDS(Coordinate, GridType, TileSpriteOverride, DecorationPrefab, Height, EventDetail, IsStartPoint, IsEdge);
}

Shared<WorldMapCellModel> WorldMapCellModel::Copy() const {
  auto copy = Make<WorldMapCellModel>(Coordinate, GridType);
  copy->EventDetail.EventProbalityNames = EventDetail.EventProbalityNames;
  copy->IsStartPoint = IsStartPoint;
  copy->IsEdge = IsEdge;
  copy->TileSpriteOverride = TileSpriteOverride;
  copy->DecorationPrefab = DecorationPrefab;
  return copy;
}

void WorldMapCellModel::SetType(WorldMapECellType type) {
  if (std::exchange(GridType, type) != type) SetDirty();
}

}  // namespace gearlock
