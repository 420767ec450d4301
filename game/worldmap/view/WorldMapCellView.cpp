#include "game/worldmap/view/WorldMapCellView.h"

#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/worldmap/model/WorldMapECellType.h"

namespace gearlock {

DESCRIBE(WorldMapCellView) { OPERATIONS(Clean, DebugModel, DebugClearPrefab); }

void WorldMapCellView::Invalidate() {
  if (const Shared<WorldMapCellModel> cell = Model()) {
    SetCellVisual(*cell);
    cell->ActionOnIvalidate();
  }
  BaseView::Invalidate();
}

std::string WorldMapCellView::GetTileName(const WorldMapCellModel& cell) const {
  const bool isEmpty = cell.GridType == WorldMapECellType::Empty;
  const std::string folder = isEmpty ? "Empty/" : "Road/";
  if (!cell.TileSpriteOverride.empty() || cell.GridType == WorldMapECellType::Enemy)
    return folder + cell.TileSpriteOverride;
  return fmt::format("{}HexGrid-{}{}", folder, cell.Biome,
                     isEmpty ? Random::Current().Range(2, 5) : Random::Current().Range(0, 2));
}

void WorldMapCellView::SetCellVisual(WorldMapCellModel& cell) {
  constexpr float kLayerHeight = 0.7f;
  cell.SetTransform(&GetObject());
  GetObject().SetName(fmt::format("({},{})", cell.Coordinate.x, cell.Coordinate.z));
  Clean();
  _tile = NewObject("tileParent", &GetObject());
  const Ref<SceneObject> piece = AssetStore::Load<SceneObject>("World/Hexgrid/" + GetTileName(cell));
  if (!piece) return;
  for (int layer = 0; layer <= (cell.IsRoad() ? 0 : cell.Height); ++layer)
    Copy(piece,
         {.parent = _tile, .position = Position() + Vector3::Up() * (kLayerHeight * layer), .rotation = Quaternion()});
}

void WorldMapCellView::Clean() {
  if (_tile) Destroy(_tile);
}

void WorldMapCellView::DebugModel() {
  if (Model()) Logger::Log(Model()->GetInfo());
}

void WorldMapCellView::DebugClearPrefab() {
  if (Model()) Model()->SetDecor("");
}

}  // namespace gearlock
