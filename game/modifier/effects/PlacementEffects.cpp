#include "game/modifier/effects/PlacementEffects.h"

#include "engine/net/NetworkRunner.h"
#include "engine/object/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/ModifierOnTankController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/stage/GameStage.h"
#include "game/stage/StageMarkers.h"
#include "game/stage/TankHull.h"
#include "game/stage/objects/SlidingProps.h"

namespace gearlock {

namespace {

using Grid = ItemGridPositionManager;

void ExpectTemplate(const std::string& path, ContentFaults& faults) {
  if (!AssetStore::Load<SceneObject>(path)) faults.Add("there is no template \"" + path + "\"");
}

void Place(const Ref<SceneObject>& objectTemplate, const Vector3& position, GameStage& stage) {
  if (!Role::IsConnected() || !objectTemplate->Find<NetworkObject>()) {
    Copy(objectTemplate, {.parent = &stage.GetObject(), .position = position, .rotation = Quaternion()});
  } else if (Role::IsHost()) {
    const Ref<NetworkObject> spawned = Matchmaker::Instance->Runner()->Spawn(objectTemplate, position);
    if (!spawned) return LogWarning("Failed To Spawn Game Stage Network Object: " + objectTemplate->Name());
    spawned->GetObject().SetParent(&stage.GetObject());
    stage.AddNetworkSpawnToList(spawned);
  }
}

/// Nothing else is sent to its cells while the stage lasts.
void Stand(const Ref<SceneObject>& objectTemplate, const Vector3& position, const Vector2Int& size, GameStage& stage) {
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y) Grid::LockPosition(Grid::GetIntGridPositionAt(position) + Vector2Int{x, y});
  Place(objectTemplate, position, stage);
}

/// Where machines may yet come to stand.
Grid::Cells CellsOfPlaceholders() {
  Grid::Cells cells;
  for (const Ref<StagePrefabReplacer>& place : GlobalConstant::instance()->replacerAllSet->GetArray())
    cells.Add(Grid::GetIntGridPositionAt(place->Position()));
  return cells;
}

Grid::Cells CellsOfThings() {
  Grid::Cells cells;
  for (const auto& thing : GlobalConstant::instance()->grabableActiveSet->items)
    if (thing) cells.Add(Grid::GetIntGridPositionAt(thing->Position()));
  for (const auto& puck : SceneManager::FindAll<StompableBouncingObject>())
    cells.Add(Grid::GetIntGridPositionAt(puck->Position()));
  return cells;
}

Grid::Cells Beside(const Vector2Int& cell, const Grid::Cells& floor) {
  Grid::Cells sides;
  for (const Vector2Int& side : {Vector2Int{1, 0}, {-1, 0}, {0, 1}, {0, -1}})
    if (floor.Contains(cell + side)) sides.Add(cell + side);
  return sides;
}

/// Whether one could still walk from each side of the cell to the others if something stood there. Nobody walks where
/// things lie, but one must get at them, and they may be carried off.
bool HasWayRound(const Vector2Int& cell) {
  Grid::Cells covered = CellsOfPlaceholders();
  covered.AddRange(CellsOfThings());
  const Grid::Cells open = Grid::GetAllEmptyTilePositions(false, true, {cell});
  Grid::Cells floor = open;
  floor.RemoveWhere([&](const Vector2Int& place) { return covered.Contains(place); });
  Grid::Cells reached = Beside(cell, floor);
  if (reached.IsEmpty()) return false;
  reached = {reached.First()};
  for (int i = 0; i < reached.Count(); ++i)
    for (const Vector2Int& next : Beside(reached[i], floor))
      if (!reached.Contains(next)) reached.Add(next);
  return !Beside(cell, open).Any([&](const Vector2Int& side) {
    return covered.Contains(side) ? Beside(side, reached).IsEmpty() : !reached.Contains(side);
  });
}

/// For what can be carried. On a trampoline a belt would end the line, and in a doorway it would shut the crew in.
std::optional<Vector3> FindRoomOnFloor() {
  Grid::Cells taken = CellsOfPlaceholders();
  taken.AddRange(CellsOfThings());
  for (const auto& marker : StageInvalidLandingPos::ActiveInvalidLandingPos())
    taken.Add(Grid::GetIntGridPositionAt(marker->Position()));
  Grid::Cells free = Grid::GetAllEmptyTilePositions(false, true, taken);
  if (free.IsEmpty()) return {};
  const Vector2Int makeshift = RandomItem(free);
  while (!free.IsEmpty()) {
    const Vector2Int cell = RandomItem(free);
    if (HasWayRound(cell)) return Grid::GetWorldPositionByGrid(cell);
    free.Remove(cell);
  }
  return Grid::GetWorldPositionByGrid(makeshift);
}

/// A free cell along the tank's back wall, or else its front wall, with room to stand before it. Only a full floor
/// makes it one that shuts somebody in.
std::optional<Vector3> FindRoomAtWall(const GameStage& stage) {
  if (!stage.GetObject().FindBelow<TankHull>()) return {};
  const Grid::Cells free = Grid::GetAllEmptyTilePositions(false, false, CellsOfPlaceholders(), false, false);
  std::optional<Vector3> makeshift;
  for (const Vector2Int& toWall : {Vector2Int{0, 1}, Vector2Int{0, -1}})
    for (const Vector2Int& cell : free) {
      if (Grid::IsPuttingConveyorInsideGrid(cell + toWall) || !free.Contains(cell - toWall)) continue;
      const Vector3 position = Grid::GetWorldPositionByGrid(cell);
      if (!Grid::OverlapCell(position, Grid::OccupyingLayers()).IsEmpty()) continue;
      if (HasWayRound(cell)) return position;
      if (!makeshift) makeshift = position;
    }
  return makeshift;
}

}  // namespace

