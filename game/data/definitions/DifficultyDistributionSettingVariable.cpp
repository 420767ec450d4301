/*
 * Lists the four curves as fields of the asset, one for each share of the difficulty.
 */
#include "game/data/definitions/DifficultyDistributionSettingVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(DifficultyDistributionSettingVariable) {
  FIELDS(_monsterDistirbutionPerPlayer, _tankAIDistributionPerPlayer, _levelDistributionPerPlayer,
         _conveyorBreakDelayPerPlayer);
}

}  // namespace gearlock
