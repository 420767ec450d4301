/*
 * Moves the object to the observed one's position, leaving its rotation alone, and replicates the
 * host's wish to keep it across scene loads.
 */
#include "game/session/spawn/ParentNetworkedObject.h"

#include "engine/net/Describe.h"
#include "engine/scene/Scenes.h"

namespace gearlock {

DESCRIBE(ParentNetworkedObject) { REPLICATED_WITH_NOTICE(_persistentOnLoad, OnPersistentOnLoadChanged); }

void ParentNetworkedObject::Follow() {
  if (_observedTransform) SetPosition(_observedTransform->Position());
}

void ParentNetworkedObject::SetPersistentOnLoad(bool enabled) {
  if (HasStateAuthority()) _persistentOnLoad = enabled;
}

// OnSpawned calls this too, for a flag that was set before the object spawned here.
void ParentNetworkedObject::OnPersistentOnLoadChanged() {
  if (_persistentOnLoad) SceneManager::KeepAcrossLoads(GetObject());
}

}  // namespace gearlock
