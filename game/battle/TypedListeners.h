// Listeners of the channels with a payload; their responses carry it.
#pragma once
#include "game/core/events/GameEventListener.h"
#include "game/core/events/TypedEvents.h"

namespace gearlock {

// Only declared, since it is used inside decltype alone. The channel is given and the payload is
// deduced: if a channel's Listener is an IEventListener of bool, the result is a ChannelListener
// of that channel and bool.
template <class Channel, class... Payload>
ChannelListener<Channel, Payload...>* ListenerFor(IEventListener<Payload...>*);
// The channel needs a nested Listener type that is, or derives from, one IEventListener; otherwise
// the deduction fails to compile.
template <class Channel>
using TypedListener =
    std::remove_pointer_t<decltype(ListenerFor<Channel>(std::declval<typename Channel::Listener*>()))>;

// ChannelListener can stand without its arguments because the class inherits that name from its
// base. The closing semicolon comes from each use.
#define LISTENER(Name, Channel)                \
  class Name : public TypedListener<Channel> { \
    ENGINE_CLASS(Name, ChannelListener)        \
  }
LISTENER(GameEventListenerAnimParam, GameEventAnimParam);
LISTENER(GameEventListenerConveyor, GameEventConveyor);
LISTENER(GameEventListenerEnemy, GameEventEnemy);
// The listener and its channel are spelled differently here; both spellings are in use.
LISTENER(GameEventListenerEnemyBehaviour, GameEventEnemyBehavior);
LISTENER(GameEventListenerFloat, GameEventFloat);
LISTENER(GameEventListenerGameObject, GameEventGameObject);
LISTENER(GameEventListenerInt, GameEventInt);
LISTENER(GameEventListenerItemRes, GameEventItemRes);
LISTENER(GameEventListenerItemResInstanceData, GameEventItemResInstanceData);
LISTENER(GameEventListenerMerchant, GameEventMerchant);
LISTENER(GameEventListenerModifierData, GameEventModifierData);
LISTENER(GameEventListenerProjectileMidAir, GameEventProjectileMidAir);
LISTENER(GameEventListenerQuest, GameEventQuest);
LISTENER(GameEventListenerSceneCreated, GameEventSceneCreated);
LISTENER(GameEventListenerSound, GameEventSound);
LISTENER(GameEventListenerStage, GameEventStage);
LISTENER(GameEventListenerStageData, GameEventStageData);
LISTENER(GameEventListenerString, GameEventString);
LISTENER(GameEventListenerTankBuff, GameEventTankBuff);
LISTENER(GameEventListenerTankShoot, GameEventTankShoot);
LISTENER(GameEventListenerTransform, GameEventTransform);
LISTENER(GameEventListenerVFXSpawnerData, GameEventVFXSpawnerData);
#undef LISTENER

// Written out instead of using the macro, because it adds access to its channel for code.
class GameEventListenerBool : public TypedListener<GameEventBool> {
  ENGINE_CLASS(GameEventListenerBool, ChannelListener)

 public:
  Ref<GameEventBool> GameEvent() const { return gameEvent; }
  /// For a listener that code has just added: it hears the channel at once.
  void SetGameEvent(Ref<GameEventBool> channel) { SetEventListened(channel); }
};

}  // namespace gearlock
