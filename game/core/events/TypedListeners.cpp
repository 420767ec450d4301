/*
 * Holds the descriptions of the listeners for channels that carry a payload. Each body is empty,
 * so none names a field or operation of its own here. The headers above bring in payload classes
 * such as TankBuff, which TypedEvents.h only declares by name.
 */
#include "game/core/events/TypedListeners.h"

#include "game/battle/buffs/TankBuff.h"
#include "game/core/ui/BaseController.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/presentation/effects/VFXSpawnerData.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(GameEventListenerAnimParam) {}
DESCRIBE(GameEventListenerBool) {}
DESCRIBE(GameEventListenerConveyor) {}
DESCRIBE(GameEventListenerFloat) {}
DESCRIBE(GameEventListenerGameObject) {}
DESCRIBE(GameEventListenerInt) {}
DESCRIBE(GameEventListenerItemRes) {}
DESCRIBE(GameEventListenerItemResInstanceData) {}
DESCRIBE(GameEventListenerMerchant) {}
DESCRIBE(GameEventListenerQuest) {}
DESCRIBE(GameEventListenerSceneCreated) {}
DESCRIBE(GameEventListenerSound) {}
DESCRIBE(GameEventListenerString) {}
DESCRIBE(GameEventListenerTankBuff) {}
DESCRIBE(GameEventListenerTankShoot) {}
DESCRIBE(GameEventListenerTransform) {}
DESCRIBE(GameEventListenerVFXSpawnerData) {}

}  // namespace gearlock
