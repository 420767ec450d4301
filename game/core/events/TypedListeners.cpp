#include "game/core/events/TypedListeners.h"

#include "game/core/ui/BaseController.h"
#include "game/presentation/effects/VFXSpawnerData.h"

namespace gearlock {

DESCRIBE(GameEventListenerAnimParam) {}
DESCRIBE(GameEventListenerBool) {}
DESCRIBE(GameEventListenerFloat) {}
DESCRIBE(GameEventListenerGameObject) {}
DESCRIBE(GameEventListenerInt) {}
DESCRIBE(GameEventListenerMerchant) {}
DESCRIBE(GameEventListenerQuest) {}
DESCRIBE(GameEventListenerSceneCreated) {}
DESCRIBE(GameEventListenerSound) {}
DESCRIBE(GameEventListenerString) {}
DESCRIBE(GameEventListenerTransform) {}
DESCRIBE(GameEventListenerVFXSpawnerData) {}

}  // namespace gearlock
