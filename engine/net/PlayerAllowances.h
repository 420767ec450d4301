#pragma once
#include <map>

#include "engine/net/Allowance.h"
#include "engine/net/Player.h"

namespace engine {

/// The same allowance for each player, so that nobody can use up another's.
class PlayerAllowances {
 public:
  PlayerAllowances(double rate, double most) : _full(rate, most) {}

  /// False when that player has used it up.
  bool Take(PlayerRef player, double amount, double now) {
    return _each.try_emplace(player, _full).first->second.Take(amount, now);
  }

 private:
  Allowance _full;
  std::map<PlayerRef, Allowance> _each;
};

}  // namespace engine
