#include "game/worldmap/view/WorldMapController.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(WorldMapController) {}

void WorldMapController::OnWake() {
  if (GetObject().Parent()) return;
  SceneManager::KeepAcrossLoads(GetObject());
  Instance = this;
}

}  // namespace gearlock
