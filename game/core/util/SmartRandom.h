#pragma once
#include "game/core/Core.h"
#include "game/core/util/RandomItem.h"

namespace gearlock {

/// Picks values by chance, each once before any comes again, and never the same one twice in a row.
template <class T>
class SmartRandom {
 public:
  SmartRandom() = default;
  explicit SmartRandom(List<T> candidates) : _candidates(std::move(candidates)) {}

  /// Other values to pick from. The places that have come up stay out until the round ends.
  void CreateCandidate(List<T> candidates) {
    _candidates = std::move(candidates);
    _pickedIndex.RemoveWhere([&](int index) { return index >= _candidates.Count(); });
    if (_pickedIndex.Count() == _candidates.Count()) _pickedIndex.Clear();
  }

  /// T's default when there are no candidates.
  T RandomPick() {
    if (_candidates.IsEmpty()) return T();
    if (_candidates.Count() == 1) return _candidates.First();

    List<int> open;
    for (int index = 0; index < _candidates.Count(); ++index)
      if (!_pickedIndex.Contains(index)) open.Add(index);
    const int picked = RandomItem(open);
    if (open.Count() == 1) _pickedIndex.Clear();
    _pickedIndex.Add(picked);
    return _candidates[picked];
  }

 private:
  List<T> _candidates;
  List<int> _pickedIndex;
};

}  // namespace gearlock
