/*
 * Shares the pose of the object it sits on and shows that object at zero scale while the host's
 * component is disabled. Spawning names the object as its own view before the base class goes on;
 * enabling and disabling merely set a replicated flag, which Sync evaluates.
 */
#include "game/replication/mirrors/ManualPosSyncNetwork.h"

#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "engine/render/SpriteRenderer.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ManualPosSyncNetwork) { REPLICATED(HostPosition, HostScale, HostRot, isEnable); }

void ManualPosSyncNetwork::OnSpawned() {
  InitForHost(&GetObject());
  ViewMirror::OnSpawned();
}

void ManualPosSyncNetwork::OnStart() {
  if (Role::IsClient()) {  // one that stands in a scene may still be waiting for the host's word
    const int order = SceneManager::IsLoaded("GameplayScene") ? 0 : -1;
    for (const auto& sprite : GetObject().FindAllBelow<SpriteRenderer>()) sprite->sortingOrder = order;
  } else if (!IsSpawned()) {
    SetEnabled(false);
  } else if (!GetObject().Parent() && GetObject().EulerAngles() == Vector3::Zero()) {
    Runner()->Despawn(Network());
  }
}

void ManualPosSyncNetwork::ShareEnabled(bool isEnabled) {
  // A client's own component may be switched on or off without changing what the host has shared.
  if (HasStateAuthority()) isEnable = isEnabled;
}

void ManualPosSyncNetwork::Sync(SceneObject& view) {
  Mirror(HostPosition, &view, aspect::Position);
  Mirror(HostRot, &view, aspect::Angles);
  // The zero bypasses HostScale, which keeps the last size for when the flag returns.
  if (isEnable)
    Mirror(HostScale, &view, aspect::WorldScale);
  else
    view.SetLocalScale(Vector3::Zero());
}

}  // namespace gearlock
