/*
 * Keeps one spawned object as `Instance` across scene loads; a later duplicate destroys itself
 * without raising `onSpawned`.
 */
#include "game/modifier/result/GameResultControllerNetwork.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(GameResultControllerNetwork) { FIELDS(onSpawned); }

void GameResultControllerNetwork::OnSpawned() {
  Logger::Log("Game Result Controller Network Spawned");
  if (Instance && Instance != this) return Destroy(Ref<Component>(this));
  Instance = this;
  SceneManager::KeepAcrossLoads(GetObject());
  RaiseIfSet(onSpawned);
}

void GameResultControllerNetwork::OnDisabled() {
  // The test keeps a duplicate that is being destroyed from clearing the survivor's entry.
  if (Instance == this) Instance = nullptr;
}

}  // namespace gearlock
