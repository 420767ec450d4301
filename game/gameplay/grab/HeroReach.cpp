#include "game/gameplay/grab/HeroReach.h"

#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"

namespace gearlock {

bool MayReach(PlayerRef sender, const List<Vector3>& places) {
  constexpr float kReach = 7;  // an arm's length, and what the host's copy of a hero may lag behind
  if (!Role::IsConnected() || sender == Role::LocalPlayer() || sender.id == PlayerRef::kHostId) return true;
  const auto isNearby = [&](const Vector3& stand) {
    return places.Any([&](const Vector3& place) { return (stand - place).XZ().Length() <= kReach; });
  };
  return Crew().Any([&](const Ref<CharacterView>& hero) {
    return hero->Authority == sender.id && isNearby(hero->Position()) && hero->characterPosSynch &&
           std::ranges::all_of(hero->characterPosSynch->LatestPlaces(), isNearby);
  });
}

}  // namespace gearlock
