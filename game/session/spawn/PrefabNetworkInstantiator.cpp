/*
 * Creates one object for each listed template at this component's position, through the session's
 * runner when connected and as a plain local copy otherwise.
 */
#include "game/session/spawn/PrefabNetworkInstantiator.h"

#include "engine/object/Describe.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

DESCRIBE(PrefabNetworkInstantiator) {
  FIELDS(prefabsToInstantiate, _spawnOnEnabled);
  OPERATIONS(Spawn);
}

void PrefabNetworkInstantiator::OnEnabled() {
  LogInfo("prefab network instantiator enabled");
  if (_spawnOnEnabled) Spawn();
}

// Each call adds a new set and leaves earlier ones standing. Clients return at once, as the host's
// spawns reach them through the network.
void PrefabNetworkInstantiator::Spawn() {
  if (Role::IsClient()) return;
  for (const Ref<NetworkBehaviour>& prefab : prefabsToInstantiate) {
    // An empty slot or a failed spawn doesn't keep the remaining templates from being made.
    if (!prefab) continue;
    if (!Role::IsConnected())
      _activeObjects.Add(Copy(prefab, {.position = Position(), .rotation = Quaternion()}));
    else if (const Ref<NetworkObject> spawned = Matchmaker::Instance->Runner()->Spawn(prefab, Position()))
      _activeObjects.Add(spawned->Find<NetworkBehaviour>());
    else
      LogWarning("Fail To Spawn Network Object " + prefab->Name() + ": Failed");
  }
}

}  // namespace gearlock
