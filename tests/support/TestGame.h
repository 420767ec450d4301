#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/asset/Assets.h"
#include "engine/object/Log.h"
#include "engine/scene/Game.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Time.h"

namespace engine {
class MemoryNetwork;
}

/// Settings for a game that has everything in the content folder.
inline engine::GameSettings WithContent(uint64_t randomSeed = 1) {
  return {.contentFolder = "content", .randomSeed = randomSeed};
}

/// A running game in memory, stepped frame by frame. It is the current game as long as it lives.
/// An error in the engine's log fails the test unless it was announced. Nobody else is on its network: what other games
/// do on this machine is nothing to a test.
class TestGame {
 public:
  /// Without a content folder the game knows only what the test adds.
  explicit TestGame(engine::GameSettings settings = {.randomSeed = 1});
  ~TestGame();

  /// Loads a scene from text: a list of objects.
  engine::Scene& Load(std::string_view json) { return _game.Scenes().LoadText(json); }
  void Step(int frames = 1, float seconds = 1 / 60.0f);
  void StepSeconds(float seconds, float frame = 1 / 60.0f);
  /// Steps through an input script (engine/input/InputScript.h), and then some frames more.
  void Play(std::string_view script, int framesAfter = 0);

  /// The component of an object in the loaded scenes, inactive ones included.
  template <class T>
  T& Get(std::string_view objectName) {
    engine::Ref<engine::SceneObject> object = engine::SceneManager::FindByName(objectName, true);
    if (!object) throw std::runtime_error("no object is named " + std::string(objectName));
    if constexpr (std::is_same_v<T, engine::SceneObject>)
      return *object;
    else
      return *object->Find<T>();
  }

  /// Announces an error whose text contains this.
  void ExpectError(std::string part) { _expected.push_back(std::move(part)); }

  engine::Game* operator->() { return &_game; }
  engine::Game& operator*() { return _game; }

 private:
  std::unique_ptr<engine::MemoryNetwork> _network;
  engine::Game _game;
  engine::Game::Scope _scope;
  std::vector<std::string> _expected;
};
