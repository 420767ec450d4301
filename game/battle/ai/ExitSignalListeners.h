#pragma once
#include "game/battle/ai/TankAIState.h"

namespace gearlock {

/// Listens to the exit signals of one state or pattern at a time.
class ExitSignalListeners {
 public:
  ExitSignalListeners() = default;
  ExitSignalListeners(const ExitSignalListeners&) = delete;
  ~ExitSignalListeners() { Clear(); }

  /// In place of those before.
  void Listen(const List<TankAIStateExitSignal>& signals, Callback<void(const TankAIStateExitSignal*)> onSignal);
  void Clear();

 private:
  struct Listener {
    Ref<GameEvent> channel;
    Callback<void()> callback;
  };

  List<Listener> _listeners;
  Shared<Record> _owner;  // of the callbacks: without it they are silent, even within a raise that is under way
};

}  // namespace gearlock
