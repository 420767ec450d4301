#include "game/worldmap/view/WorldMapController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/worldmap/model/WorldMapCellVariable.h"

namespace gearlock {

DESCRIBE(WorldMapController) { FIELDS(_multiplayerCurtain, _sceneStartEvent); }

void WorldMapController::OnWake() {
  if (GetObject().Parent()) return;
  SceneManager::KeepAcrossLoads(GetObject());
  Instance = this;
}

void WorldMapController::NetworkStartWorldMap() {
  if (!Role::IsConnected()) return;
  if (_multiplayerCurtain) _multiplayerCurtain->SetActive(false);
  RaiseIfSet(_sceneStartEvent);
}

void WorldMapController::CleanmapObj() { VariableGetter::GetWorldMapData()->ClearWorldHexes(); }

}  // namespace gearlock
