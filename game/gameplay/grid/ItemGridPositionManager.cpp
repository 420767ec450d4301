#include "game/gameplay/grid/ItemGridPositionManager.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableAbsorberSet.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"
#include "game/stage/StageMarkers.h"
#include "game/tank/belts/ConveyorBeltSet.h"

namespace gearlock {

DESCRIBE(ItemGridPositionManager) {
  FIELDS(_prefabReplacerSet);
  OPERATIONS(OnStageActivated, OnStageDeactivated);
}

GameLocal<ItemGridPositionManager::Floor> ItemGridPositionManager::_floor;

namespace {

using Grid = ItemGridPositionManager;

int CellOf(float coordinate) {
  constexpr int kFarthest = 1'000'000;  // so that sums of cells don't overflow, whatever place a peer has named
  return Clamp(RoundToInt((coordinate - Grid::CellSize() / 2) / Grid::CellSize()), -kFarthest, kFarthest);
}

Ref<GameStageData> CurrentStage() {
  const Ref<StageDataVariable> variable = StageDataVariable::Get();
  return variable ? variable->CurrentGameStageData() : nullptr;
}

template <class T>
void RemoveCellsOf(const List<Ref<T>>& occupants, Grid::Cells& cells) {
  for (const Ref<T>& occupant : occupants)
    if (occupant) cells.Remove(Grid::GetIntGridPositionAt(occupant->Position()));
}

}  // namespace

// The table of the stage.

void ItemGridPositionManager::OnEnabled() {
  _instance = this;
  StageDataVariable::Get()->RegisteOnStageChange({this, &Self::OnStageActivated});
  OnStageActivated(CurrentStage());
  if (_prefabReplacerSet)
    WhileEnabled(_prefabReplacerSet->OnValueChange, {this, &Self::RefreshStageMinMaxBasedOnPrefabReplacer});
  WhileEnabled(VariableGetter::GetGrabableAbsorberSetActive()->onValueChange,
               {this, &Self::RefreshStageMinMaxBasedOnGrabableAbsorber});
}

void ItemGridPositionManager::OnDisabled() {
  StageDataVariable::Get()->UnregisterOnStageChange({this, &Self::OnStageActivated});
}

void ItemGridPositionManager::OnStageActivated(Ref<GameStageData> stage) {
  if (!stage) return;
  Floor& floor = *_floor;
  floor = {.size = stage->size, .isColliding = List<bool>(stage->size.x * stage->size.y), .min = stage->size};
  for (const TileInformation& tile : stage->tileInformations) {
    if (floor.Has(tile.pos))
      floor.isColliding[tile.pos.x * floor.size.y + tile.pos.y] = tile.type && tile.type->isColliding;
    else
      LogError("The stage \"" + stage->Name() + "\" has a tile outside its size");
  }
  for (const Vector2Int& cell : floor.OpenCells()) floor.Widen(cell);
  RefreshStageMinMaxBasedOnPrefabReplacer();
  RefreshStageMinMaxBasedOnGrabableAbsorber();
}

void ItemGridPositionManager::OnStageDeactivated(Ref<GameStageData>) { _floor->locks.Clear(); }

void ItemGridPositionManager::RefreshStageMinMaxBasedOnPrefabReplacer() {
  if (!_prefabReplacerSet) return;
  for (const Ref<StagePrefabReplacer>& replacer : _prefabReplacerSet->items)
    if (replacer) _floor->Widen(GetIntGridPositionAt(replacer->Position()));
}

void ItemGridPositionManager::RefreshStageMinMaxBasedOnGrabableAbsorber() {
  for (const Ref<GrabableAbsorber>& absorber : VariableGetter::GetGrabableAbsorberSetActive()->items())
    if (absorber) _floor->Widen(GetIntGridPositionAt(absorber->Position()));
}

Grid::Cells ItemGridPositionManager::Floor::OpenCells() const {
  Cells cells(size.x * size.y);
  int count = 0;
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y)
      if (IsOpen({x, y})) cells[count++] = {x, y};
  cells.Resize(count);
  return cells;
}

void ItemGridPositionManager::Floor::Widen(const Vector2Int& cell) {
  min = {std::min(min.x, cell.x), std::min(min.y, cell.y)};
  max = {std::max(max.x, cell.x), std::max(max.y, cell.y)};
}

// Between cells and the world.

