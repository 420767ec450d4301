/*
 * Carries out orders to hang effects on objects or to remove them. An order to all goes through
 * the list of enabled spawners and reaches those that hold its id; each then loads the template,
 * finds the parent and spawns or destroys. Copies are remembered so that disabling the spawner can
 * remove them, and they keep the template's name so that later orders can find them.
 */
#include "game/presentation/effects/VFXSpawner.h"

#include "game/core/util/TransformExtension.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(VFXSpawner) {
  FIELDS(_IDs);
  OPERATIONS(ExecuteSpawnerData);
}

void VFXSpawner::OnEnabled() { activeSpawners->Add(this); }

void VFXSpawner::OnDisabled() {
  activeSpawners->Remove(this);
  // The list is emptied before the first effect is destroyed.
  for (const Ref<SceneObject>& effect : std::exchange(_managedVFX, {})) Destroy(effect);
}

void VFXSpawner::ExecuteVFXSpawnerData(Shared<VFXSpawnerData> data) {
  // Goes through a copy, because an order may enable or disable spawners and so change the list.
  for (const Ref<VFXSpawner>& spawner : List<Ref<VFXSpawner>>(*activeSpawners))
    if (spawner && spawner->_IDs.Contains(data->ID)) spawner->ExecuteSpawnerData(data);
}

void VFXSpawner::ExecuteSpawnerData(Shared<VFXSpawnerData> spawnData) {
  if (Role::IsClient()) return;
  // Orders to kill need the template as well, since its name tells which copies are meant.
  const Ref<SceneObject> effect = TryGetVFXResourceByPath(spawnData->VFXResourcePath);
  if (!effect) return LogInfo("VFXSpawner : fail to get VFX at " + spawnData->VFXResourcePath);

  Ref<SceneObject> parent = TransformExtension::FindDeepChild(&GetObject(), spawnData->TargetTransformParent);
  // An unknown parent name falls back to the spawner's own object.
  if (!parent) parent = &GetObject();
  switch (spawnData->SpawnDataType) {
    case VFXSpawnerDataType::spawn:
      return Spawn(effect, parent, *spawnData);
    case VFXSpawnerDataType::killOne:
      return Destroy(TransformExtension::FindShallowChild(parent, effect->Name()));
    case VFXSpawnerDataType::killAll:
      for (const Ref<SceneObject>& copy : TransformExtension::FindShallowChilds(parent, effect->Name())) Destroy(copy);
  }
}

void VFXSpawner::Spawn(Ref<SceneObject> effect, Ref<SceneObject> parent, const VFXSpawnerData& spawnData) {
  const Ref<SceneObject> copy = Copy(effect, {.parent = parent});
  copy->SetName(effect->Name());  // orders to kill go by this name
  copy->SetLocalPosition(spawnData.TargetLocalPosition);
  copy->SetLocalScale(spawnData.TargetScale);
  // Effects that ended by themselves leave empty references, which would pile up here.
  _managedVFX.RemoveWhere([](const Ref<SceneObject>& managed) { return !managed; });
  _managedVFX.Add(copy);
  if (const auto relay = ProjectileMgrRPC::OnHost()) relay->SpawnVFXNetwork(copy, spawnData.VFXResourcePath, false);
}

}  // namespace gearlock
