// Measures the hot paths and fails when one costs too much.
#include <fmt/format.h>

#include <cstdlib>
#include <map>

#include "bench/Bar.h"
#include "engine/object/Heap.h"

namespace {

/// Keeps the best repetition of each.
class Reporter : public benchmark::ConsoleReporter {
 public:
  Reporter() : ConsoleReporter(OO_None) {}  // no table has room for the counters
  void ReportRuns(const std::vector<Run>& runs) override {
    ConsoleReporter::ReportRuns(runs);
    for (const Run& run : runs) {
      if (run.run_type != Run::RT_Iteration) continue;
      Keep(run.run_name.function_name, run.GetAdjustedCPUTime());
      for (const auto& [name, counter] : run.counters) Keep(name, counter.value);
    }
  }
  std::map<std::string, double> values{{"", 1}};

 private:
  void Keep(const std::string& name, double value) {
    double& best = values.try_emplace(name, value).first->second;
    best = std::min(best, value);
  }
};

}  // namespace

int main(int argc, char** argv) {
  engine::PrepareHeap();  // as the game does
  setenv("SDL_VIDEODRIVER", "offscreen", false);
  setenv("SDL_AUDIODRIVER", "dummy", false);
  benchmark::Initialize(&argc, argv);
  Reporter reporter;
  benchmark::RunSpecifiedBenchmarks(&reporter);
  // Without a filter, and not asked for a mere list.
  const bool hasRunAll = benchmark::GetBenchmarkFilter().empty() && reporter.values.size() > 1;
  bool isGood = true;
  for (const Bar* bar : Bar::All()) {
    if (!reporter.values.contains(bar->measured) || !reporter.values.contains(bar->against)) {
      if (!hasRunAll || bar->measured.ends_with(" fragments")) continue;  // not every driver counts those
      fmt::print("GONE {}: nothing has measured it\n", bar->what);
      isGood = false;
      continue;
    }
    const double value = reporter.values[bar->measured] / reporter.values[bar->against];
    fmt::print("{} {}: {:.2f} (at most {})\n", value <= bar->atMost ? "ok  " : "OVER", bar->what, value, bar->atMost);
    isGood = isGood && value <= bar->atMost;
  }
  return isGood ? 0 : 1;
}
