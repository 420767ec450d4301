// Channels with a payload.
#pragma once
#include "game/core/AssetPath.h"
#include "game/core/events/EventPayloads.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

class BaseControllerScenebound;
class EnemyBehaviour;
class GameStage;
class GameStageData;
class ItemResourceData;
class ItemResourceInstanceData;
class ModifierData;
class PipeAssembler;
class TankBuff;
class TankProjectileMidAirView;
class VFXSpawnerData;

/// A channel with a payload alone. A raise calls the listeners, relays the name, then calls the code callbacks.
template <class... Payload>
class TypedEvent : public EventChannel {
 public:
  using Listener = IEventListener<Payload...>;

  void Raise(Payload... payload) {
    listeners.Call(payload...);
    Relay();
    _onRaiseActions(payload...);
  }

  void RegisterListener(const Ref<Listener>& listener, int priority = 0) { listeners.Add(listener, priority); }
  void UnregisterListener(const Ref<Listener>& listener) { listeners.Remove(listener); }
  void RegisterOnRaise(Callback<void(Payload...)> action) { _onRaiseActions += std::move(action); }
  void UnregisterOnRaise(const Callback<void(Payload...)>& action) { _onRaiseActions -= action; }

 private:
  ListenerList<Payload...> listeners;
  Chain<void(Payload...)> _onRaiseActions;
};

/// A channel with a payload that is a plain channel as well. A raise with the payload calls the typed listeners and
/// callbacks and ends with the plain raise; one without reaches the plain side alone.
template <class Payload>
class GameEventOf : public GameEvent {
 public:
  using Listener = IEventListener<Payload>;
  using GameEvent::Raise, GameEvent::RegisterListener, GameEvent::UnregisterListener, GameEvent::RegisterOnRaise,
      GameEvent::UnregisterOnRaise;

  void Raise(Payload param) {
    CallTyped(param);
    Raise();
  }

  void RegisterListener(const Ref<Listener>& listener, int priority = 0) { listeners.Add(listener, priority); }
  void UnregisterListener(const Ref<Listener>& listener) { listeners.Remove(listener); }
  void RegisterOnRaise(Callback<void(Payload)> action) { _onRaiseActions += std::move(action); }
  void UnregisterOnRaise(const Callback<void(Payload)>& action) { _onRaiseActions -= action; }

 protected:
  void CallTyped(const Payload& param) {
    listeners.Call(param);
    _onRaiseActions(param);
  }

  ListenerList<Payload> listeners;

 private:
  Chain<void(Payload)> _onRaiseActions;
};

#define CHANNEL(Name, Kind, ...)          \
  class Name : public Kind<__VA_ARGS__> { \
    ENGINE_CLASS(Name, Kind)              \
  }
CHANNEL(GameEventAnimParam, TypedEvent, AnimationReplacer);
CHANNEL(GameEventConveyor, TypedEvent, Ref<PipeAssembler>);
CHANNEL(GameEventEnemy, TypedEvent, Ref<EnemyBehaviour>);
CHANNEL(GameEventGameObject, TypedEvent, Ref<SceneObject>);
CHANNEL(GameEventItemRes, TypedEvent, Ref<ItemResourceData>);
CHANNEL(GameEventItemResInstanceData, TypedEvent, Shared<ItemResourceInstanceData>);
CHANNEL(GameEventMerchant, TypedEvent, std::string, Callback<void()>);  // the merchant's id; what to call on closing
CHANNEL(GameEventModifierData, TypedEvent, Ref<ModifierData>);
CHANNEL(GameEventProjectileMidAir, TypedEvent, Ref<TankProjectileMidAirView>);
CHANNEL(GameEventQuest, TypedEvent, QuestEventData);
CHANNEL(GameEventSceneCreated, TypedEvent, std::string, Ref<BaseControllerScenebound>);
CHANNEL(GameEventSound, TypedEvent, SoundEvent);
CHANNEL(GameEventStage, TypedEvent, Ref<GameStage>);
CHANNEL(GameEventStageData, TypedEvent, Ref<GameStageData>);
CHANNEL(GameEventTransform, TypedEvent, Ref<SceneObject>);
CHANNEL(GameEventEnemyBehavior, GameEventOf, Ref<EnemyBehaviour>);
CHANNEL(GameEventTankShoot, GameEventOf, Shared<ItemResourceInstanceData>);
#undef CHANNEL

class GameEventFloat : public TypedEvent<float> {
  ENGINE_CLASS(GameEventFloat, TypedEvent)

 public:
  void Raise1() { Raise(1); }
};

/// Relays "name", then "name_payload".
class GameEventString : public TypedEvent<std::string> {
  ENGINE_CLASS(GameEventString, TypedEvent)

 public:
  GameEventString() { PrintStack(false); }
  void Raise(std::string param);
};

/// Relays "name_True" or "name_False" before the plain raise.
class GameEventBool : public GameEventOf<bool> {
  ENGINE_CLASS(GameEventBool, GameEventOf)

 public:
  using GameEvent::Raise;
  void Raise(bool param);
  /// The plain listeners stay.
  void ClearListener() { listeners.Clear(); }
};

/// Relays its name once more before the plain raise.
class GameEventInt : public GameEventOf<int> {
  ENGINE_CLASS(GameEventInt, GameEventOf)

 public:
  using GameEvent::Raise;
  void Raise(int param);
  void TestRaise1() { Raise(1); }
};

/// Relays "name" and "name_buff" before the plain raise.
class GameEventTankBuff : public GameEventOf<Ref<TankBuff>> {
  ENGINE_CLASS(GameEventTankBuff, GameEventOf)

 public:
  using GameEvent::Raise;
  void Raise(Ref<TankBuff> param);
};

/// Relays its name once more after the plain raise.
class GameEventVFXSpawnerData : public GameEventOf<Shared<VFXSpawnerData>> {
  ENGINE_CLASS(GameEventVFXSpawnerData, GameEventOf)

 public:
  ASSET(GameEventVFXSpawnerData, TankViewEnemySpawnVFX, "EventTrigger/Trigger_BattleTank_Enemy_VFXSpawn");
  ASSET(GameEventVFXSpawnerData, TankViewAllySpawnVFX, "EventTrigger/Trigger_BattleTank_Ally_VFXSpawn");
  static Ref<GameEventVFXSpawnerData> GetTankViewVFXSpawnTrigger(bool isEnemy);

  using GameEvent::Raise;
  void Raise(Shared<VFXSpawnerData> param);
};

}  // namespace gearlock