float ItemGridPositionManager::CellSize() { return GlobalConstant::instance()->gridSize; }

Vector2Int ItemGridPositionManager::GetIntGridPositionAt(const Vector3& position) {
  return {CellOf(position.x), CellOf(position.z)};
}

Vector3 ItemGridPositionManager::GetWorldPositionByGrid(const Vector2Int& cell) {
  return Vector3(cell.x + 0.5f, 0, cell.y + 0.5f) * CellSize();
}

float ItemGridPositionManager::HorizontalPosToGridPos(float value) {
  return CellSize() / 2 + CellOf(value) * CellSize();
}

Vector3 ItemGridPositionManager::GetSnappedGridPositionAt(const Vector3& position) {
  return {HorizontalPosToGridPos(position.x), position.y, HorizontalPosToGridPos(position.z)};
}

Vector3 ItemGridPositionManager::GetSnappedDiagonalGridPositionAt(const Vector3& position) {
  const float size = CellSize();
  const float rising = RoundHalfEven((position.z + position.x) / (2 * size));
  const float falling = RoundHalfEven((position.z - position.x) / (2 * size));
  return {size * (rising - falling), position.y, size * (rising + falling)};
}

Vector3 ItemGridPositionManager::Snap(const Vector3& position) {
  return GlobalConstant::instance()->isDiagonalGrid ? GetSnappedDiagonalGridPositionAt(position)
                                                    : GetSnappedGridPositionAt(position);
}

Vector3 ItemGridPositionManager::GetDeltaInScreenPos() {
  auto onScreen = [](int x, int y) { return Camera::Main()->WorldToScreenPoint(GetWorldPositionByGrid({x, y})); };
  const Vector3 away = onScreen(0, 2) - onScreen(0, 1);
  return {onScreen(2, 0).x - onScreen(1, 0).x, away.y, away.z};
}

// Bounds and tiles.

bool ItemGridPositionManager::IsPuttingConveyorInsideGrid(const Vector2Int& cell) {
  const Floor& floor = *_floor;
  return cell.x >= floor.min.x && cell.x <= floor.max.x && cell.y >= floor.min.y && cell.y <= floor.max.y;
}

Vector2Int ItemGridPositionManager::ClampPositionToInsideGrid(const Vector2Int& cell) {
  const Floor& floor = *_floor;
  return {Clamp(cell.x, floor.min.x, floor.max.x), Clamp(cell.y, floor.min.y, floor.max.y)};
}

bool ItemGridPositionManager::IsPosColliding(const Vector2Int& cell) {
  if (!_instance) return true;
  return CurrentStage() && !_floor->IsOpen(cell);
}

bool ItemGridPositionManager::IsPosColliding(const Vector3& position) {
  return IsPosColliding(GetIntGridPositionAt(position));
}

bool ItemGridPositionManager::IsTileAccesibleByPlayer(const Vector2Int& cell) {
  if (!_instance || !_floor->Has(cell)) return false;
  return Cells{{-1, 0}, {1, 0}, {0, -1}, {0, 1}}.Any(
      [&](const Vector2Int& side) { return _floor->IsOpen(cell + side); });
}

// Landing.

List<Ref<Collider>> ItemGridPositionManager::OverlapCell(const Vector3& position, LayerMask layers,
                                                         const Quaternion& rotation) {
  const float half = 0.4f * CellSize();
  return Physics::OverlapBox(position, {half, 0.8f, half}, rotation, layers);
}

LayerMask ItemGridPositionManager::OccupyingLayers() {
  return LayerMask::Of({"Default", "Pickupables", "ConveyorBelt"});
}

GridItemOverlapResult ItemGridPositionManager::GetPuttinItemOnPositionInfo(const Vector3& position,
                                                                           const Ref<GrabableComponent>& item) {
  using enum GridItemOverlapResult;
  if (!item) return empty;
  if (!IsPuttingConveyorInsideGrid(GetIntGridPositionAt(position))) return outOfBound;

  const Quaternion turn = Quaternion::Euler(0, GlobalConstant::instance()->isDiagonalGrid ? 45 : 0, 0);
  bool isAccepted = false, isBlocked = false;
  for (const Ref<Collider>& collider : OverlapCell(position, OccupyingLayers(), turn)) {
    const Ref<GrabableComponent> occupant = collider->Find<GrabableComponent>();
    const Ref<GrabableAbsorber> absorber = collider->Find<GrabableAbsorber>();
    if (occupant && occupant != item && !occupant->airborne()) {
      if (occupant->weight <= item->weight) return overriding;
      isBlocked = true;
    }
    if (absorber && absorber->isAccepting(item->GetGrabableType()))
      isAccepted = true;
    else if (absorber || !occupant)
      isBlocked = true;
  }
  return isAccepted ? absorbed : isBlocked ? reflected : empty;
}

