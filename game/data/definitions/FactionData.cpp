/*
 * Describes factions to the content system and answers whether a faction is unlocked and whether a
 * milestone's effect applies. Both answers come from matching requirement lists through
 * GameplayEvent at the time of the call, so nothing is remembered here.
 */
#include "game/data/definitions/FactionData.h"

#include "engine/object/ContentFaults.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(FactionData) {
  FIELDS(_factionName, _factionDescription, _homeBiome, FactionColor, MilestoneColor, Milestones, FactionMemberIds,
         FactionMilestoneFlags, FactionMilestoneKeyMission, _unlockRule);
  TEXT_IDS(_factionName, _factionDescription);
  description.Names("landscape", "_homeBiome", _homeBiome);
}

void FactionData::CheckContent(ContentFaults& faults) const {
  // Only the modifier and the cutscene of a milestone are looked up by name here.
  for (const FactionPowerMilestone& milestone : Milestones) {
    faults.ExpectName("modifier", milestone.FactionEffect());
    faults.ExpectName("cutscene", milestone.CutsceneTriggered);
  }
}

bool FactionPowerMilestone::IsFactionPowerEffectValid() const { return GameplayEvent::IsMatch(ListRequirements); }

std::string FactionData::GetName() const {
  return GameTextManager::GetTextOr(_factionName, GameTextManager::kMissingName);
}

// A faction without an unlock rule is open from the start.
bool FactionData::Unlocked() const { return !_unlockRule || GameplayEvent::IsMatch(_unlockRule->Requirements()); }

}  // namespace gearlock
