/*
 * Keeps a flag that the host or an offline game may set, copies it to clients and raises an event
 * when it changes; a second component deactivates its object on clients.
 */
#include "game/replication/HostDecides.h"

#include "engine/net/Describe.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(SharedFlag) {
  REQUIRES(NetworkObject);
  FIELDS(onSet, onCleared);
  OPERATIONS(Set);
  REPLICATED(IsSet);
}

void SharedFlag::Set(bool isSet) {
  if (Role::IsHostOrOffline()) _isSet = isSet;
}

void SharedFlag::OnUpdate() {
  if (IsSpawned() && !HasStateAuthority()) _isSet = IsSet;
  if (IsSpawned() && _isSet != *IsSet) IsSet = _isSet;
  // Both start false, so a flag that is never set raises neither event.
  if (std::exchange(_isShown, _isSet) == _isSet) return;
  if (_isShown)
    onSet();
  else
    onCleared();
}

DESCRIBE(HostOnly) {}

void HostOnly::OnWake() {
  if (Role::IsClient()) SetActive(false);
}

}  // namespace gearlock
