#include "game/gameplay/grab/HeroReach.h"

#include "game/character/CharacterView.h"
#include "game/character/Crew.h"
#include "game/session/Role.h"

namespace gearlock {

bool MayReach(PlayerRef sender, const Vector3& place) {
  constexpr float kReach = 7;  // an arm's length, and what the host's copy of a hero may lag behind
  if (!Role::IsConnected() || sender == Role::LocalPlayer()) return true;
  return Crew().Any([&](const Ref<CharacterView>& hero) {
    return hero->Authority == sender.id && (hero->Position() - place).XZ().Length() <= kReach;
  });
}

}  // namespace gearlock
