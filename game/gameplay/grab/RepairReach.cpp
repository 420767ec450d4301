#include "game/gameplay/grab/RepairReach.h"

#include "game/character/CharacterController.h"
#include "game/character/CharacterView.h"
#include "game/session/Role.h"

namespace gearlock {

bool MayRepair(PlayerRef sender, const Vector3& place) {
  constexpr float kReach = 7;  // an arm's length, and what the host's copy of a hero may lag behind
  if (!Role::IsConnected() || sender == Role::LocalPlayer()) return true;
  return SceneManager::FindAll<CharacterController>().Any([&](const Ref<CharacterController>& controller) {
    const Ref<CharacterView> hero = controller->characterView();
    return controller->InputAuthority() == sender && hero && (hero->Position() - place).XZ().Length() <= kReach;
  });
}

}  // namespace gearlock
