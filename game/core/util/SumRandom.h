#pragma once
#include "engine/math/Random.h"
#include "engine/scene/Game.h"
#include "game/core/Core.h"

namespace gearlock {

template <class T>
struct SumRandomCandidate {
  T Object{};
  float RawChance = 0;  // its weight
  Vector2 MinMax{};     // its stretch of the line on which all weights lie end to end
};

/// Draws values by weight. What one call takes out of the draw stays out of the next.
///   draw.Add({relic, 3});
template <class T>
class SumRandom {
 public:
  void Add(SumRandomCandidate<T> newCandidate) {
    _candidate.Add(newCandidate);
    _original.Add(std::move(newCandidate));
  }

  /// At most `tries` values: a try that draws an empty reference yields nothing.
  List<T> Execute(int tries, bool removeEveryTry, bool resetOnEmpty) {
    _candidate.Sort([](const auto& a, const auto& b) { return a.RawChance < b.RawChance; });
    List<T> drawn;
    for (int attempt = 0; attempt < tries && !_candidate.IsEmpty(); ++attempt) {
      const int index = Draw();
      if (index < 0 || IsNone(_candidate[index].Object)) continue;
      drawn.Add(_candidate[index].Object);
      if (removeEveryTry) _candidate.RemoveAt(index);
      if (resetOnEmpty && _candidate.IsEmpty()) _candidate = _original;
    }
    return drawn;
  }

  static void RecalculateChance(List<SumRandomCandidate<T>>& candidates, float& total) {
    total = 0;
    for (auto& candidate : candidates) {
      candidate.MinMax = {total, total + candidate.RawChance};
      total = candidate.MinMax.y;
    }
  }

 private:
  /// Where two stretches meet, the earlier candidate wins.
  int Draw() {
    if (_candidate.Count() == 1) return 0;
    float total;
    RecalculateChance(_candidate, total);
    const float number = Game::Current().Random().Range(0.0f, total);
    return _candidate.FindIndex(
        [&](const auto& candidate) { return candidate.MinMax.x <= number && number <= candidate.MinMax.y; });
  }

  static bool IsNone(const T& value) {
    if constexpr (requires { typename T::Target; }) return !value;
    return false;
  }

  List<SumRandomCandidate<T>> _candidate;  // still in the draw
  List<SumRandomCandidate<T>> _original;   // all ever added
};

}  // namespace gearlock
