#pragma once
#include <memory>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/object/GameLocal.h"
#include "engine/scene/Routine.h"

namespace engine {

class AssetStore;
class ContentIndex;
class Log;
class PreferenceStore;
class Random;
class RoutineScheduler;
class SceneManager;
class System;
class Time;

struct GameSettings {
  /// Everything the game reads. Games that share a folder share its index.
  std::string contentFolder;
  /// Where progress is kept; empty keeps it in memory.
  std::string preferenceFile;
  uint64_t randomSeed = 0;
  /// False for tests and servers: no window, no sound; layout, clip lengths and notices work as usual.
  bool hasWindow = false;
};

/// One running copy of the game with all of its state. Several can live in one process and are stepped in turn.
class Game {
 public:
  explicit Game(GameSettings settings = {});
  ~Game();
  Game(const Game&) = delete;

  /// The game whose code is running. Raises an error outside of any.
  static Game& Current();
  static Game* CurrentOrNull() { return _current; }

  /// Makes a game the current one for a while.
  class Scope {
   public:
    explicit Scope(Game* game);
    ~Scope();

   private:
    Game* _previous;
    engine::Log* _previousLog;
  };
  /// Acts on this game from outside: `host.Do([&] { … })`.
  template <class Function>
  decltype(auto) Do(Function&& function) {
    Scope scope(this);
    return std::forward<Function>(function)();
  }

  /// Runs one frame. `seconds` is the measured time since the last one.
  void Step(float seconds);

  /// A service of the engine, such as physics; see System.
  template <class T>
  T& Get() {
    return static_cast<T&>(*_systems[T::SystemIndex()]);
  }

  const std::vector<std::unique_ptr<System>>& Systems() const { return _systems; }

  /// Routines that belong to no component outlive scenes.
  Routine StartRoutine(Routine routine);

  /// Asks the main loop to end after this frame.
  void Quit() { _quits = true; }
  bool Quits() const { return _quits; }

  const GameSettings& Settings() const { return _settings; }
  engine::Time& Time() { return *_time; }
  engine::Random& Random() { return *_random; }
  engine::Log& Log() { return *_log; }
  PreferenceStore& Preferences() { return *_preferences; }
  AssetStore& Assets() { return *_assets; }
  SceneManager& Scenes() { return *_scenes; }
  RoutineScheduler& Routines() { return *_routines; }

 private:
  friend class GameLocalBase;
  static inline Game* _current = nullptr;

  GameSettings _settings;
  bool _quits = false;
  std::unique_ptr<engine::Log> _log;
  std::vector<std::unique_ptr<GameLocalBase::Holder>> _locals;
  std::unique_ptr<engine::Time> _time;
  std::unique_ptr<engine::Random> _random;
  std::unique_ptr<PreferenceStore> _preferences;
  std::unique_ptr<AssetStore> _assets;
  std::unique_ptr<RoutineScheduler> _routines;
  std::unique_ptr<SceneManager> _scenes;
  std::vector<std::unique_ptr<System>> _systems;
};

}  // namespace engine
