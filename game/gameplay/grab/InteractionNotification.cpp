#include "game/gameplay/grab/InteractionNotification.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"

namespace gearlock {

DESCRIBE(InteractionNotification) { REQUIRES(Rectangle); }

void InteractionNotification::Init(Ref<InteractibleDetector> by, Ref<IInteractible> found, Ref<SceneObject> place) {
  detector = by;
  interactible = found;
  interactiblePosition = place;
}

void InteractionNotification::OnLateUpdate() {
  constexpr float kHeight = 2.5f;
  if (!Applies()) return Destroy(&GetObject());
  if (const Ref<Camera> camera = Camera::Main())
    PlaceOverFloor(*Find<Rectangle>(), interactiblePosition->Position() + Vector3::Up() * kHeight, *camera);
}

bool InteractionNotification::Applies() const {
  return detector && interactible && detector->lastInteractible == interactible &&
         detector->IsWithin(*interactiblePosition->Find<Collider>()) && interactible->isInteractionAvailable();
}

}  // namespace gearlock
