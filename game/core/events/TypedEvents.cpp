#include "game/core/events/TypedEvents.h"

#include "game/battle/buffs/TankBuff.h"
#include "game/core/ui/BaseController.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/presentation/effects/VFXSpawnerData.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(GameEventAnimParam) { OPERATIONS(Raise); }
DESCRIBE(GameEventConveyor) { OPERATIONS(Raise); }
DESCRIBE(GameEventEnemy) {}
DESCRIBE(GameEventGameObject) { OPERATIONS(Raise); }
DESCRIBE(GameEventItemRes) { OPERATIONS(Raise); }
DESCRIBE(GameEventItemResInstanceData) { OPERATIONS(Raise); }
DESCRIBE(GameEventMerchant) { OPERATIONS(Raise); }
DESCRIBE(GameEventModifierData) {}
DESCRIBE(GameEventProjectileMidAir) {}
DESCRIBE(GameEventQuest) { OPERATIONS(Raise); }
DESCRIBE(GameEventSceneCreated) { OPERATIONS(Raise); }
DESCRIBE(GameEventSound) { OPERATIONS(Raise); }
DESCRIBE(GameEventStage) {}
DESCRIBE(GameEventStageData) {}
DESCRIBE(GameEventTransform) { OPERATIONS(Raise); }
DESCRIBE(GameEventFloat) { OPERATIONS(Raise, Raise1); }
DESCRIBE(GameEventString) { OPERATIONS(Raise); }
DESCRIBE(GameEventEnemyBehavior) {}
DESCRIBE(GameEventTankShoot) { OVERLOAD(Raise, void(Shared<ItemResourceInstanceData>)); }
DESCRIBE(GameEventTankBuff) { OVERLOAD(Raise, void(Ref<TankBuff>)); }
DESCRIBE(GameEventVFXSpawnerData) { OVERLOAD(Raise, void(Shared<VFXSpawnerData>)); }
DESCRIBE(GameEventBool) {
  OVERLOAD(Raise, void(bool));
  OPERATIONS(ClearListener);
}
DESCRIBE(GameEventInt) {
  OVERLOAD(Raise, void(int));
  OPERATIONS(TestRaise1);
}

void GameEventString::Raise(std::string param) {
  TypedEvent::Raise(param);
  Relay(param);
}

void GameEventBool::Raise(bool param) {
  CallTyped(param);
  Relay(param ? "True" : "False");
  Raise();
}

void GameEventInt::Raise(int param) {
  CallTyped(param);
  Relay();
  Raise();
}

void GameEventTankBuff::Raise(Ref<TankBuff> param) {
  CallTyped(param);
  Relay();
  if (param) Relay(param->Name());
  Raise();
}

Ref<GameEventVFXSpawnerData> GameEventVFXSpawnerData::GetTankViewVFXSpawnTrigger(bool isEnemy) {
  return isEnemy ? TankViewEnemySpawnVFX() : TankViewAllySpawnVFX();
}

void GameEventVFXSpawnerData::Raise(Shared<VFXSpawnerData> param) {
  GameEventOf::Raise(param);
  Relay();
}

}  // namespace gearlock
