#include "game/gameplay/grab/InteractionNotification.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/BlowTarget.h"
#include "game/gameplay/damage/DamageableComponent.h"

namespace gearlock {

DESCRIBE(InteractionNotification) { REQUIRES(Rectangle, CanvasGroup); }

void InteractionNotification::Init(Ref<InteractibleDetector> by, Ref<IInteractible> found, Ref<SceneObject> place) {
  detector = by;
  interactible = found;
  interactiblePosition = place;
}

void InteractionNotification::OnLateUpdate() {
  constexpr float kHeight = 2.5f;
  if (!Applies()) return Destroy(&GetObject());
  Find<CanvasGroup>()->alpha = IsMeant() ? 1 : 0;
  if (const Ref<Camera> camera = Camera::Main())
    PlaceOverFloor(*Find<Rectangle>(), interactiblePosition->Position() + Vector3::Up() * kHeight, *camera);
}

/// No punch is promised that would go elsewhere.
bool InteractionNotification::IsMeant() const {
  const Ref<CharacterView> hero = detector->Find<CharacterView>();
  const Ref<DamageableComponent> machine = interactiblePosition->FindAbove<DamageableComponent>();
  if (!hero || !machine) return true;
  return !hero->IsHoldingItem() && BlowTarget::Of(*hero).thing == &machine->GetObject();
}

bool InteractionNotification::Applies() const {
  return detector && interactible && detector->lastInteractible == interactible &&
         detector->IsWithin(*interactiblePosition->Find<Collider>()) && interactible->isInteractionAvailable();
}

}  // namespace gearlock
