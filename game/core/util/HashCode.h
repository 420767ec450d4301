#pragma once
#include <bit>

#include "engine/data/Md5.h"
#include "game/core/Core.h"

namespace gearlock {

class HashCode {
 public:
  /// A whole number that is the same on every device, so that rules can compare texts. 0 for an empty text.
  static double GetDoubleHashCode(std::string_view strText) {
    if (strText.empty()) return 0;
    const auto digest = Md5(strText);
    return std::bit_cast<int32_t>(digest[0] | digest[1] << 8 | digest[2] << 16 | uint32_t{digest[3]} << 24);
  }
};

}  // namespace gearlock
