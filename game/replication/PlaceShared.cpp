/*
 * Chooses for each peer between a plain local copy and a spawn through the session's runner, so
 * that a networked object comes into being once, on the host.
 */
#include "game/replication/PlaceShared.h"

#include "engine/net/NetworkRunner.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

Ref<SceneObject> PlaceShared(const Ref<SceneObject>& original, const Ref<SceneObject>& parent, const Vector3& position,
                             const Quaternion& rotation) {
  // Without a session even a template with a network object is simply copied; within one, only a
  // template that lacks it.
  if (!Role::IsConnected() || !original->Find<NetworkObject>())
    return Copy(original, {.parent = parent, .position = position, .rotation = rotation});
  if (Role::IsClient()) return {};

  const Ref<NetworkObject> spawned = Matchmaker::Instance->Runner()->Spawn(original, position, rotation);
  if (!spawned) {
    LogWarning("Failed To Spawn Game Stage Network Object: " + original->Name());
    return {};
  }
  spawned->GetObject().SetParent(parent);
  return &spawned->GetObject();
}

}  // namespace gearlock
