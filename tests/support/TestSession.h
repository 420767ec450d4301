#pragma once
#include <functional>
#include <memory>
#include <vector>

#include "engine/input/KeyCode.h"
#include "engine/net/MemoryTransport.h"
#include "engine/net/NetworkRunner.h"
#include "tests/support/TestGame.h"

/// A round trip of 140 ± 40 ms and 5 % loss: the game has to be playable on it.
inline constexpr engine::MemoryNetwork::Conditions kBadLine{.delay = 0.07, .jitter = 0.02, .loss = 0.05};

/// Several running games in one process, joined by a network in memory. The first is the host's.
///
///   TestSession session(kBadLine);
///   session.AddGames(3, [] { engine::AssetStore::Current().AddTemplate(…); });
///   session.Join();
///   session.On(1, [&] { … });
class TestSession {
 public:
  explicit TestSession(engine::MemoryNetwork::Conditions conditions = {.delay = 0.02}, uint32_t seed = 1);
  ~TestSession();

  /// Each begins with `prepare`, which gives it its content and scenes, and has a random seed of its own.
  void AddGames(int count, const std::function<void()>& prepare = {}, engine::GameSettings settings = {});
  /// Starts the host's session and brings in all other games, one after the other.
  void Join();
  /// The start of one game's session, not yet awaited.
  engine::SessionStart Start(int game, engine::SessionSettings settings);

  template <class Function>
  decltype(auto) On(int game, Function&& function) {
    return (*_games[static_cast<size_t>(game)])->Do(std::forward<Function>(function));
  }
  /// Frames of all games and of the network between them.
  void Step(int frames = 1, float seconds = 1 / 60.0f);
  void StepSeconds(float seconds) { Step(static_cast<int>(seconds * 60)); }
  /// A key of one game's keyboard, and time for what it starts.
  void Press(int game, engine::KeyCode key, int framesAfter = 30);
  /// Until `done` says so; false when it never does.
  bool StepUntil(const std::function<bool()>& done, float seconds = 10);

  engine::NetworkRunner& Runner(int game) { return *_runners[static_cast<size_t>(game)]; }
  bool HasRunner(int game) const { return static_cast<bool>(_runners[static_cast<size_t>(game)]); }
  TestGame& Game(int game) { return *_games[static_cast<size_t>(game)]; }
  int Count() const { return static_cast<int>(_games.size()); }
  /// Stops a game without a word to the others.
  void Kill(int game);
  /// It has only stood still, and goes on.
  void Revive(int game);
  /// Of the session that it is in.
  void SetLine(int game, bool works);
  bool IsDead(int game) const { return _isDead[static_cast<size_t>(game)]; }

  engine::MemoryNetwork network;

 private:
  std::vector<std::unique_ptr<TestGame>> _games;
  std::vector<engine::Ref<engine::NetworkRunner>> _runners;
  std::vector<bool> _isDead;
  std::vector<std::string> _addresses;
};
