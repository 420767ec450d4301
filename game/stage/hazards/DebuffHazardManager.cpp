#include "game/stage/hazards/DebuffHazardManager.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"
#include "game/gameplay/grab/ChannelableComponent.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

DESCRIBE(DebuffHazardManager) { OPERATIONS(DeactivateHazard); }

void DebuffHazardManager::DeactivateHazard() { Destroy(&GetObject()); }

int DebuffHazardManager::CountForCrew(const Curve& perPlayer) {
  return ToInt(perPlayer.Evaluate(static_cast<float>(CrewSize())));
}

List<Vector2Int> DebuffHazardManager::TroubledCells() {
  List<Vector2Int> cells;
  for (const Ref<ChannelableComponent>& trouble : SceneManager::FindAll<ChannelableComponent>())
    cells.Add(ItemGridPositionManager::GetIntGridPositionAt(trouble->Position()));
  return cells;
}

}  // namespace gearlock
