/*
 * Describes the channels with a payload, defines the raises that differ from their templates, and
 * tells which names the relay can send. The special raises call the typed side first and add
 * relays of their own around the plain raise. IsRelayed mirrors those relays, so a change to what
 * a Raise relays needs the same change there.
 */
#include "game/core/events/TypedEvents.h"

#include "game/battle/buffs/TankBuff.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/core/ui/BaseController.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/effects/VFXSpawnerData.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/tank/belts/PipeAssembler.h"

namespace gearlock {

DESCRIBE(GameEventAnimParam) { OPERATIONS(Raise); }
DESCRIBE(GameEventConveyor) { OPERATIONS(Raise); }
DESCRIBE(GameEventEnemy) { OPERATIONS(Raise); }
DESCRIBE(GameEventGameObject) { OPERATIONS(Raise); }
DESCRIBE(GameEventItemRes) { OPERATIONS(Raise); }
DESCRIBE(GameEventItemResInstanceData) { OPERATIONS(Raise); }
DESCRIBE(GameEventMerchant) { OPERATIONS(Raise); }
DESCRIBE(GameEventModifierData) { OPERATIONS(Raise); }
DESCRIBE(GameEventProjectileMidAir) { OPERATIONS(Raise); }
DESCRIBE(GameEventQuest) { OPERATIONS(Raise); }
DESCRIBE(GameEventSceneCreated) { OPERATIONS(Raise); }
DESCRIBE(GameEventSound) { OPERATIONS(Raise); }
DESCRIBE(GameEventStage) { OPERATIONS(Raise); }
DESCRIBE(GameEventStageData) { OPERATIONS(Raise); }
DESCRIBE(GameEventTransform) { OPERATIONS(Raise); }
DESCRIBE(GameEventFloat) { OPERATIONS(Raise, Raise1); }
DESCRIBE(GameEventString) { OPERATIONS(Raise); }
// This kind has a Raise with and one without payload, so the signature picks the one meant.
DESCRIBE(GameEventEnemyBehavior) { OVERLOAD(Raise, void(Ref<EnemyBehaviour>)); }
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

/// Some kinds also relay what they carry, after their name.
static bool IsRelayed(const IndexEntry& channel, std::string_view name) {
  // "EventTrigger/Trigger_X" gives "Trigger_X". Without a slash, rfind returns npos, which wraps
  // to 0 when 1 is added, and the whole path is kept.
  const std::string_view own = std::string_view(channel.path).substr(channel.path.rfind('/') + 1);
  if (!name.starts_with(own)) return false;
  const std::string_view detail = name.substr(own.size());
  // "Trigger_X_True" leaves "_True" and passes for a bool channel; "Trigger_X_Maybe" does not.
  if (channel.kind->IsA(GameEventBool::StaticClass()) && (detail == "_True" || detail == "_False")) return true;
  const bool tellsItsPayload =
      channel.kind->IsA(GameEventString::StaticClass()) || channel.kind->IsA(GameEventTankBuff::StaticClass());
  // The bare name fits each kind. The underscore keeps "Trigger_X2" from passing as a payload of
  // "Trigger_X".
  return detail.empty() || (tellsItsPayload && detail.starts_with('_'));
}

static const NameKind channelNames("channel", [](std::string_view name) {
  return std::ranges::any_of(AssetStore::Current().Index().All(), [&](const auto& entry) {
    // The class is tested first, so names are compared for channels alone.
    return entry->kind->IsA(EventChannel::StaticClass()) && IsRelayed(*entry, name);
  });
});

void GameEventString::Raise(std::string param) {
  // For "Boss" on channel X: listeners, relay "X", code callbacks, then relay "X_Boss" below.
  TypedEvent::Raise(param);
  Relay(param);
}

void GameEventBool::Raise(bool param) {
  CallTyped(param);
  Relay(param ? "True" : "False");
  // The plain raise relays the bare name, so true on channel X sends "X_True" and then "X".
  Raise();
}

void GameEventInt::Raise(int param) {
  CallTyped(param);
  Relay();
  // Relays the name a second time, after the plain listeners and callbacks.
  Raise();
}

void GameEventTankBuff::Raise(Ref<TankBuff> param) {
  CallTyped(param);
  Relay();
  // A null buff has no name to add, but the raise still goes through.
  if (param) Relay(param->Name());
  Raise();
}

Ref<GameEventVFXSpawnerData> GameEventVFXSpawnerData::GetTankViewVFXSpawnTrigger(bool isEnemy) {
  // Only the chosen side's path is called, so the other asset is not loaded by this.
  return isEnemy ? TankViewEnemySpawnVFX() : TankViewAllySpawnVFX();
}

void GameEventVFXSpawnerData::Raise(Shared<VFXSpawnerData> param) {
  // Runs the typed side and the whole plain raise, including its relay, before the extra relay.
  GameEventOf::Raise(param);
  Relay();
}

}  // namespace gearlock
