#include "game/session/Patience.h"

#include "engine/net/Allowance.h"
#include "game/session/Role.h"

namespace gearlock {

/// In seconds; each minute gives back three.
static GameLocal<Map<PlayerRef, Allowance>> patience;

bool Patience::Holds(const List<PlayerRef>& missing) {
  if (!Role::IsHost()) return !missing.IsEmpty();
  const double now = Time::Current().unscaledNow;
  bool holds = false;
  for (const PlayerRef player : missing) {
    if (!patience->Contains(player)) patience->Set(player, Allowance(0.05, 90));
    Allowance& left = *patience->Find(player);
    const bool isOwn = player == Role::LocalPlayer();
    if (isOwn || left.Left(now) > 0) holds = true;
    if (!isOwn && left.Left(now) > 0) left.Take(Time::UnscaledDelta(), now);
  }
  return holds;
}

void Patience::Renew() { patience->Clear(); }

}  // namespace gearlock
