#include "game/stage/hazards/DebuffHazardManager.h"

#include "engine/object/Describe.h"
#include "game/character/Crew.h"

namespace gearlock {

DESCRIBE(DebuffHazardManager) { OPERATIONS(DeactivateHazard); }

void DebuffHazardManager::DeactivateHazard() { Destroy(&GetObject()); }

int DebuffHazardManager::CountForCrew(const Curve& perPlayer) {
  return ToInt(perPlayer.Evaluate(static_cast<float>(CrewSize())));
}

}  // namespace gearlock
