/*
 * Keeps the state of one map cell and tells its listeners when that state changes. The setters
 * store a value and then signal through SetDirty, while Copy and SetEvent write fields without
 * signalling. Candidate event names gather in EventDetail first, and SetEvent later turns them
 * into the cell's actual event.
 */
#include "game/worldmap/model/WorldMapCellModel.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "game/data/definitions/WorldEventDatabase.h"

namespace gearlock {

DESCRIBE(WorldMapCellModel) {
  FIELDS(Coordinate, GridType, TileSpriteOverride, DecorationPrefab, Height, EventDetail, IsStartPoint, IsEdge);
}

Shared<WorldMapCellModel> WorldMapCellModel::Copy() const {
  // Biome, drawn event, occupancy and callbacks start at their defaults, so the copy of a cell
  // whose event is already drawn can draw its own.
  auto copy = Make<WorldMapCellModel>(Coordinate, GridType);
  copy->EventDetail.EventProbalityNames = EventDetail.EventProbalityNames;
  copy->IsStartPoint = IsStartPoint;
  copy->IsEdge = IsEdge;
  copy->TileSpriteOverride = TileSpriteOverride;
  copy->DecorationPrefab = DecorationPrefab;
  return copy;
}

void WorldMapCellModel::Clear() {
  GridType = WorldMapECellType::Empty;
  EventDetail.EventProbalityNames.Clear();
  IsEdge = false;
  TileSpriteOverride.clear();
  DecorationPrefab.clear();
  SetDirty();
  // Comes last, so listeners find the fields already reset.
  OnClear();
}

void WorldMapCellModel::ClearDelegateEvent() {
  OnClear.Clear();
  OnDirty.Clear();
}

void WorldMapCellModel::SetType(WorldMapECellType type) {
  // The exchange hands back the old type, so setting Road on a road cell signals nothing.
  if (std::exchange(GridType, type) != type) SetDirty();
}

void WorldMapCellModel::SetBiome(std::string biome) {
  Biome = std::move(biome);
  SetDirty();
}

void WorldMapCellModel::SetOverrideImage(std::string name) {
  TileSpriteOverride = std::move(name);
  SetDirty();
}

void WorldMapCellModel::Drain() {
  if (TileSpriteOverride.find("water") != std::string::npos) SetOverrideImage("");
}

void WorldMapCellModel::SetEdge(bool isEdge) {
  IsEdge = isEdge;
  SetDirty();
}

void WorldMapCellModel::SetDecor(std::string name) {
  DecorationPrefab = std::move(name);
  SetDirty();
}

void WorldMapCellModel::SetActionOnInvalidate(Callback<void()> action) {
  ActionOnIvalidate = std::move(action);
  SetDirty();
}

void WorldMapCellModel::AddEventProbability(std::string name) {
  EventDetail.EventProbalityNames.Add(std::move(name));
  SetDirty();
}

void WorldMapCellModel::RemoveEventProbability(const std::string& name) {
  EventDetail.EventProbalityNames.Remove(name);
  SetDirty();
}

void WorldMapCellModel::RemoveAllEventProbability() {
  EventDetail.EventProbalityNames.Clear();
  SetDirty();
}

void WorldMapCellModel::SetEvent() {
  // With no candidates an earlier CellEvent stays. EventInitiated is set either way: it tells that
  // the draw took place, not that there is an event.
  if (!EventDetail.EventProbalityNames.IsEmpty())
    CellEvent = WorldEventDatabase::InstantiateEventModel(EventDetail, Coordinate);
  EventInitiated = true;
}

Vector2 WorldMapCellModel::GetTrueCoordinate() const {
  const Vector2 hex = Coordinate.Vec2Coord();
  // Hex (3, 0) gives column 3, while (3, 2) and (3, 3) both give 3 + 1 + 0.5 = 4.5. The floor
  // rounds down for negative rows too: (3, -1) gives 2.5.
  return Coordinate.z == 0 ? hex : Vector2(hex.x + std::floor(hex.y / 2) + 0.5f, hex.y);
}

std::string WorldMapCellModel::GetAllProbability() const {
  std::string lines;
  for (const std::string& name : EventDetail.EventProbalityNames) lines += name + "\n";
  return lines;
}

std::string WorldMapCellModel::GetInfo() const {
  return FormatPattern("Gridtype : {0}\nTile : {1}\nDeco : {2}", NameOf(GridType), TileSpriteOverride,
                       DecorationPrefab);
}

}  // namespace gearlock
