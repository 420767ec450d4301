#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Hands out a mission's start money. Labels bound to the money's variables show it, and the progression's save module
/// follows the stocked money by itself.
class MoneyController : public Component {
  ENGINE_CLASS(MoneyController, Component)

 public:
  void CheckMissionMoney();
};

}  // namespace gearlock
