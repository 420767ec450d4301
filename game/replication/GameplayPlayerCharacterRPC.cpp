#include "game/replication/GameplayPlayerCharacterRPC.h"

#include "engine/net/Describe.h"

namespace gearlock {

DESCRIBE(GameplayPlayerCharacterRPC) {
  REPLICATED(MOD_BONUS_MOVEMENTSPEED_ADDITION_ONCARRY, MOD_BONUS_MOVEMENTSPEED_ADDITION_ONCARRY_PERCENTAGE,
             MOD_BONUS_MOVEMENTSPEED_ADDITION_PERCENTAGE, MOD_BONUS_MOVEMENTSPEED_ADDITION,
             MOD_BONUS_MOVEMENTSPEED_MULTIPLIER);
}

}  // namespace gearlock
