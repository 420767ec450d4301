/*
 * Registers one callback per exit signal and keeps the pairs, so that Clear can unregister exactly
 * those.
 */
#include "game/battle/ai/ExitSignalListeners.h"

namespace gearlock {

void ExitSignalListeners::Listen(const List<TankAIStateExitSignal>& signals,
                                 Callback<void(const TankAIStateExitSignal*)> onSignal) {
  Clear();
  _owner = Make<Record>();
  for (const TankAIStateExitSignal& signal : signals) {
    if (!signal.exitSignal) continue;
    // The signal is captured by value: the pointer passed on leads to the callback's own copy, not
    // into the caller's list.
    const Callback<void()> callback(_owner.Get(), [signal, onSignal] { onSignal(&signal); });
    signal.exitSignal->RegisterOnRaise(callback);
    _listeners.Add({signal.exitSignal, callback});
  }
}

void ExitSignalListeners::Clear() {
  for (const Listener& listener : std::exchange(_listeners, {}))
    if (listener.channel) listener.channel->UnregisterOnRaise(listener.callback);
  _owner = nullptr;
}

}  // namespace gearlock
