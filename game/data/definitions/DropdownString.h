#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// An id that authors pick from a list.
struct DropdownString {
  std::string Value;
  bool operator==(const DropdownString&) const = default;
  ENGINE_STRUCT(DropdownString, Value)
};

struct TankString : DropdownString {
  static TankString Empty() { return {}; }
};
struct BiomeString : DropdownString {};
struct TreasureString : DropdownString {};

}  // namespace gearlock
