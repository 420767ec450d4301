/*
 * Gathers the level modifiers that faction milestones offer, and separately starts the animation
 * of a faction effect on the map.
 */
#include "game/worldmap/options/WorldFactionEffectController.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/data/definitions/FactionData.h"
#include "game/data/registry/FactionExtension.h"

namespace gearlock {

DESCRIBE(WorldFactionEffectView) {
  FIELDS(_animator);
  REQUIRED(_animator);
  OPERATIONS(ShowFactionEffect);
}

// The name must match a trigger in the animator's own setup.
void WorldFactionEffectView::ShowFactionEffect() { _animator->SetTrigger("Start"); }

List<std::string> WorldFactionEffectController::GetAllPossibleLevelModifier() {
  List<std::string> ids;
  for (const Ref<FactionData>& faction : FactionExtension::GetAllFactionData()) {
    // The registry's list may hold empty entries, which would break the loop below.
    if (!faction) continue;
    for (const FactionPowerMilestone& milestone : faction->Milestones)
      if (milestone.IsFactionPowerEffectValid()) ids.Add(milestone.FactionEffect());
  }
  return ids;
}

}  // namespace gearlock
