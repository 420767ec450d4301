#include "game/stage/rooms/Chasms.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Rigidbody.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/stage/rooms/PortalManager.h"

namespace gearlock {

DESCRIBE(Trench) {
  FIELDS(playerEnterEvent);
  REQUIRED(playerEnterEvent);
  OPERATIONS(ResetToPortal);
}

void Trench::OnTriggerEntered(Collider& other) {
  if (!other.Find<CharacterView>()) return;
  playerEnterEvent->Raise();
  Logger::Log("WARNING : trench reset");
}

Routine Trench::PutBack() {
  co_await Seconds(0.2f);  // a place that is left at once isn't told, and each peer has to see the fall
  if (const Ref<PortalManager> portals = PortalManager::Current()) co_await portals->PlaceCrew(0);
}

DESCRIBE(WalkmapLinkEntrance) {}

void WalkmapLinkEntrance::OnTriggerInside(Collider& other) {
  const Ref<CharacterView> hero = other.Find<CharacterView>();
  if (!hero || !hero->IsInputEnabled() || !hero->Find<Rigidbody>()->IsKinematic()) return;
  const Vector3 velocity = hero->Movement().GetVelocity();
  hero->ToggleAgentMovement(false);
  hero->Find<Rigidbody>()->SetIsKinematic(false);
  hero->Find<Rigidbody>()->SetVelocity(velocity);
}

void WalkmapLinkEntrance::OnTriggerLeft(Collider& other) {
  if (const auto hero = other.Find<CharacterView>()) hero->ToggleAgentMovement(true);
}

}  // namespace gearlock
