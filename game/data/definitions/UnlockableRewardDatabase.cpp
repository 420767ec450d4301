/*
 * Describes the chest's name and its two reward lists as fields.
 */
#include "game/data/definitions/UnlockableRewardDatabase.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(UnlockableRewardDatabase) { FIELDS(_chestName, _rewardList, _fixedRewardList); }

}  // namespace gearlock
