#pragma once
#include <atomic>
#include <memory>
#include <span>
#include <string>

#include "engine/net/Player.h"
#include "engine/object/Enum.h"
#include "engine/object/Map.h"
#include "engine/object/Ref.h"

namespace engine {

class NetworkInput;
class NetworkRunner;

/// Why a session could not start or has ended. `Normal` is a shutdown that this peer asked for.
ENGINE_ENUM(SessionEnd, Normal, EndedByHost, SessionClosed, SessionNotFound, SessionFull, TimedOut, Cancelled, Other);

/// Four numbers that say what a piece of reliable data is.
struct DataKey {
  int32_t a = 0, b = 0, c = 0, d = 0;
  bool operator==(const DataKey&) const = default;
};

/// Copies share one request to give up.
class Cancellation {
 public:
  Cancellation() : _isCancelled(std::make_shared<bool>(false)) {}
  void Cancel() const { *_isCancelled = true; }
  bool IsCancelled() const { return *_isCancelled; }

 private:
  std::shared_ptr<bool> _isCancelled;
};

struct SessionSettings {
  bool isHost = false;
  /// Host: empty for a made-up one. Client: exactly that session, or any open and visible one.
  std::string name;
  int places = 4;
  /// Sessions whose properties differ count as not found.
  Map<std::string, int> properties;
  bool isOpen = true;
  bool isVisible = true;
  Cancellation cancellation;
};

/// The result to come of a session's start. Routines can wait for it.
class SessionStart {
 public:
  struct State {
    bool isDone = false;
    SessionEnd result = SessionEnd::Normal;
  };
  SessionStart() = default;
  explicit SessionStart(std::shared_ptr<State> state) : _state(std::move(state)) {}

  bool IsDone() const { return !_state || _state->isDone; }
  bool Succeeded() const { return _state && _state->isDone && _state->result == SessionEnd::Normal; }
  SessionEnd Result() const { return _state ? _state->result : SessionEnd::Other; }

 private:
  std::shared_ptr<State> _state;
};

/// What a session tells those who registered with its runner. Components beside the runner are registered already.
class SessionCallbacks {
 public:
  virtual ~SessionCallbacks() = default;
  virtual void OnPlayerJoined(Ref<NetworkRunner> runner, PlayerRef player) {}
  virtual void OnPlayerLeft(Ref<NetworkRunner> runner, PlayerRef player) {}
  virtual void OnSessionEnded(Ref<NetworkRunner> runner, SessionEnd reason) {}
  virtual void OnConnected(Ref<NetworkRunner> runner) {}
  virtual void OnConnectionFailed(Ref<NetworkRunner> runner, SessionEnd reason) {}
  virtual void OnReliableData(Ref<NetworkRunner> runner, PlayerRef sender, const DataKey& key,
                              std::span<const uint8_t> data) {}
  /// Once a tick: this peer's input record, `input.Set(record)`.
  virtual void OnInput(Ref<NetworkRunner> runner, NetworkInput& input) {}

  // Never called: a lost link is a shutdown with the reason "timed out", and the host never changes.
  virtual void OnHostLost(Ref<NetworkRunner> runner) {}
  virtual void OnHostMigration(Ref<NetworkRunner> runner) {}
};

}  // namespace engine
