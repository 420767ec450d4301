#include "game/worldmap/view/HexGrid.h"

#include "engine/object/Describe.h"
#include "game/worldmap/model/HexMetrics.h"

namespace gearlock {

DESCRIBE(HexCell) { FIELDS(coordinates); }
DESCRIBE(HexCellVisual) { FIELDS(visualBaseColor); }

HexGrid::HexGrid(const std::string& cellTemplatePath, Ref<SceneObject> parent)
    : _cellTemplate(AssetStore::Load<SceneObject>(cellTemplatePath)), _parent(parent) {}

Ref<SceneObject> HexGrid::Pool() {
  if (!_pool) _pool = NewObject("Hex Pool", _parent);
  return _pool;
}

Ref<HexCell> HexGrid::CreateCell(int x, int z, bool isUsingFlatCoordinate) {
  const Ref<SceneObject> object = Pool()->ChildCount() > 0 ? _pool->Child(0) : Copy(_cellTemplate, {.parent = _parent});
  if (object->Parent() != _parent) object->SetParent(_parent);
  object->SetActive(true);
  const Ref<HexCell> cell = object->Find<HexCell>();
  cell->coordinates = isUsingFlatCoordinate ? HexCoordinates::FromOffsetFlatCoordinates(x, z) : HexCoordinates{x, z};
  object->SetLocalPosition(HexMetrics::HexCoord2WorldPos(cell->coordinates.Vec2Coord()));
  return cell;
}

void HexGrid::ReturnCell(Ref<HexCell> cell) {
  cell->SetActive(false);
  cell->GetObject().SetParent(Pool());
}

void HexGrid::ReturnCell(Ref<SceneObject> object) {
  if (const Ref<HexCell> cell = object->Find<HexCell>(); cell && object->Parent() != Pool()) ReturnCell(cell);
}

}  // namespace gearlock
