/*
 * Describes the listener classes that the header declares, one line for each. The bodies are empty
 * because these classes add no data of their own: what they hold comes from their ChannelListener
 * base, and the classes differ only in channel and payload.
 */
#include "game/battle/TypedListeners.h"

#include "game/battle/buffs/TankBuff.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/core/ui/BaseController.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/effects/VFXSpawnerData.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

// A class added in the header gets its line here as well, whether it comes from the macro or, like
// the one for bool, is written out.
DESCRIBE(GameEventListenerAnimParam) {}
DESCRIBE(GameEventListenerBool) {}
DESCRIBE(GameEventListenerConveyor) {}
DESCRIBE(GameEventListenerEnemy) {}
DESCRIBE(GameEventListenerEnemyBehaviour) {}
DESCRIBE(GameEventListenerFloat) {}
DESCRIBE(GameEventListenerGameObject) {}
DESCRIBE(GameEventListenerInt) {}
DESCRIBE(GameEventListenerItemRes) {}
DESCRIBE(GameEventListenerItemResInstanceData) {}
DESCRIBE(GameEventListenerMerchant) {}
DESCRIBE(GameEventListenerModifierData) {}
DESCRIBE(GameEventListenerProjectileMidAir) {}
DESCRIBE(GameEventListenerQuest) {}
DESCRIBE(GameEventListenerSceneCreated) {}
DESCRIBE(GameEventListenerSound) {}
DESCRIBE(GameEventListenerStage) {}
DESCRIBE(GameEventListenerStageData) {}
DESCRIBE(GameEventListenerString) {}
DESCRIBE(GameEventListenerTankBuff) {}
DESCRIBE(GameEventListenerTankShoot) {}
DESCRIBE(GameEventListenerTransform) {}
DESCRIBE(GameEventListenerVFXSpawnerData) {}

}  // namespace gearlock
