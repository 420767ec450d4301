#pragma once
#include "engine/net/NetworkRunner.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

/// Spawns a relay or a mirror at the origin and gives its component. None without a template, and anywhere but on the
/// host of a session.
template <class T = NetworkObject>
Ref<T> SpawnForHost(const Ref<SceneObject>& objectTemplate, PlayerRef inputAuthority) {
  if (!objectTemplate || !Role::IsHost()) return {};
  NetworkRunner& runner = *Matchmaker::Instance->Runner();
  const Ref<NetworkObject> spawned = runner.Spawn(objectTemplate, {}, {}, inputAuthority);
  return spawned ? spawned->Find<T>() : nullptr;
}

}  // namespace gearlock
