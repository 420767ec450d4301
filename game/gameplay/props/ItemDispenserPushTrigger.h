/*
 * Declares a damageable that has no health: hits go to an event, and healing is accepted without
 * effect.
 */
#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class GameEvent;

/// A button that any hit pushes.
class ItemDispenserPushTrigger : public Component, public IDamageable {
  ENGINE_CLASS(ItemDispenserPushTrigger, Component)

 public:
  using IDamageable::TryGetDamaged;
  // The using line above keeps the base's other overloads callable, which this override would
  // hide.
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  bool OnGetHit();
  bool GetHealed(int) override { return true; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

 private:
  Ref<GameEvent> pushTrigger;
};

}  // namespace gearlock
