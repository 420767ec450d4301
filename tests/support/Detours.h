#pragma once
#include <map>
#include <set>

#include "tests/support/Playthrough.h"

namespace gearlock {

/// Follows a playthrough, and tries something on each screen that it comes to. Each try runs in a copy of the process,
/// so the playthrough goes on as if nothing had happened.
///
/// A try that went wrong is told with its number. GEARLOCK_DETOUR=number takes that one alone, without a copy,
/// and prints the channels that are raised.
class Detours {
 public:
  /// Answers what went wrong, or nothing.
  using Detour = std::function<std::string(Detours&)>;
  struct Settings {
    Playthrough::Settings road;
    std::string preset;  // the saved game that all start with; a folder of content/texts/Presets
    int visits = 1;      // to one screen, that get a detour
    int stride = 1;      // of so many detours one is taken
  };

  explicit Detours(Settings settings);
  /// Each detour that goes wrong fails the test.
  void Take(const Detour& detour);
  /// One, from where the road stands. False when it was taken without a copy, so that the road can't go on.
  bool TakeHere(const std::string& screen, const Detour& detour);
  int TakenCount() const { return _taken; }
  /// All that the detours have noted.
  const std::set<std::string>& Notes() const { return _notes; }

  // For a detour.
  Playthrough& Road() { return *_road; }
  TestSession& Session() { return _road->Session(); }
  const std::string& Screen() const { return _screen; }
  /// Its own, the same in each run.
  Random& Chance() { return _chance; }
  void Note(std::string note) { _notes.insert(std::move(note)); }
  /// The scripted players play on. Answers what went wrong.
  std::string PlayUntil(std::function<bool()> isMet);
  bool IsFighting(int device) const { return _devices[device].isFighting; }
  int SceneChanges(int device) const { return _devices[device].sceneChanges; }

  // Of the current game.
  static std::string ShownScene();
  static std::set<std::string> ShownScreens();

 private:
  struct Device {
    bool isFighting = false;
    int sceneChanges = 0;
  };

  void Prepare();
  bool GoesOn(const Detour& detour);
  void TellOfEverything();
  std::string NewScreens();
  std::string TakeInCopy(const Detour& detour);

  Settings _settings;
  std::deque<Device> _devices;
  std::function<bool()> _goesOn;
  std::unique_ptr<Playthrough> _road;
  Random _chance{1};

  std::set<std::string> _shown, _notes;
  std::map<std::string, int> _visits;
  std::string _screen;
  int _frame = 0, _number = 0, _taken = 0;
};

/// A number from the environment, for the long forms of tests.
int NumberFromEnvironment(const char* name, int otherwise);

}  // namespace gearlock
