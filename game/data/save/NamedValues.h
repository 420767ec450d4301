#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// The first pair of that name, or null.
template <class Pairs>
auto* FindNamed(Pairs& pairs, const std::string& name) {
  const int index = pairs.FindIndex([&](const auto& pair) { return pair.x == name; });
  return index < 0 ? nullptr : &pairs[index];
}

/// Appends one with the value 0 when there is none.
template <class Pair>
Pair& FindOrAddNamed(List<Pair>& pairs, const std::string& name) {
  Pair* found = FindNamed(pairs, name);
  return found ? *found : pairs.Add({name, 0});
}

}  // namespace gearlock
