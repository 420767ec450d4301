#include <benchmark/benchmark.h>

#include <ctime>

#include "bench/Bar.h"
#include "engine/data/Text.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "engine/scene/Game.h"
#include "game/worldmap/generation/WorldMapGenerator.h"
#include "game/worldmap/view/WorldMapView.h"
#include "tests/game/worldmap/Journey.h"

namespace gearlock {

namespace {

/// Of the processor, so that other programs don't count.
template <class Work>
double MillisecondsFor(Work work) {
  const std::clock_t start = std::clock();
  work();
  return 1000.0 * static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

/// The overview of the largest map, four long sections, at 1080p.
void ShowLargestMap(benchmark::State& state) {
  const std::unique_ptr<Window> window = Window::Open({.width = 1920, .height = 1080, .isHidden = true});
  Game game({.contentFolder = "content", .randomSeed = 1});
  const Game::Scope scope(&game);
  RenderSystem& picture = RenderSystem::Current();
  picture.SetWindow(window.get());
  picture.DrawEachFrame(false);
  UnlockTheRoad();
  const auto section = [](const char* biome) { return "{ " + Section(biome, "Long") + " }"; };
  SetMission(R"("Biomes": [)" + Join({section("forest"), section("desert"), section("snow"), section("snow")}, ", ") +
             "]");
  game.Scenes().LoadText(R"([ { "template": "World/Journey" } ])");
  const auto step = [&] { return MillisecondsFor([&] { game.Step(1 / 60.0f); }); };
  double firstSection = 0, longestSection = 0;
  for (int frame = 0; frame < 10 * 60; ++frame) firstSection = std::max(firstSection, step());
  for (int added = 0; added < 3; ++added)
    longestSection = std::max(longestSection, MillisecondsFor([&] {
                                SceneManager::FindFirst<WorldMapGenerator>()->NewSection();
                                SceneManager::FindFirst<WorldMapView>()->Invalidate();
                                game.Step(1 / 60.0f);
                              }));
  std::vector<double> frames;
  for (auto _ : state) frames.push_back(step());
  std::ranges::sort(frames);
  state.counters["slow map frame ms"] = frames[frames.size() * 99 / 100];
  state.counters["first section ms"] = firstSection;
  picture.TakePicture();
  state.counters["new section ms"] = longestSection;
  state.counters["map draw calls"] = picture.DrawCount();
  state.counters["map triangles"] = picture.TriangleCount();
  picture.SetWindow(nullptr);
}

BENCHMARK(ShowLargestMap)->Iterations(300)->Unit(benchmark::kMillisecond);
const Bar frame("Milliseconds for a frame of the largest map, without drawing", "ShowLargestMap", "", 2);
const Bar slowFrame("In 99 of 100 frames", "slow map frame ms", "", 4);
const Bar first("Milliseconds for the frame in which a map's first section appears", "first section ms", "", 100);
const Bar further("For that of a further section", "new section ms", "", 100);
const Bar draws("Draw calls of the largest map", "map draw calls", "", 150);
const Bar triangles("Its triangles", "map triangles", "", 200'000);

}  // namespace

}  // namespace gearlock
