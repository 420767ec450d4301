/*
 * Stores the cells of the running map and extends it eastward, section by section. Each cell sits
 * both in a list, which keeps the order of making, and in a dictionary keyed by hex coordinate,
 * and the two have to change together. Roads and empty stretches are laid from the easternmost
 * road cell found so far, so a section's cells must be in place before anything is added after it.
 * The rest frames the newest section for the overview camera and lets scripted steps change single
 * cells.
 */
#include "game/worldmap/model/WorldMapCellVariable.h"

#include "engine/math/Rect.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionBiome.h"
#include "game/data/definitions/WorldEventDatabase.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/worldmap/buildings/FactionBuildingController.h"
#include "game/worldmap/decoration/DecorationPlacerDatabase.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/generation/WorldMapPCGenerator.h"
#include "game/worldmap/model/HexCoordinates.h"
#include "game/worldmap/model/HexMetrics.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/view/WorldMapCellView.h"

namespace gearlock {

DESCRIBE(WorldMapCellVariable) { OPERATIONS(Clear); }

Shared<WorldMapCellModel> WorldMapCellVariable::GetCellData(int x, int z, bool isInstantiateDummyIfNull) {
  // A known cell is returned as it is, whatever its type, so asking for a cell never resets it.
  if (const Shared<WorldMapCellModel>* known = _worldHexDict.Find({x, z})) return *known;
  if (!isInstantiateDummyIfNull) return nullptr;
  // Enters the new cell in the list and the dictionary at once. In just one of them, it would be
  // missed either by lookups or by walks over WorldHexes.
  return _worldHexDict.Add({x, z},
                           _worldCells.Add(Make<WorldMapCellModel>(HexCoordinates{x, z}, WorldMapECellType::Empty)));
}

void WorldMapCellVariable::ForAllHexCells(const Callback<void(Shared<WorldMapCellModel>)>& visit) {
  // Goes by index and asks for the count anew each round, so cells added by the visitor neither
  // break the loop nor get left out.
  for (int i = 0; i < _worldHexDict.Count(); ++i) visit(_worldHexDict.EntryAt(i).value);
}

void WorldMapCellVariable::ClearWorldHexes() {
  _worldCells.Clear();
  _worldHexDict.Clear();
  // These would otherwise keep two cells of the old map alive. LastEdgeX isn't touched here; Init
  // resets it.
  _currentIntersectionStartGrid = _currentIntersectionEndGrid = nullptr;
}

// Sprites, decorations and events already drawn stay; only the type, the candidates and the edge
// mark are reset.
void WorldMapCellVariable::ResetAllCell() {
  ForAllHexCells([](Shared<WorldMapCellModel> cell) {
    cell->SetType(WorldMapECellType::Empty);
    cell->RemoveAllEventProbability();
    cell->IsEdge = false;
  });
}

void WorldMapCellVariable::SetGrids(const WorldMapCells& cells, Vector2Int offset) {
  OffsetPosition = offset;
  // Walks a copy of the list, because the caller may pass WorldHexes() itself, which grows inside
  // the loop.
  for (const Shared<WorldMapCellModel>& authored : WorldMapCells(cells)) {
    const Shared<WorldMapCellModel> cell = authored->Copy();
    // Shifts the copy and not the authored cell, and does so before the key is taken: authored (2,
    // 1) with offset (10, 0) is filed under (12, 1).
    cell->AddOffset(offset);
    _worldCells.Add(cell);
    _worldHexDict.Set(cell->Coordinate.Vec2Coord(), cell);
  }
}

void WorldMapCellVariable::RemoveAllWorldGridPerType(WorldMapECellType type) {
  _worldHexDict.RemoveWhere([&](const auto& entry) { return entry.value->GridType == type; });
  _worldCells.RemoveWhere([&](const Shared<WorldMapCellModel>& cell) { return cell->GridType == type; });
}

void WorldMapCellVariable::GenerateEmpty(Vector2Int size, Vector2Int offset) {
  const int half = size.y / 2;
  for (int i = 0; i < size.y; ++i) {
    // Counts up from the offset's row to the half, then down below it: with size.y = 5 the rows
    // are 0, 1, 2, -1, -2 from the offset, with 4 they are 0, 1, 2, -1.
    const int row = offset.y + (i <= half ? i : half - i);
    GenerateEmptyRange({offset.x, row}, {offset.x + size.x - 1, row});
  }
}

// Fills gaps only, since cells that exist are left alone; ranges may therefore overlap. A min
// beyond max makes nothing.
void WorldMapCellVariable::GenerateEmptyRange(Vector2Int min, Vector2Int max) {
  for (int row = min.y; row <= max.y; ++row)
    for (int column = min.x; column <= max.x; ++column)
      GetCellData(HexMetrics::FlatCoord2HexCoord(static_cast<float>(column), row));
}

// What follows a section

Vector2Int WorldMapCellVariable::GetCurrentSectionEdgePosition() const {
  Vector2Int edge{-1, -1};
  float furthest = -1;
  for (const Shared<WorldMapCellModel>& cell : _worldCells) {
    // Compares flat columns, because a hex x alone doesn't tell how far east a cell lies in
    // another row. Of two roads equally far east, the one made first wins.
    if (!cell->IsRoad() || cell->GetTrueCoordinate().x <= furthest) continue;
    furthest = cell->GetTrueCoordinate().x;
    edge = cell->Coordinate.Vec2Coord();
  }
  return edge;
}

// Cells already there get the new type but keep their sprite and decoration.
void WorldMapCellVariable::LayBand(Vector2Int from, int length, WorldMapECellType middle) {
  const int halfWidth = GlobalConstant::instance()->WorldIntersectionHalfWidth;
  // Each hex row leans half a column east, which the rounded-up half row takes back. For column 1,
  // rows -2 to 2 get x offsets of 2, 1, 1, 0 and 0, so the band's end stays upright to within half
  // a column.
  for (int column = 1; column <= length; ++column)
    for (int row = -halfWidth; row <= halfWidth; ++row)
      GetCellData(from + Vector2Int(column - CeilToInt(row / 2.0), row))
          ->SetType(row == 0 ? middle : WorldMapECellType::Empty);
}

void WorldMapCellVariable::LayRoadAfter(Vector2Int edge, int length) {
  LayBand(edge, length, WorldMapECellType::Road);
  _currentLastRoadPosition = {edge.x + length, edge.y};
  // Needs a length of at least 1; the start and end are then cells the band has just made, and
  // with length 1 they are the same cell.
  _currentIntersectionStartGrid = GetCellData({edge.x + 1, edge.y});
  _currentIntersectionEndGrid = GetCellData(_currentLastRoadPosition);
}

void WorldMapCellVariable::AddIntersectionCells(const Shared<MissionBiome>& section) {
  const Vector2Int edge = GetCurrentSectionEdgePosition();
  const int length = GlobalConstant::instance()->WorldIntersectionLength;
  LayRoadAfter(edge, length);
  // The division drops the remainder: for length 6 the cutscene's event goes on the third road
  // cell, for length 7 as well.
  if (section && section->HasEndingSectionCutscene())
    GetCellData({edge.x + length / 2, edge.y})
        ->AddEventProbability(WorldEventDatabase::Get()->ActionMidIntersectionName());
}

void WorldMapCellVariable::AddItemMissionRoad() {
  const GlobalConstant& constants = *GlobalConstant::instance();
  LayRoadAfter(GetCurrentSectionEdgePosition(), constants.WorldGetMissionItemRoadLength);
  // Replaces the whole list, so the item is the only candidate and the draw can't pick anything
  // else.
  _currentIntersectionEndGrid->EventDetail.EventProbalityNames = {WorldEventDatabase::Get()->GetMissionItemName()};
  LayBand(_currentLastRoadPosition, constants.WorldGetMissionItemEmptyLength, WorldMapECellType::Empty);
}

void WorldMapCellVariable::AddEmptyEnd() {
  const Vector2Int edge = GetCurrentSectionEdgePosition();
  // Reset first, so that with a length of 0 both end as none and not as cells of an earlier
  // intersection.
  _currentIntersectionStartGrid = _currentIntersectionEndGrid = nullptr;
  for (int column = 1; column <= GlobalConstant::instance()->WorldGetMissionItemEmptyLength; ++column) {
    // Sets no type: a cell that already exists here keeps its own.
    _currentIntersectionEndGrid = GetCellData({edge.x + column, edge.y});
    if (column == 1) _currentIntersectionStartGrid = _currentIntersectionEndGrid;
  }
}

void WorldMapCellVariable::AddStartBase() {
  // Goes west from the spawn cell, which must be set beforehand. With the spawn at (5, 0), cells
  // 5, 4 and 3 become road and cell 2 holds the base.
  constexpr int kDriveLength = 3;
  for (int behind = 0; behind <= kDriveLength; ++behind) {
    const bool isBase = behind == kDriveLength;
    const Vector2Int hex = TankSpawnCoordinate - Vector2Int(behind, 0);
    GetCellData(hex)->SetType(isBase ? WorldMapECellType::Empty : WorldMapECellType::Road);
    GetCellData(hex)->SetOverrideImage("");
    WorldMapDecorationManager::Instance()->Place(isBase ? "Building_Base" : "Zonk", hex);
  }
}

void WorldMapCellVariable::CalculateSize(const WorldMapCells& cells) {
  // Only rows with a road, a decoration or a tile sprite count, on either side of row 0. A
  // furthest row of 3 gives 2 * (3 + 4) = 14 rows; with no such cell it is 2 * (-1 + 4) = 6.
  int furthestRow = -1;
  for (const Shared<WorldMapCellModel>& cell : cells)
    if (cell->IsRoad() || !cell->DecorationPrefab.empty() || !cell->TileSpriteOverride.empty())
      furthestRow = std::max(furthestRow, std::abs(cell->Coordinate.z));
  const Vector2Int edge = GetCurrentSectionEdgePosition();
  const int nextColumn = edge.x + edge.y / 2 + 1;
  // The width runs from where the previous section ended. With LastEdgeX at 13 and the last road
  // at hex (24, 2), the next column is 24 + 1 + 1 = 26 and the width 13. Call this once per
  // section, as a repeat would measure a width of 0.
  GridSize = {nextColumn - LastEdgeX, 2 * (furthestRow + 4)};
  LastEdgeX = nextColumn;
}

// The overview

void WorldMapCellVariable::SetZoomoutData(Vector2 offset, float size, Vector2 minFlat, Vector2 maxFlat) {
  ZoomoutOffset = offset;
  ZoomoutOrtoSize = size;
  ZoomoutMinWorldPos = HexMetrics::HexFlatCoord2WorldPos(minFlat.x, minFlat.y);
  ZoomoutMaxWorldPos = HexMetrics::HexFlatCoord2WorldPos(maxFlat.x, maxFlat.y);
  WorldMapExtension::GetCurrentWorldZoomBoundary()->SetValue(
      Rect::MinMax(ZoomoutMinWorldPos.XZ(), ZoomoutMaxWorldPos.XZ()));
}

float WorldMapCellVariable::GetZoomOutCameraOrthoSize() const {
  constexpr float kForeshortening = 0.65f;  // of the ground, as the map's camera sees it
  // An orthographic size is half the height of the view: a section 20 units deep gives 20 * 0.65 /
  // 2 = 6.5.
  return std::abs(ZoomoutMinWorldPos.z - ZoomoutMaxWorldPos.z) * kForeshortening / 2;
}

Vector3 WorldMapCellVariable::GetZoomOutCameraPos(const Camera& camera, float distance) const {
  const float halfWidth = GetZoomOutCameraOrthoSize() * camera.Aspect();
  const Vector3 middle = (ZoomoutMinWorldPos + ZoomoutMaxWorldPos) / 2;
  const float leftmost = ZoomoutMinWorldPos.x + halfWidth, rightmost = ZoomoutMaxWorldPos.x - halfWidth;
  float x = leftmost;
  // A section narrower than the view is centred. Otherwise the view's left edge is put one and a
  // half columns west of the tank, and the clamp keeps both edges within the section; without a
  // tank it starts at the west end.
  if (leftmost > rightmost)
    x = middle.x;
  else if (const std::optional<Vector3> tank = WorldMapExtension::TankPosition())
    x = Clamp(tank->x - 1.5f * HexMetrics::kColumnPitch + halfWidth, leftmost, rightmost);
  // Backs away from the ground point along the line of sight, so that point stays in the middle of
  // the picture.
  return Vector3(x, 0, middle.z) - camera.GetObject().Forward() * distance;
}

// Scripted actions

Ref<SceneObject> WorldMapCellVariable::SetDecorationOnRoadEndGrid(const std::string& templateName, Vector2Int pivot,
                                                                  Vector2Int offset,
                                                                  const std::string& startingAnimation,
                                                                  Callback<void(Ref<SceneObject>)> onCellDrawn) {
  const Shared<WorldMapCellModel> cell = GetCellData(pivot + offset);
  // Replaces any earlier action. It captures a plain pointer because the cell itself owns the
  // callback, and a shared one would keep the cell alive through itself.
  cell->ActionOnIvalidate = [drawn = cell.Get(), onCellDrawn] { onCellDrawn(drawn->ObjectTransform); };
  const Ref<SceneObject> decoration = WorldMapDecorationManager::Instance()->Place(templateName, pivot + offset);
  // Nothing placed means no draining and no building to set up, and the callers below skip their
  // visuals too.
  if (!decoration) return {};
  cell->Drain();
  if (const Ref<FactionBuildingController> building = decoration->FindBelow<FactionBuildingController>(true)) {
    building->SetAsMissionBuilding(EFactionBuildingState::Destroyed);
    building->SetBuildingAnimation(startingAnimation, {}, {});
  }
  if (const Ref<WorldMapCellView> view = decoration->Find<WorldMapCellView>()) view->Invalidate();
  return decoration;
}

void WorldMapCellVariable::SetTankOnRoadEndGrid(const std::string& tankName, Vector2Int pivot, Vector2Int offset) {
  const Ref<SceneObject> decoration = SetDecorationOnRoadEndGrid("Deco_Tank", pivot, offset);
  if (const auto building = decoration ? decoration->FindBelow<FactionBuildingAsTankController>(true) : nullptr) {
    building->DisableOnEnable();
    building->SetTankVisual(tankName);
  }
}

void WorldMapCellVariable::SetItemOnRoadEndGrid(const std::string& itemName, Vector2Int pivot, Vector2Int offset) {
  const Ref<SceneObject> decoration = SetDecorationOnRoadEndGrid("Deco_MissionItem", pivot, offset);
  if (const auto building = decoration ? decoration->FindBelow<FactionBuildingAsItemController>(true) : nullptr)
    building->SetItemVisual(itemName);
}

void WorldMapCellVariable::SetPatternOnRoadEndGrid(const std::string& patternName, Vector2Int pivot, Vector2Int offset,
                                                   bool force) {
  // If the database has no entry for the name, the map stays as it is.
  if (const Shared<DecorationPlacerData> entry = DecorationPlacerDatabase::GetDatabase()->GetData(patternName))
    WorldMapPCGenerator::ApplyPatternAtCoordinate(*this, entry->Pattern, pivot + offset, force);
}

}  // namespace gearlock
