/*
 * Pairs of a label and a value that compare by both parts, with an ordering for the whole-number
 * kind.
 */
#pragma once
#include "engine/object/Struct.h"
#include "game/core/Core.h"

namespace gearlock {

/// A number with a label.
struct VectorStringDouble {
  std::string x;
  double y = 0;
  bool operator==(const VectorStringDouble&) const = default;
  ENGINE_STRUCT(VectorStringDouble, x, y)
};

struct StringDoublePair {
  std::string x;
  double y = 0;
  bool operator==(const StringDoublePair&) const = default;
  ENGINE_STRUCT(StringDoublePair, x, y)
};

struct StringIntPair {
  std::string x;
  int y = 0;
  bool operator==(const StringIntPair&) const = default;
  ENGINE_STRUCT(StringIntPair, x, y)
};

struct StringBoolPair {
  std::string x;
  bool y = false;
  bool operator==(const StringBoolPair&) const = default;
  ENGINE_STRUCT(StringBoolPair, x, y)
};

/// Orders pairs by their number alone, lowest first: `pairs.Sort(StringIntPairComparer())`.
struct StringIntPairComparer {
  // Two comparisons instead of a subtraction, which could overflow: 5 against 3 gives 1 - 0 = 1,
  // and 3 against 5 gives 0 - 1 = -1.
  static int Compare(const StringIntPair& a, const StringIntPair& b) { return (a.y > b.y) - (a.y < b.y); }
  // Pairs with equal numbers rank as equivalent here, even where == tells them apart by label.
  bool operator()(const StringIntPair& a, const StringIntPair& b) const { return Compare(a, b) < 0; }
};

}  // namespace gearlock
