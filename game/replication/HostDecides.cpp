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
  if (Role::IsHostOrOffline()) IsSet = isSet;
}

void SharedFlag::OnUpdate() {
  if (std::exchange(_isShown, *IsSet) == *IsSet) return;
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
