#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

/// Lets a body shrug off or punish kinds of hits. Of several on one object the strongest counts.
class SuperArmor : public Component {
  ENGINE_CLASS(SuperArmor, Component)

 public:
  bool AppliesTo(DamageSourceType type) const;

  // What all the armour of a body makes of a hit.
  static int ReduceDamage(const Ref<SceneObject>& body, DamageSourceType type, int damage);
  static Vector3 ReduceKnockback(const Ref<SceneObject>& body, DamageSourceType type, const Vector3& speed);
  static bool CanBeStaggered(const Ref<SceneObject>& body, DamageSourceType type);
  static bool GetAttackerStaggerValue(const Ref<SceneObject>& body, DamageSourceType type);
  /// Whatever the kind of the hit.
  static float GetReflectedKnockbackValue(const Ref<SceneObject>& body);

  float damageReduction = 1, knockbackReduction = 1;  // the shares that are taken away
  bool isStaggerable = false;
  float attackerKnockback = 0;
  bool isStaggerAttacker = false;
  bool isArmorActive = true;
  List<DamageSourceType> affectedSource{DamageSourceType::Everything};
};

}  // namespace gearlock
