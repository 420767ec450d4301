#include <benchmark/benchmark.h>

#include <chrono>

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

template <class Work>
double MillisecondsFor(Work work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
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
  for (int frame = 0; frame < 10 * 60; ++frame) game.Step(1 / 60.0f);

  double longestSection = 0;
  for (int added = 0; added < 3; ++added)
    longestSection = std::max(longestSection, MillisecondsFor([&] {
                                SceneManager::FindFirst<WorldMapGenerator>()->NewSection();
                                SceneManager::FindFirst<WorldMapView>()->Invalidate();
                                game.Step(1 / 60.0f);
                              }));
  for (auto _ : state) game.Step(1 / 60.0f);
  picture.TakePicture();
  state.counters["new section ms"] = longestSection;
  state.counters["map draw calls"] = picture.DrawCount();
  state.counters["map triangles"] = picture.TriangleCount();
  picture.SetWindow(nullptr);
}

BENCHMARK(ShowLargestMap)->Iterations(300)->Unit(benchmark::kMillisecond);
const Bar draws("Draw calls of the largest map", "map draw calls", "", 150);
const Bar triangles("Its triangles", "map triangles", "", 200'000);

}  // namespace

}  // namespace gearlock