GridItemOverlapResult ItemGridPositionManager::GetPuttinItemOnPositionInfo(const Vector2Int& cell,
                                                                           const Ref<GrabableComponent>& item) {
  return GetPuttinItemOnPositionInfo(GetWorldPositionByGrid(cell), item);
}

// Free cells.

void ItemGridPositionManager::LockPosition(const Vector2Int& cell) { _floor->locks.Add(cell); }

void ItemGridPositionManager::UnlockPosition(const Vector2Int& cell) { _floor->locks.Remove(cell); }

Grid::Cells ItemGridPositionManager::GetAllEmptyTilePositions(const TileSearch& search) {
  const Ref<GlobalConstant> constant = GlobalConstant::instance();
  Cells cells = _floor->OpenCells();
  if (!search.allowOnConveyor) {
    for (const auto& belts : {constant->conveyorBeltSetGrabableGrounded, constant->conveyorBeltSetStaticGrounded})
      if (belts) RemoveCellsOf(belts->Items(), cells);
  }
  if (!search.allowOnInvalidLanding) RemoveCellsOf(StageInvalidLandingPos::ActiveInvalidLandingPos(), cells);
  if (!search.allowOnGrabable) RemoveCellsOf(constant->grabableOnGroudSet->items, cells);
  cells.RemoveWhere(
      [&](const Vector2Int& cell) { return _floor->locks.Contains(cell) || search.exceptions.Contains(cell); });
  return cells;
}

List<Vector3> ItemGridPositionManager::GetRandomEmptyTilePosition(int searchCount, const TileSearch& search) {
  Cells cells = GetAllEmptyTilePositions(search);
  List<Vector3> picked;
  while (picked.Count() < searchCount && !cells.IsEmpty()) {
    const int index = Random::Current().Range(0, cells.Count());
    picked.Add(GetWorldPositionByGrid(cells[index]));
    cells.RemoveAt(index);
  }
  return picked;
}

bool ItemGridPositionManager::GetRandomEmptyTilePosition(Vector3& outPosition, const TileSearch& search) {
  const List<Vector3> picked = GetRandomEmptyTilePosition(1, search);
  outPosition = picked.IsEmpty() ? Vector3() : picked.First();
  return !picked.IsEmpty();
}

Grid::Cells ItemGridPositionManager::GetSortedGridPositionByDistanceFromEpicenter(const Vector3& epicenter,
                                                                                  const Cells& gridPositions) {
  Cells cells = gridPositions;
  cells.Reverse();
  cells.Sort([&](const Vector2Int& a, const Vector2Int& b) {
    return Distance(epicenter, GetWorldPositionByGrid(a)) < Distance(epicenter, GetWorldPositionByGrid(b));
  });
  return cells;
}

bool ItemGridPositionManager::GetRandomEmptyTileWithEpicenter(Vector3& outPosition, const Vector3& epicenter,
                                                              float maxIdealDistance, const TileSearch& search) {
  outPosition = epicenter;
  Cells cells = GetSortedGridPositionByDistanceFromEpicenter(epicenter, GetAllEmptyTilePositions(search));
  if (cells.IsEmpty()) return false;
  auto distanceTo = [&](const Vector2Int& cell) { return Distance(epicenter, GetWorldPositionByGrid(cell)); };
  const float reach = std::max(distanceTo(cells.First()) + CellSize() / 2, maxIdealDistance);
  cells.RemoveWhere([&](const Vector2Int& cell) { return distanceTo(cell) > reach; });
  outPosition = GetWorldPositionByGrid(RandomItem(cells));
  return true;
}

DESCRIBE(ItemGridSnaping) {
  FIELDS(gridPosition);
  OPERATIONS(UpdatePosition);
}

void ItemGridSnaping::UpdatePosition() {
  SetPosition(Grid::GetWorldPositionByGrid(gridPosition) + Vector3::Up() * Position().y);
}

}  // namespace gearlock
