#include "game/gameplay/grab/InteractibleDetector.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/battle/hud/InteractionNotificationManager.h"
#include "game/character/CharacterView.h"

namespace gearlock {

DESCRIBE(InteractibleDetector) {}

void InteractibleDetector::OnTriggerEntered(Collider& other) {
  const Ref<IInteractible> interactible = other.Find<IInteractible>();
  if (!interactible || !IsWithin(other)) return;
  if (const auto hero = Find<CharacterView>(); hero && !hero->IsOwnedHere()) return;
  lastInteractible = interactible;
  InteractionNotificationManager::instance()->ShowNotification(this, &other.GetObject());
}

bool InteractibleDetector::IsWithin(const Collider& trigger) const {
  return trigger.Inside().Contains(Find<Collider>());
}

}  // namespace gearlock
