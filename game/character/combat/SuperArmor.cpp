#include "game/character/combat/SuperArmor.h"

namespace gearlock {

DESCRIBE(SuperArmor) {
  FIELDS(damageReduction, knockbackReduction, isStaggerable, attackerKnockback, isStaggerAttacker, isArmorActive,
         affectedSource);
}

namespace {

List<Ref<SuperArmor>> Against(const Ref<SceneObject>& body, DamageSourceType type) {
  List<Ref<SuperArmor>> armors = body->FindAll<SuperArmor>();
  armors.RemoveWhere([type](const Ref<SuperArmor>& armor) { return !armor->AppliesTo(type); });
  return armors;
}

float Largest(const List<Ref<SuperArmor>>& armors, float SuperArmor::*value) {
  float largest = 0;
  for (const Ref<SuperArmor>& armor : armors)
    if (armor->isArmorActive) largest = std::max(largest, *armor.*value);
  return largest;
}

}  // namespace

bool SuperArmor::AppliesTo(DamageSourceType type) const {
  return isArmorActive && type != DamageSourceType::Nothing &&
         (affectedSource.Contains(DamageSourceType::Everything) || affectedSource.Contains(type));
}

int SuperArmor::ReduceDamage(const Ref<SceneObject>& body, DamageSourceType type, int damage) {
  return RoundToInt(static_cast<float>(damage) * (1 - Largest(Against(body, type), &Self::damageReduction)));
}

Vector3 SuperArmor::ReduceKnockback(const Ref<SceneObject>& body, DamageSourceType type, const Vector3& speed) {
  return speed * (1 - Largest(Against(body, type), &Self::knockbackReduction));
}

bool SuperArmor::CanBeStaggered(const Ref<SceneObject>& body, DamageSourceType type) {
  return !Against(body, type).Any([](const Ref<SuperArmor>& armor) { return !armor->isStaggerable; });
}

bool SuperArmor::GetAttackerStaggerValue(const Ref<SceneObject>& body, DamageSourceType type) {
  return Against(body, type).Any([](const Ref<SuperArmor>& armor) { return armor->isStaggerAttacker; });
}

float SuperArmor::GetReflectedKnockbackValue(const Ref<SceneObject>& body) {
  return Largest(body->FindAll<SuperArmor>(), &Self::attackerKnockback);
}

}  // namespace gearlock
