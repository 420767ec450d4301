/*
 * Plays one long playthrough and starts a detour from the new screens it meets. The playthrough
 * asks _goesOn whether to continue; PlayUntil swaps that condition for as long as it plays, and
 * Take puts GoesOn there. GoesOn looks for new screens on device 0 and hands them to TakeHere,
 * which numbers them and picks those to try. A detour normally runs in a process of its own, so
 * the main playthrough continues as if nothing had happened.
 */
#include "tests/support/Detours.h"

#include <gtest/gtest.h>

#include "engine/data/Text.h"
#include "engine/ui/Canvas.h"
#include "game/core/events/GameEvent.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/view/WorldMapController.h"
#include "tests/support/OwnProcess.h"

namespace gearlock {

static std::string NameOf(const SceneObject& screen) {
  return screen.Parent() ? screen.Parent()->Name() + "/" + screen.Name() : screen.Name();
}

// Text that is no number gives 0, not the other value.
int NumberFromEnvironment(const char* name, int otherwise) {
  const char* text = std::getenv(name);
  return text ? std::atoi(text) : otherwise;
}

Detours::Detours(Settings settings) : _settings(std::move(settings)) {
  Playthrough::Settings road = _settings.road;
  // Only the copy of the settings gets the new hook; Prepare still calls the caller's own from
  // _settings.
  road.prepare = [this] { Prepare(); };
  road.goesOn = [this](Playthrough&) {
    const auto goesOn = _goesOn;  // a detour without a copy puts its own in its place meanwhile
    return goesOn();
  };
  _road = std::make_unique<Playthrough>(road);
}

void Detours::Prepare() {
  if (!_settings.preset.empty()) PlantPreset(_settings.preset);
  if (_settings.road.prepare) _settings.road.prepare();
  // The listener keeps a reference to its element, so _devices must not move its elements as it
  // grows.
  GameEventRelayer::OnRelay() += [&device = _devices.emplace_back()](const std::string& channel) {
    if (channel == "Trigger_Gameplay_Start") device.isFighting = true;
    if (channel == "Trigger_Gameplay_GameOver_Start") device.isFighting = false;
    // A new scene resets all that is known of the device except the count of its scene changes.
    if (channel == "Trigger_Scene_GC_Collected") device = {.sceneChanges = device.sceneChanges + 1};
  };
}

void Detours::Take(const Detour& detour) {
  EXPECT_EQ(PlayUntil([&] { return !GoesOn(detour); }), "");
}

std::string Detours::PlayUntil(std::function<bool()> isMet) {
  const auto earlier = _goesOn;
  _goesOn = std::not_fn(std::move(isMet));
  const std::string problem = _road->Play();
  _goesOn = earlier;
  return problem;
}

bool Detours::GoesOn(const Detour& detour) {
  // Frames 1 to 9 pass unseen and frame 10 looks, as gathering the screens each time would be
  // slow.
  if (++_frame % 10 != 0) return true;
  const std::string screen = Session().On(0, [&] { return NewScreens(); });
  return screen.empty() || TakeHere(screen, detour);
}

bool Detours::TakeHere(const std::string& screen, const Detour& detour) {
  _screen = screen;
  // Skipped screens are numbered too, so a detour has the same luck alone as among others: seed 3
  // and number 7 give 30007.
  _chance.Seed(_settings.road.seed * 10'000 + ++_number);
  const int only = NumberFromEnvironment("GEARLOCK_DETOUR", 0);
  // With a stride of 5, numbers 5, 10 and 15 are taken; with GEARLOCK_DETOUR at 7, only 7.
  if (only ? _number != only : _number % _settings.stride != 0) return true;
  ++_taken;
  if (only) TellOfEverything();
  const std::string problem = only ? detour(*this) : TakeInCopy(detour);
  if (!problem.empty()) ADD_FAILURE() << "detour " << _number << ", from " << _screen << ": " << problem;
  // A single detour has run in this very game and changed it, so the playthrough ends after it.
  return !only;
}

void Detours::TellOfEverything() {
  for (int device = 0; device < Session().Count(); ++device)
    Session().On(device, [&] {
      GameEventRelayer::OnRelay() += [this, device](const std::string& channel) {
        fmt::print("{:8.2f} device {}: {}\n", Session().network.Now(), device + 1, channel);
      };
    });
}

std::string Detours::NewScreens() {
  const std::set<std::string> before = std::exchange(_shown, ShownScreens());
  std::string names;
  // Each new screen's visit is counted, even if another is returned. With a limit of 1, a second
  // appearance counts 2 and is passed over.
  for (const std::string& name : _shown)
    if (!before.contains(name) && ++_visits[name] <= _settings.visits && names.empty()) names = name;
  return names;
}

std::string Detours::TakeInCopy(const Detour& detour) {
  constexpr char kSeparator[] = "\x1e";
  constexpr int kLongestSeconds = 900;
  using Task = std::function<std::string()>;
  // Otherwise the copy would inherit buffered output and print it again.
  std::fflush(nullptr);
  OwnProcess<Task> copy(Task([&] {
    // Ends a hanging copy, which the catch below then reports.
    alarm(kLongestSeconds);
    std::string answer = detour(*this);
    for (const std::string& note : _notes) answer += kSeparator + note;
    // The mark keeps an answer without a problem from being empty. With one note "a" the parts are
    // "!" and "a", and substr(1) leaves no problem.
    return "!" + answer;
  }));
  try {
    const std::vector<std::string> parts =
        Split(copy.Ask([](Task& task, const std::string&) { return task(); }), kSeparator);
    _notes.insert(parts.begin() + 1, parts.end());
    return parts.front().substr(1);
  } catch (const std::runtime_error&) {
    return "the game crashed or hung";
  }
}

/// After a battle the map comes back without its scene.
std::string Detours::ShownScene() {
  const Ref<WorldMapController> map = WorldMapController::Instance;
  return map && map->IsActiveAndEnabled() ? map->GetSceneName() : SceneManager::ActiveName();
}

std::set<std::string> Detours::ShownScreens() {
  const std::string scene = ShownScene();
  std::set<std::string> names{scene};
  for (const Ref<Canvas>& canvas : SceneManager::FindAll<Canvas>())
    if (canvas->place == CanvasPlace::Screen) names.insert(scene + "/" + NameOf(canvas->GetObject()));
  if (const Ref<CutscenePlayer> player = CutscenePlayer::instance; player && player->IsRunning())
    names.insert("cutscene " + player->CutscenePlayed);
  // With the room in the name, each new room counts as a new screen.
  if (scene == "GameplayScene") names.insert("stage " + RoomName());
  return names;
}

}  // namespace gearlock
