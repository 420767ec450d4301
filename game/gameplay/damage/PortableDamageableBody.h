#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

/// Makes an object hittable; its owner's callbacks say what comes of it. Without one a hit is ignored.
class PortableDamageableBody : public Component, public IDamageable {
  ENGINE_CLASS(PortableDamageableBody, Component)

 public:
  /// For hits with and without an attacker.
  void OnAnyDamage(Callback<DamageHitInfo(int)> handler);

  DamageHitInfo TryGetDamaged(int damage) override;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  void GetKnockbacked(Vector3 speed) override { delegateKnockback(speed); }
  void GetKnockbacked(Vector3 speed, Ref<IDamageSource> attacker) override {
    delegateSourcedKnockback(speed, attacker);
  }
  bool GetHealed(int heal) override { return !delegateHeal || delegateHeal(heal); }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

  Callback<DamageHitInfo(int)> delegateDamage;
  Callback<DamageHitInfo(int, Ref<IDamageSource>)> delegateSourcedDamage;
  Callback<void(Vector3)> delegateKnockback;
  Callback<void(Vector3, Ref<IDamageSource>)> delegateSourcedKnockback;
  Callback<bool(int)> delegateHeal;
};

}  // namespace gearlock
