#include "game/data/definitions/FactionData.h"

#include "game/core/rules/GameplayEvent.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(FactionData) {
  FIELDS(_factionName, _factionDescription, _homeBiome, FactionColor, MilestoneColor, Milestones, FactionMemberIds,
         FactionMilestoneFlags, FactionMilestoneKeyMission, _unlockRule);
}

bool FactionPowerMilestone::IsFactionPowerEffectValid() const { return GameplayEvent::IsMatch(ListRequirements); }

std::string FactionData::GetName() const {
  return GameTextManager::GetTextOr(_factionName, GameTextManager::kMissingName);
}

bool FactionData::Unlocked() const { return !_unlockRule || GameplayEvent::IsMatch(_unlockRule->Requirements()); }

}  // namespace gearlock
