#pragma once
#include "game/data/registry/StringsVariable.h"

namespace gearlock {

/// The relics picked for the coming run. They are paid for when it begins.
class RelicBasket {
 public:
  static constexpr int Max_Mod = 3;

  static StringsVariable& Ids();
  static int Count();
  static int TotalPrice();
  /// The stocked money that the basket leaves.
  static int MoneyLeft();
  /// Puts back the latest picks until the rest can be paid: money may have been spent since.
  static void TrimToBudget();
};

}  // namespace gearlock
