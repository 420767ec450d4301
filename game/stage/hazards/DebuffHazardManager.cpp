#include "game/stage/hazards/DebuffHazardManager.h"

#include "engine/object/Describe.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(DebuffHazardManager) { OPERATIONS(DeactivateHazard); }

void DebuffHazardManager::DeactivateHazard() { Destroy(&GetObject()); }

int DebuffHazardManager::CountForCrew(const Curve& perPlayer) {
  return ToInt(perPlayer.Evaluate(static_cast<float>(VariableGetter::GetActivePlayerDataSet()->ActivePlayerCount())));
}

}  // namespace gearlock
