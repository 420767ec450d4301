#include "game/enemy/senses/EnemyAggroManipulator.h"

#include "engine/physics/Collider.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemyAggroManipulator) { FIELDS(redirectionObject, playerRedirectionChance); }

void EnemyAggroManipulator::OnTriggerEntered(Collider& other) {
  const Ref<EnemyBehaviour> enemy = other.Find<EnemyBehaviour>();
  const Ref<IEnemyTarget> target = redirectionObject ? redirectionObject->Find<IEnemyTarget>() : nullptr;
  if (!enemy || !target || Random::Current().Range(0.0f, 1.0f) <= playerRedirectionChance) return;
  enemy->senses->AggroNewTarget(target);
  if (enemy->GetTarget())
    enemy->Chase();
  else
    enemy->Transition("Stop");  // only heroes can be chased, and a chase without one picks the nearest at once
}

}  // namespace gearlock
