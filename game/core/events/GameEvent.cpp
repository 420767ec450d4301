/*
 * Raises channels without payload and sends the names of raised channels through one relay that
 * they share. A raise runs straight through its steps on the caller's stack, so a slow response
 * holds up those after it.
 */
#include "game/core/events/GameEvent.h"

#include "game/data/registry/zuEventMonitor.h"

namespace gearlock {

DESCRIBE(EventChannel) {
  FIELDS(printStackTrace, info);
  OPERATIONS(PrintStack);
}
DESCRIBE(GameEvent) { OPERATIONS(Raise); }

WiredEvent<std::string>& GameEventRelayer::OnRelay() {
  // Built at the first call, so it does not depend on the order in which files set up their
  // statics.
  static GameLocal<WiredEvent<std::string>> onRelay;
  return *onRelay;
}

void EventChannel::Relay() const { GameEventRelayer::OnRelay().Invoke(Name()); }
void EventChannel::Relay(std::string_view detail) const {
  GameEventRelayer::OnRelay().Invoke(fmt::format("{}_{}", Name(), detail));
}

void GameEvent::Raise() {
  // Set before anyone is called, so responses run with the flag already in place.
  zuEventMonitor::SetResearchEventFlag(Name());
  _listeners.Call();
  RuntimeActions();
  Relay();
}

void GameEvent::RegisterListener(const Ref<IEventListener<>>& listener, int priority) {
  _listeners.Add(listener, priority);
}
void GameEvent::UnregisterListener(const Ref<IEventListener<>>& listener) { _listeners.Remove(listener); }
void GameEvent::RegisterOnRaise(Callback<void()> onRaise) { RuntimeActions += std::move(onRaise); }
void GameEvent::UnregisterOnRaise(const Callback<void()>& onRaise) { RuntimeActions -= onRaise; }

}  // namespace gearlock
