#pragma once
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

/// Hears a channel while it is enabled and answers with a response that content wires.
template <class Channel, class... Payload>
class ChannelListener : public Component, public IEventListener<Payload...> {
  ENGINE_TEMPLATE(ChannelListener, Component) {
    FIELDS(Priority, Persistent, gameEvent, response);
    OPERATIONS(Register, Unregister, SetEventListened);
  }

 public:
  int Priority = 0;         // higher ones hear first
  bool Persistent = false;  // hears from its wake to its end, also while disabled
  Ref<Channel> gameEvent;

  WiredEvent<Payload...>& Response() { return response; }
  void OnEventRaised(Payload... payload) override { response(payload...); }

  void Register() {
    if (!gameEvent) return Logger::LogWarning("Warning : listener without event " + Name());
    gameEvent->RegisterListener(Me(), Priority);
    _registered = true;
  }
  void Unregister() {
    if (gameEvent) gameEvent->UnregisterListener(Me());
    _registered = false;
  }
  /// Moves to another channel at once, whether enabled or not.
  void SetEventListened(Ref<Channel> listenedEvent) {
    Unregister();
    gameEvent = listenedEvent;
    Register();
  }

 private:
  Ref<IEventListener<Payload...>> Me() { return this; }

  void OnWake() override {
    if (Persistent && !_registered) Register();
  }
  void OnEnabled() override {
    if (!_registered) Register();
  }
  void OnDisabled() override {
    if (!Persistent) Unregister();
  }
  void OnDestroyed() override { Unregister(); }

  WiredEvent<Payload...> response;
  bool _registered = false;
};

class GameEventListener : public ChannelListener<GameEvent> {
  ENGINE_CLASS(GameEventListener, ChannelListener)

 public:
  void OnEventRaised() override;

  /// Runs after the wired response.
  Chain<void()> RuntimeResponse;
};

}  // namespace gearlock
