#include "game/gameplay/grab/InteractibleDetector.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"

namespace gearlock {

DESCRIBE(InteractibleDetector) { FIELDS(onDetected); }

void InteractibleDetector::OnTriggerEntered(Collider& other) {
  const Ref<IInteractible> interactible = other.Find<IInteractible>();
  if (!interactible) return;
  lastInteractible = interactible;
  onDetected(&other.GetObject());
}

void InteractibleDetector::OnTriggerLeft(Collider& other) {
  if (other.Find<IInteractible>() == lastInteractible) lastInteractible = nullptr;
}

}  // namespace gearlock
