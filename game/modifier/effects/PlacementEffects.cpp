#include "game/modifier/effects/PlacementEffects.h"

#include "engine/net/NetworkRunner.h"
#include "engine/object/Describe.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/PrefabReplacerSet.h"
#include "game/data/registry/TankEnvironmentSet.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/modifier/ModifierController.h"
#include "game/modifier/ModifierOnTankController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/stage/GameStage.h"
#include "game/stage/StageMarkers.h"

namespace gearlock {

namespace {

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

}  // namespace

DESCRIBE(ModifierEffectStagePrefabInstantiator) {
  FIELDS(prefabResourcePath, prefabSize, isInteractible, isGrabablePrefab, environmentItemSet);
}

void ModifierEffectStagePrefabInstantiator::CheckContent(ContentFaults& faults) const {
  ExpectTemplate(prefabResourcePath, faults);
}

void ModifierEffectStagePrefabInstantiator::ExecuteEffectOnStage(Ref<GameStage> stage, Data, Controller) {
  const auto objectTemplate = AssetStore::Load<SceneObject>(prefabResourcePath);
  if (!objectTemplate) return Logger::Log("modifier object not found");
  if (isGrabablePrefab) {
    Vector3 position;
    if (ItemGridPositionManager::GetRandomEmptyTilePosition(position, false, false, true))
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
  Place(objectTemplate, position, *stage);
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
