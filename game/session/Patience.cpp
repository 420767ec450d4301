#include "game/session/Patience.h"

#include "engine/net/Allowance.h"
#include "game/session/Role.h"

namespace gearlock {

/// In seconds: enough for two of the longest waits. Each minute gives back three.
static GameLocal<Map<PlayerRef, Allowance>> patience;

bool Patience::Holds(const List<PlayerRef>& missing) {
  if (!Role::IsHost()) return !missing.IsEmpty();
  const double now = Time::Current().unscaledNow;
  bool holds = false;
  for (const PlayerRef player : missing) {
    if (!patience->Contains(player)) patience->Add(player, Allowance(0.05, 90));
    Allowance& left = (*patience)[player];
    const bool isWorthIt = player == Role::LocalPlayer() || left.Left(now) > 0;
    if (isWorthIt) left.Take(Time::UnscaledDelta(), now);
    holds |= isWorthIt;
  }
  return holds;
}

void Patience::Forget(PlayerRef player) { patience->Remove(player); }

void Patience::Renew() { patience->Clear(); }

}  // namespace gearlock
