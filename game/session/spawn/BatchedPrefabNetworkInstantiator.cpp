/*
 * Enters itself with the manager the first time it is enabled on the host, and leaves on
 * destruction or, unless _staysWhileHidden is set, already when disabled.
 */
#include "game/session/spawn/BatchedPrefabNetworkInstantiator.h"

#include "engine/object/Describe.h"
#include "game/session/Role.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiatorManager.h"
#include "game/session/spawn/PrefabDatabase.h"

namespace gearlock {

DESCRIBE(BatchedPrefabNetworkInstantiator) {
  FIELDS(_databaseUsed, _index, _staysWhileHidden);
  OPERATIONS(SetIndex, CleanNestedScript);
}

void BatchedPrefabNetworkInstantiator::OnEnabled() {
  if (hasRegistered || !Role::IsHost()) return;
  hasRegistered = true;
  BatchedPrefabNetworkInstantiatorManager::Register(this);
}

void BatchedPrefabNetworkInstantiator::OnDisabled() {
  // Without the flag, Unregister can run twice for one object, on disabling and again on
  // destruction.
  if (!_staysWhileHidden) OnDestroyed();
}

void BatchedPrefabNetworkInstantiator::OnDestroyed() {
  if (Role::IsHost()) BatchedPrefabNetworkInstantiatorManager::Unregister(this);
}

void BatchedPrefabNetworkInstantiator::CleanNestedScript() {
  // Removes only the nested components; their objects stay.
  for (const auto& nested : GetObject().FindAllBelow<BatchedPrefabNetworkInstantiator>(true))
    if (nested != this) DestroyNow(Ref<Component>(nested));
}

}  // namespace gearlock
