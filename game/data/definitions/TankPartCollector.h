#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankVariable;

/// Hands out the parts of beaten tanks.
class TankPartCollector {
 public:
  bool IsOwnTank(Ref<TankVariable> collectedTank) const;
  /// Gains one of the missing parts and gives its id; empty when none is missing.
  std::string CollectPart(Ref<TankVariable> collectedTank) const;
};

}  // namespace gearlock
