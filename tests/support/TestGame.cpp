/*
 * Runs one game on a network of its own and turns the game's log into test results. The
 * constructor makes the game current before it sets the network services, so that they are this
 * game's. The destructor then matches the logged errors with the announced ones, and fails the
 * test for what is left on either side.
 */
#include "tests/support/TestGame.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/input/InputScript.h"
#include "engine/net/MemoryTransport.h"
#include "engine/net/NetworkRunner.h"

/// GEARLOCK_LUCK=N gives every test other luck: none may need the usual one.
static engine::GameSettings WithLuck(engine::GameSettings settings) {
  // N = 2 adds 2000 to the seed; text that isn't a number adds 0.
  if (const char* luck = std::getenv("GEARLOCK_LUCK")) settings.randomSeed += 1000 * std::strtoull(luck, nullptr, 10);
  return settings;
}

TestGame::TestGame(engine::GameSettings settings)
    : _network(std::make_unique<engine::MemoryNetwork>()), _game(WithLuck(std::move(settings))), _scope(&_game) {
  engine::NetworkServices& services = engine::NetworkServices::Current();
  services.makeTransport = [this] { return _network->MakeTransport(); };
  services.makeDiscovery = [this] { return _network->MakeDiscovery(); };
}

TestGame::~TestGame() {
  // Unloading comes first, so that errors logged by it are judged too.
  _game.Scenes().UnloadAll();
  std::set<std::string> told;
  for (const engine::LogEntry& entry : _game.Log().Entries()) {
    if (entry.level != engine::LogLevel::Error) continue;
    bool expected = false;
    for (std::string& part : _expected) {
      if (part.empty() || entry.text.find(part) == std::string::npos) continue;
      expected = true;
      // An announcement covers one error; a second with the same text needs another.
      part.clear();
      break;
    }
    if (!expected && told.size() < 10 && told.insert(entry.text).second)
      ADD_FAILURE() << "error in the log: " << entry.text;
  }
  for (const std::string& part : _expected) EXPECT_TRUE(part.empty()) << "no error said \"" << part << "\"";
}

void TestGame::Step(int frames, float seconds) {
  for (int i = 0; i < frames; ++i) {
    _network->Step(seconds);
    _game.Step(seconds);
  }
}
void TestGame::StepSeconds(float seconds, float frame) {
  // Half a frame of slack absorbs rounding: 1 s at 1/60 gives 60 steps, not 61.
  for (float passed = 0; passed < seconds - frame / 2; passed += frame) _game.Step(frame);
}

void TestGame::Play(std::string_view script, int framesAfter) {
  for (engine::InputScript steps(script); steps.Step();) Step();
  Step(framesAfter);
}
