#include "game/session/Patience.h"

#include "engine/net/Allowance.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

/// In seconds: enough for two of the longest waits. Each minute gives back three.
static GameLocal<Map<PlayerRef, Allowance>> patience;

/// Its line has failed, or the device has gone to sleep. It follows as soon as it is back.
static bool IsSilent(PlayerRef player) {
  constexpr double kLongestSilence = 10;  // seconds; no device loads a scene that long without a word
  return Matchmaker::Instance->Runner()->RoundTripTime(player) > kLongestSilence;
}

bool Patience::Holds(const List<PlayerRef>& missing) {
  if (!Role::IsHost()) return !missing.IsEmpty();
  const double now = Time::Current().unscaledNow;
  bool holds = false;
  for (const PlayerRef player : missing) {
    if (!patience->Contains(player)) patience->Add(player, Allowance(0.05, 90));
    Allowance& left = (*patience)[player];
    const bool isWorthIt = player == Role::LocalPlayer() || (left.Left(now) > 0 && !IsSilent(player));
    if (isWorthIt) left.Take(Time::UnscaledDelta(), now);
    holds |= isWorthIt;
  }
  return holds;
}

void Patience::Forget(PlayerRef player) { patience->Remove(player); }

void Patience::Renew() { patience->Clear(); }

}  // namespace gearlock
