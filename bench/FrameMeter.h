#pragma once
#include <benchmark/benchmark.h>

#include <deque>
#include <memory>
#include <string>
#include <vector>

#include "bench/Bar.h"

namespace engine {
class Window;
}

/// Of this thread, so that other programs don't count.
double ProcessorMilliseconds();
/// What the process has allocated and not freed.
double HeapMebibytes();

/// What one frame has cost: its update, and the preparation of its picture.
struct FrameCost {
  double milliseconds = 0;
  int allocations = 0, draws = 0, triangles = 0;
  size_t textureBytes = 0;
};

/// Draws each frame of the current game at 1080p, as in play, and leaves out only what a graphics card would do:
/// without one the processor would fill the triangles.
class FrameMeter {
 public:
  FrameMeter();
  ~FrameMeter();

  /// Right after a step of the game. What happened between two steps, as the thinking of scripted players, is not in
  /// it.
  FrameCost LastFrame() const;
  /// How often a scene's pictures did not fit and were thrown away.
  int AtlasOverflows() const;

 private:
  std::unique_ptr<engine::Window> _window;
};

/// The frames of one kind of play.
class FrameSeries {
 public:
  void Add(const FrameCost& frame) { _frames.push_back(frame); }
  /// As counters whose names begin with `name`. Of several reports under one name the worst of each counts.
  void Report(benchmark::State& state, const std::string& name) const;
  std::string Summary() const;

 private:
  std::vector<std::pair<std::string, double>> Figures() const;

  std::deque<FrameCost> _frames;
};

/// What frames that are reported under a name have to keep.
class FrameBars {
 public:
  explicit FrameBars(const std::string& name);

 private:
  std::deque<Bar> _bars;
};
