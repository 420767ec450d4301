#include "game/modifier/effects/PlacementEffects.h"

#include "engine/net/NetworkRunner.h"
#include "engine/object/Describe.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/GrabableSet.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/modifier/ModifierOnTankController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/stage/GameStage.h"
#include "game/stage/StageDataVariable.h"
#include "game/stage/StageMarkers.h"
#include "game/stage/objects/SlidingProps.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

namespace {

using Grid = ItemGridPositionManager;

void ExpectTemplate(const std::string& path, ContentFaults& faults) {
  if (!AssetStore::Load<SceneObject>(path)) faults.Add("there is no template \"" + path + "\"");
}

void Place(const Ref<SceneObject>& objectTemplate, const Vector3& position, GameStage& stage) {
  Ref<SceneObject> placed;
  if (!Role::IsConnected() || !objectTemplate->Find<NetworkObject>()) {
    placed = Copy(objectTemplate, {.parent = &stage.GetObject(), .position = position, .rotation = Quaternion()});
  } else if (Role::IsHost()) {
    const Ref<NetworkObject> spawned = Matchmaker::Instance->Runner()->Spawn(objectTemplate, position);
    if (!spawned) return LogWarning("Failed To Spawn Game Stage Network Object: " + objectTemplate->Name());
    placed = &spawned->GetObject();
    placed->SetParent(&stage.GetObject());
    stage.AddNetworkSpawnToList(spawned);
  }
  if (!placed) return;
  // Weight plates have counted by now what lies on them.
  if (const Ref<PipeAssembler> belt = placed->Find<PipeAssembler>()) belt->CheckAndAddTileEffector();
}

/// Nothing else is sent to its cells while the stage lasts.
void Stand(const Ref<SceneObject>& objectTemplate, const Vector3& position, const Vector2Int& size, GameStage& stage) {
  for (int x = 0; x < size.x; ++x)
    for (int y = 0; y < size.y; ++y) Grid::LockPosition(Grid::GetIntGridPositionAt(position) + Vector2Int{x, y});
  Place(objectTemplate, position, stage);
}

/// Where machines may yet come to stand, and heroes arrive.
Grid::Cells CellsOfPlaceholders() {
  Grid::Cells cells;
  for (const Ref<StagePrefabReplacer>& place : GlobalConstant::instance()->replacerAllSet->GetArray())
    cells.Add(Grid::GetIntGridPositionAt(place->Position()));
  for (const Ref<SceneObject>& entrance : SceneManager::FindAllByTag("Respawn"))
    cells.Add(Grid::GetIntGridPositionAt(entrance->Position()));
  return cells;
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
    // A raid has no line for them, and no shot beats its tank.
    if (StageDataVariable::Get()->CurrentStageModifier().Contains("Modifier_Raid")) return;
    Grid::Cells taken = CellsOfPlaceholders();
    for (const auto& marker : StageInvalidLandingPos::ActiveInvalidLandingPos())
      taken.Add(Grid::GetIntGridPositionAt(marker->Position()));
    // The grid doesn't know yet what was placed in this frame, and never a puck.
    for (const auto& thing : GlobalConstant::instance()->grabableActiveSet->items)
      if (thing) taken.Add(Grid::GetIntGridPositionAt(thing->Position()));
    for (const auto& puck : SceneManager::FindAll<StompableBouncingObject>())
      taken.Add(Grid::GetIntGridPositionAt(puck->Position()));
    Vector3 position;
    if (Grid::GetRandomEmptyTilePosition(position, {.exceptions = taken}))
      Place(objectTemplate, position, *stage);
    else
      LogInfo("no free cell for " + prefabResourcePath);
  } else if (const Ref<StagePrefabReplacer> placeholder = FindPlaceholder()) {
    Replace(placeholder, objectTemplate, stage);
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
