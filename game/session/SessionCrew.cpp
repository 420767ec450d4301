#include "game/session/SessionCrew.h"

#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

static GameLocal<Map<PlayerRef, std::string>> heroOfPlayer;

void SessionCrew::Remember(PlayerRef player, std::string hero) { heroOfPlayer->Set(player, std::move(hero)); }

void SessionCrew::Forget(PlayerRef player) { heroOfPlayer->Remove(player); }

void SessionCrew::ForgetAll() { heroOfPlayer->Clear(); }

List<std::string> SessionCrew::Heroes() {
  List<std::string> heroes;
  if (!Role::IsConnected()) return heroes;
  for (const PlayerRef player : Matchmaker::Instance->Runner()->ActivePlayers())
    if (const std::string* hero = heroOfPlayer->Find(player)) heroes.Add(*hero);
  return heroes;
}

}  // namespace gearlock
