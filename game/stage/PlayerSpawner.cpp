#include "game/stage/PlayerSpawner.h"

namespace gearlock {

DESCRIBE(PlayerSpawner) { FIELDS(visual, playerID); }

Ref<PlayerSpawner> PlayerSpawner::GetSpawner(int searchedID) {
  for (const Ref<SceneObject>& object : SceneManager::FindAllByTag("Respawn"))
    if (const auto spawner = object->Find<PlayerSpawner>(); spawner && spawner->playerID == searchedID) return spawner;
  return {};
}

void PlayerSpawner::OnStart() {
  if (visual) visual->SetActive(false);
}

}  // namespace gearlock
