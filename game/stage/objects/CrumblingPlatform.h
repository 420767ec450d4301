#pragma once
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

/// Wears away under heroes and stomps, and comes back after a while.
class CrumblingPlatform : public Component, public IDamageable {
  ENGINE_CLASS(CrumblingPlatform, Component)

 public:
  using IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  bool GetHealed(int) override { return true; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

 private:
  void OnStart() override { _health = maxHealth; }
  void OnUpdate() override;
  void Crumble();
  void Respawn();

  float maxHealth = 8, stompDamage = 0;
  Ref<SceneObject> onDestroyEffect;  // a template that ends itself
  float healthDecayOnStep = 5;       // a second
  float respawnTime = -1;            // seconds; negative for never

  float _health = 0;
};

}  // namespace gearlock
