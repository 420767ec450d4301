/*
 * Lists the heroes from the active character set but counts players from the session or the player
 * data, so the two results need not match.
 */
#include "game/character/Crew.h"

#include "engine/net/NetworkRunner.h"
#include "game/character/CharacterView.h"
#include "game/data/registry/CharacterSet.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

List<Ref<CharacterView>> Crew() {
  List<Ref<CharacterView>> crew = VariableGetter::GetActiveGameCharacterSet()->items;
  // Empty entries must go before the sort, whose comparison dereferences both sides.
  crew.RemoveWhere([](const Ref<CharacterView>& hero) { return !hero; });
  std::stable_sort(crew.begin(), crew.end(),
                   [](const auto& a, const auto& b) { return a->PlayerNumber() < b->PlayerNumber(); });
  return crew;
}

int CrewSize() {
  if (Role::IsConnected()) return Matchmaker::Instance->Runner()->ActivePlayers().Count();
  const Ref<PlayerDataSet> seated = VariableGetter::GetActivePlayerDataSet();
  // Without a data set this counts one player, not none.
  return seated ? seated->ActivePlayerCount() : 1;
}

}  // namespace gearlock
