#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/IEnemyTarget.h"
#include "game/gameplay/damage/IStompable.h"

namespace gearlock {

/// A prop that blinks when it is hit and breaks when its health is gone.
class BreakableProp : public Component, public IDamageable {
  ENGINE_CLASS(BreakableProp, Component)

 public:
  bool IsDead() const { return health < 1; }
  bool GetHealed(int) override { return true; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

  WiredEvent<> onDamage;
  int health = 1;

 protected:
  DamageHitInfo Hurt(int damage);
  virtual void Break() { Destroy(&GetObject()); }

 private:
  Ref<SceneObject> onDestroyEffect;  // a template that ends itself
};

/// Any hit hurts it, and one with an agent can be pushed about.
class ItemDamageable : public BreakableProp, public IEnemyTarget {
  ENGINE_CLASS(ItemDamageable, BreakableProp)

 public:
  using IDamageable::GetKnockbacked, IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource>) override { return Hurt(damage); }
  void CallGetDamaged(int damage) { Hurt(damage); }
  void GetKnockbacked(Vector3 speed, Ref<IDamageSource> attacker) override;
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

  /// Just before it goes.
  WiredEvent<> onBroken;

 private:
  void OnStart() override;
  void Break() override;

  bool isDisabledOnDestroy = false;
};

/// Only a stomp hurts it.
class ItemStompable : public BreakableProp, public IStompable {
  ENGINE_CLASS(ItemStompable, BreakableProp)

 public:
  using IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  DamageHitInfo GetStomped(Ref<StompComponent> stomper) override;
};

}  // namespace gearlock
