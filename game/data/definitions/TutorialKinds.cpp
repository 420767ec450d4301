/*
 * Decides for each kind of tutorial whether its subject is in the scene. Six kinds look at state
 * that game objects share, such as a set of active objects or an Instance reference, and have no
 * fields of their own. The rule-based kind asks GameplayEvent about requirements that come from
 * content. None of them uses the controller that is passed in.
 */
#include "game/data/definitions/TutorialKinds.h"

#include "engine/object/Describe.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/rules/ScriptableRules.h"
#include "game/data/registry/ChargingStationSet.h"
#include "game/tank/devices/ModifierObjectProjectileUpgraderController.h"
#include "game/tank/portals/Portal.h"
#include "game/tank/tiles/HologramScanStationSet.h"
#include "game/tank/tiles/Trampoline.h"
#include "game/tank/tiles/WeightLimitCounter.h"

namespace gearlock {

DESCRIBE(BrokenConveyorTutorialData) {}
// One charging station in the active set is enough; the state of the stations plays no part.
bool BrokenConveyorTutorialData::CheckTutorial(Ref<TutorialController>) const {
  return !ChargingStationSet::GetActiveStationSet()->Items().IsEmpty();
}

DESCRIBE(HologramTutorialData) {}
bool HologramTutorialData::CheckTutorial(Ref<TutorialController>) const {
  return !HologramScanStationSet::GetActiveSet()->items.IsEmpty();
}

DESCRIBE(PortalTutorialData) {}
bool PortalTutorialData::CheckTutorial(Ref<TutorialController>) const { return !Portal::activePortals->IsEmpty(); }

DESCRIBE(TrampolineTutorialData) {}
bool TrampolineTutorialData::CheckTutorial(Ref<TutorialController>) const {
  return Trampoline::ActiveTrampolineCount() > 0;
}

DESCRIBE(UpgradeConveyorTutorialData) {}
bool UpgradeConveyorTutorialData::CheckTutorial(Ref<TutorialController>) const {
  return static_cast<bool>(ModifierObjectProjectileUpgraderController::Instance);
}

DESCRIBE(WeightLimitTutorialData) {}
bool WeightLimitTutorialData::CheckTutorial(Ref<TutorialController>) const {
  return static_cast<bool>(WeightLimitCounter::Instance);
}

DESCRIBE(RuleBaseTutorialData) { FIELDS(_requirements, _ruleScriptable); }
// A rule asset, when set, replaces the tutorial's own requirements: the two are not combined.
bool RuleBaseTutorialData::CheckTutorial(Ref<TutorialController>) const {
  return GameplayEvent::IsMatch(_ruleScriptable ? _ruleScriptable->Requirements() : _requirements);
}

}  // namespace gearlock
