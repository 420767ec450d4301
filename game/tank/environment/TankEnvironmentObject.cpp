/*
 * Animates the decorations in the tank, singly by a timer and in numbers after a hit. Each object
 * enters a shared set while it is enabled, and the manager draws its random picks from the set it
 * was given.
 */
#include "game/tank/environment/TankEnvironmentObject.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankEnvironmentSet.h"

namespace gearlock {

DESCRIBE(TankEnvironmentObject) { OPERATIONS(AnimateAction, AnimateDamaged); }

void TankEnvironmentObject::OnEnabled() { GlobalConstant::instance()->tankEnvironmentSet->Add(this); }

void TankEnvironmentObject::OnStart() { compAnimator = FindBelow<Animator>(true); }

void TankEnvironmentObject::OnDisabled() { GlobalConstant::instance()->tankEnvironmentSet->Remove(this); }

void TankEnvironmentObject::AnimateAction() {
  // An object without an animator below it stays in the set, but a pick of it shows nothing.
  if (compAnimator) compAnimator->SetTrigger("action");
}

void TankEnvironmentObject::AnimateDamaged() {
  if (compAnimator) compAnimator->SetTrigger("damaged");
}

DESCRIBE(TankEnvironmentObjectManager) {
  FIELDS(environmentSet, maxDamage, minMovedObject, maxMovedObject, delayBetweenAction);
  REQUIRED(environmentSet);
  OPERATIONS(OnDamaged);
}

void TankEnvironmentObjectManager::OnUpdate() {
  counter += Time::Delta();
  if (counter <= delayBetweenAction) return;
  // Reset before the pick, so an empty set also waits a full delay for its next try.
  counter = 0;
  if (const Ref<TankEnvironmentObject> object = environmentSet->GetRandomObject()) object->AnimateAction();
}

void TankEnvironmentObjectManager::OnDamaged(int damage) {
  // The cast keeps the share from being cut to 0 for damage below maxDamage. With 1 to 5 objects
  // and maxDamage 10, damage 3 gives 2.2, rounded up to 3.
  const int count = CeilToInt(Lerp(minMovedObject, maxMovedObject, static_cast<float>(damage) / maxDamage));
  for (const Ref<TankEnvironmentObject>& object : environmentSet->GetRandomObject(count)) object->AnimateDamaged();
}

}  // namespace gearlock
