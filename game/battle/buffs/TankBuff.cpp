#include "game/battle/buffs/TankBuff.h"

namespace gearlock {

DESCRIBE(TankBuff) { FIELDS(vfxDamage, vfxOnDebuff, hasNoDuration, maxNumberOfStack); }

}  // namespace gearlock