DESCRIBE(ModifierEffectStagePrefabInstantiator) {
  FIELDS(prefabResourcePath, prefabSize, isInteractible, isGrabablePrefab, environmentItemSet);
}

void ModifierEffectStagePrefabInstantiator::CheckContent(ContentFaults& faults) const {
  ExpectTemplate(prefabResourcePath, faults);
  const auto machine = AssetStore::Load<SceneObject>(prefabResourcePath);
  if (machine && !machine->Find<NetworkObject>() && machine->FindBelow<NetworkBehaviour>(true))
    faults.Add("\"" + prefabResourcePath + "\" has no NetworkObject, so every guest would have one of its own");
}

void ModifierEffectStagePrefabInstantiator::ExecuteEffectOnStage(Ref<GameStage> stage, Data, Controller) {
  const auto objectTemplate = AssetStore::Load<SceneObject>(prefabResourcePath);
  if (!objectTemplate) return Logger::Log("modifier object not found");
  if (isGrabablePrefab) {
    if (const auto room = FindRoomOnFloor())
      Place(objectTemplate, *room, *stage);
    else
      LogInfo("no free cell for " + prefabResourcePath);
  } else if (const Ref<StagePrefabReplacer> placeholder = FindPlaceholder()) {
    Replace(placeholder, objectTemplate, stage);
  } else if (const auto room = FindRoomAtWall(*stage); room && prefabSize == Vector2Int{1, 1}) {
    if (Role::IsHostOrOffline()) Stand(objectTemplate, *room, prefabSize, *stage);
  } else {
    Logger::Log(isInteractible ? "don't find place for interactible replacer"
                               : "don't find place for non-interactible replacer");
  }
}

Ref<StagePrefabReplacer> ModifierEffectStagePrefabInstantiator::FindPlaceholder() const {
  const Ref<GlobalConstant> constant = GlobalConstant::instance();
  if (!isInteractible)
    if (const auto outOfReach = constant->replacerNonInteractibleSet->GetObjectWithSize(prefabSize)) return outOfReach;
  return constant->replacerInteractibleSet->GetObjectWithSize(prefabSize);
}

void ModifierEffectStagePrefabInstantiator::Replace(Ref<StagePrefabReplacer> target, Ref<SceneObject> objectTemplate,
                                                    Ref<GameStage> stage) const {
  const Vector3 position = target->Position();
  if (environmentItemSet) environmentItemSet->ClearFootprint(position, target->prefabSize);
  target->SetActive(false);  // leaves its sets now, before the next modifier looks for a place
  Destroy(&target->GetObject());
  Stand(objectTemplate, position, prefabSize, *stage);
}

DESCRIBE(ModifierEffectTankPrefabInstantiator) { FIELDS(prefabResourcePath, attachedBodyPart); }

void ModifierEffectTankPrefabInstantiator::CheckContent(ContentFaults& faults) const {
  ExpectTemplate(prefabResourcePath, faults);
}

void ModifierEffectTankPrefabInstantiator::ExecuteEffectOnModOnTank(Ref<ModifierOnTankController> holder, Data,
                                                                    Controller) {
  const auto objectTemplate = AssetStore::Load<SceneObject>(prefabResourcePath);
  if (!objectTemplate) return Logger::Log("modifier object not found");
  holder->AttachObject(objectTemplate, attachedBodyPart);
}

}  // namespace gearlock
