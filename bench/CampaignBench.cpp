// Four scripted players on their way through the game, with all that is loaded for the first time. Run from the
// project's root.
#include <map>

#include "bench/FrameMeter.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/presentation/transitions/SceneTransitionView.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/stage/rooms/PortalManager.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "tests/support/Playthrough.h"

namespace gearlock {
namespace {

bool IsInTheHulk() { return RoomName().starts_with("Hulk_"); }

bool HidesAll(const Ref<Component>& owner, std::string_view pathOfCover) {
  const Ref<Image> cover = owner ? owner->GetObject().FindChild(pathOfCover)->Find<Image>() : nullptr;
  return cover && cover->IsActiveAndEnabled() && cover->GetAlpha() >= 1;
}

bool IsBehindAFade() {
  if (HidesAll(*CutscenePlayer::instance, "Root/Screen/Fader") || HidesAll(*FaderTransitionView::FaderInstance, "Fade"))
    return true;
  const Ref<SceneTransitionController> transitions = SceneTransitionController::Instance;
  if (!transitions || SceneManager::ActiveName() == "LoadingScene") return true;
  if (IsInTheHulk() && PortalManager::Current()->IsInTransition()) return true;
  return transitions->GetObject().FindAllBelow<SceneTransitionView>().Any(
      [](const Ref<SceneTransitionView>& view) { return view->IsOnTransition(); });
}

void Play(Playthrough& playthrough) {
  if (const std::string problem = playthrough.Play(); !problem.empty()) throw std::runtime_error(problem);
}

/// Reports, under `name`, the worst of each figure among the scenes and the raid's rooms.
void MeasureFrames(benchmark::State& state, Playthrough::Settings settings, const std::string& name) {
  std::map<std::string, FrameSeries> places;
  double longestFade = 0;
  std::function<FrameCost()> lastFrame;
  settings.players = 4;
  settings.onFrame = [&] {
    const FrameCost frame = lastFrame();
    if (IsBehindAFade())
      longestFade = std::max(longestFade, frame.milliseconds);
    else
      places[IsInTheHulk() ? RoomName() : SceneManager::ActiveName()].Add(frame);
  };
  Playthrough playthrough(settings);
  const FrameMeter meter;
  lastFrame = [&] { return meter.LastFrame(); };
  for (auto _ : state) Play(playthrough);

  for (const auto& [place, frames] : places) {
    fmt::print("{}: {}\n", place, frames.Summary());
    frames.Report(state, name);
  }
  state.counters[name + ": fade ms"] = longestFade;
  state.counters[name + ": overflows"] = meter.AtlasOverflows();
}

struct JourneyBars {
  explicit JourneyBars(const std::string& name)
      : frames(name),
        fade(name + ", longest ms behind a fade", name + ": fade ms", "", 100),
        overflows(name + ", times that pictures in use were dropped", name + ": overflows", "", 0) {}
  FrameBars frames;
  Bar fade, overflows;
};

/// As at a first start, with the opening and its lessons.
void PlayFirstMission(benchmark::State& state) {
  MeasureFrames(state, {.missions = 1, .playsTutorials = true}, "First mission");
}

/// Every scene and the whole raid; the duels are cut short.
void PlayToTheCredits(benchmark::State& state) {
  MeasureFrames(state, {.cutsBattlesShort = true, .playsRaidsOut = true}, "Campaign");
}

BENCHMARK(PlayFirstMission)->Iterations(1)->Unit(benchmark::kSecond);
BENCHMARK(PlayToTheCredits)->Iterations(1)->Unit(benchmark::kSecond);
const JourneyBars firstMission("First mission"), campaign("Campaign");

/// The campaign is over too soon: before its last mission the crew forgets those that it has won.
void KeepTheStoryFromEnding() {
  constexpr int kMostMissions = 4;
  const auto won = SaveGameExtension::GetCompletedMission();
  if (won->UnlockedData.Count() >= kMostMissions) won->SetBothViews({});
}

/// From the second departure to the first after thirty more battles, with all the maps, rewards and homecomings
/// between, each time while no scene is loaded. Assets stay once they are loaded, and their number is finite: all are
/// loaded before.
void GrowTheHeap(benchmark::State& state) {
  std::optional<double> first, last;
  int battles = 0;
  bool isDeparting = false;
  const auto hear = [&](const std::string& channel) {
    if (channel == "Trigger_Gameplay_Start") ++battles;
    if (channel == "Trigger_MainMenu_NewGame") KeepTheStoryFromEnding();
    if (channel == "Trigger_MainMenu_NewGame") isDeparting = battles > 0;
    if (channel != "Trigger_Scene_GC_Collected" || !std::exchange(isDeparting, false)) return;
    if (!first) {
      first = HeapMebibytes();
      battles = 0;
    }
    if (battles >= 30) last = HeapMebibytes();
  };
  Playthrough::Settings settings{.players = 4, .cutsBattlesShort = true};
  settings.prepare = [&] {
    AssetStore& assets = AssetStore::Current();
    for (const auto& entry : assets.Index().All()) assets.LoadKind(entry->path, *entry->kind);
    GameEventRelayer::OnRelay() += hear;
  };
  settings.goesOn = [&](Playthrough&) { return !last; };
  Playthrough playthrough(settings);
  for (auto _ : state) Play(playthrough);
  state.counters["heap growth MiB"] = last.value() - first.value();
}

BENCHMARK(GrowTheHeap)->Iterations(1)->Unit(benchmark::kSecond);
const Bar heap("MiB by which the heap grows over 30 battles", "heap growth MiB", "", 1);

/// From nothing to the menu that answers keys. A frame lasts a sixtieth of a second at least.
void OpenTheMenu(benchmark::State& state) {
  for (auto _ : state) {
    const double start = ProcessorMilliseconds();
    TestGame game({.contentFolder = "./content"});  // by another name, so that it is read anew
    const FrameMeter meter;
    SceneManager::Load(0);
    double milliseconds = ProcessorMilliseconds() - start;
    while ((SceneManager::ActiveName() != "MainMenuScene" || IsBehindAFade()) && milliseconds < 60'000) {
      game.Step();
      milliseconds += std::max(1000.0 / 60, meter.LastFrame().milliseconds);
    }
    state.counters["seconds to the menu"] = milliseconds / 1000;
  }
}

BENCHMARK(OpenTheMenu)->Iterations(1)->Unit(benchmark::kSecond);
const Bar opening("Seconds from the start to the menu", "seconds to the menu", "", 2);

}  // namespace
}  // namespace gearlock
