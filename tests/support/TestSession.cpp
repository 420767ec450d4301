/*
 * Runs several games in lockstep over one shared network in memory. AddGames makes each game and
 * points its services at that network, Start gives one a runner, and Join does so for all, the
 * host first. What waits here passes time through Step, which moves the network and then each game
 * that isn't dead.
 */
#include "tests/support/TestSession.h"

#include "tests/support/Keys.h"

using namespace engine;

TestSession::TestSession(MemoryNetwork::Conditions conditions, uint32_t seed) : network(seed) {
  network.conditions = conditions;
}

/// Each game gives the one before its place as the current one.
TestSession::~TestSession() {
  while (!_games.empty()) _games.pop_back();
}

void TestSession::AddGames(int count, const std::function<void()>& prepare, engine::GameSettings settings) {
  for (int i = 0; i < count; i++) {
    ++settings.randomSeed;
    _games.push_back(std::make_unique<TestGame>(settings));
    _runners.emplace_back();
    _isDead.push_back(false);
    _addresses.emplace_back();
    const size_t game = _games.size() - 1;
    On(static_cast<int>(game), [&] {
      // These replace the network that TestGame's constructor gave the game for itself. They are
      // in place before prepare runs.
      NetworkServices& services = NetworkServices::Current();
      services.makeTransport = [this, game] {
        std::unique_ptr<Transport> transport = network.MakeTransport();
        // SetLine unplugs by address, so that of the latest transport is kept.
        _addresses[game] = transport->Address();
        return transport;
      };
      services.makeDiscovery = [this] { return network.MakeDiscovery(); };
      if (prepare) prepare();
    });
  }
}

SessionStart TestSession::Start(int game, SessionSettings settings) {
  return On(game, [&] {
    Ref<NetworkRunner> runner = NewObject("Runner")->Add<NetworkRunner>();
    _runners[static_cast<size_t>(game)] = runner;
    return runner->Start(settings);
  });
}

void TestSession::Join() {
  for (int i = 0; i < Count(); i++) {
    SessionStart start = Start(i, {.isHost = i == 0, .name = "TEST"});
    if (!StepUntil([&] { return start.IsDone(); }) || !start.Succeeded())
      throw std::runtime_error("game " + std::to_string(i) + " could not join");
  }
  Step(30);
}

void TestSession::Step(int frames, float seconds) {
  for (int frame = 0; frame < frames; frame++) {
    network.Step(seconds);
    // A killed game gets no frames while the network goes on, but On still reaches it.
    for (size_t i = 0; i < _games.size(); i++)
      if (!_isDead[i]) (*_games[i])->Step(seconds);
  }
}

bool TestSession::StepUntil(const std::function<bool()>& done, float seconds) {
  // 10 s are at most 600 frames. The question is asked before each and once after the last, so
  // success in the final frame still counts.
  for (int frame = 0; frame < seconds * 60; frame++) {
    if (done()) return true;
    Step();
  }
  return done();
}

void TestSession::Press(int game, KeyCode key, int framesAfter) {
  for (const bool isDown : {true, false}) {
    On(game, [&] { SetKeyDown(key, isDown); });
    Step(isDown ? 2 : framesAfter);
  }
}

void TestSession::Kill(int game) { _isDead[static_cast<size_t>(game)] = true; }

void TestSession::Revive(int game) { _isDead[static_cast<size_t>(game)] = false; }

void TestSession::SetLine(int game, bool works) { network.SetUnplugged(_addresses[static_cast<size_t>(game)], !works); }
