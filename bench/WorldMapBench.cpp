/*
 * Builds a world map of four long sections in a real game and measures what its frames cost. The
 * first ten seconds of play give the slowest early frame, then the three remaining sections are
 * added one by one and the slowest of those frames is kept. Only after that does the measured loop
 * start, and both peaks go out as counters beside the frame report.
 */
#include "bench/FrameMeter.h"
#include "engine/data/Text.h"
#include "engine/scene/Game.h"
#include "game/worldmap/generation/WorldMapGenerator.h"
#include "game/worldmap/view/WorldMapView.h"
#include "tests/game/worldmap/Journey.h"

namespace gearlock {

namespace {

template <class Work>
double MillisecondsFor(Work work) {
  const double start = ProcessorMilliseconds();
  work();
  return ProcessorMilliseconds() - start;
}

/// The overview of the largest map, four long sections, at 1080p.
void ShowLargestMap(benchmark::State& state) {
  Game game({.contentFolder = "content", .randomSeed = 1});
  const Game::Scope scope(&game);
  const FrameMeter meter;
  UnlockTheRoad();
  const auto section = [](const char* biome) { return "{ " + Section(biome, "Long") + " }"; };
  SetMission(R"("Biomes": [)" + Join({section("forest"), section("desert"), section("snow"), section("snow")}, ", ") +
             "]");
  game.Scenes().LoadText(R"([ { "template": "World/Journey" } ])");
  const auto step = [&] { return MillisecondsFor([&] { game.Step(1 / 60.0f); }); };
  double firstSection = 0, longestSection = 0;
  // Runs 600 steps before the measured loop, so the peak of building the first section doesn't
  // fall into the series.
  for (int frame = 0; frame < 10 * 60; ++frame) firstSection = std::max(firstSection, step());
  for (int added = 0; added < 3; ++added)
    longestSection = std::max(longestSection, MillisecondsFor([&] {
                                SceneManager::FindFirst<WorldMapGenerator>()->NewSection();
                                SceneManager::FindFirst<WorldMapView>()->Invalidate();
                                game.Step(1 / 60.0f);
                              }));
  FrameSeries frames;
  for (auto _ : state) {
    step();
    // The time that step() returns is dropped here: the series takes the meter's reading of the
    // frame instead.
    frames.Add(meter.LastFrame());
  }
  frames.Report(state, "Largest map");
  state.counters["first section ms"] = firstSection;
  state.counters["new section ms"] = longestSection;
}

BENCHMARK(ShowLargestMap)->Iterations(300)->Unit(benchmark::kMillisecond);
const FrameBars largest("Largest map");
// The second text repeats the counter's key in ShowLargestMap, so rename both together.
const Bar first("Milliseconds for the frame in which a map's first section appears", "first section ms", "", 100);
const Bar further("For that of a further section", "new section ms", "", 100);

}  // namespace

}  // namespace gearlock
