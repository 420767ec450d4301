#pragma once
#include "engine/render/ParticleSystem.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

/// A spiked head that turns for ever and hurts what touches it, in somebody else's name.
class Morningstar : public Component {
  ENGINE_CLASS(Morningstar, Component)

 public:
  void SetDamageSource(Ref<IDamageSource> source) { _damageSource = source; }

 private:
  void OnStart() override;
  void OnTriggerEntered(Collider& other) override;

  int _damage = 0;
  float _knockback = 0;
  Ref<IDamageSource> _damageSource;
};

/// An item that hurts everything around it, except who holds it.
class RotateWeapon : public Component, public IDamageSource {
  ENGINE_CLASS(RotateWeapon, Component)

 public:
  void RotateAttack();
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  DamageSourceType GetSourceType() override { return DamageSourceType::Normal; }

 private:
  Ref<SceneObject> Holder() const;

  float radius = 0;
  int damage = 0;
  Ref<ParticleSystem> ps;
};

}  // namespace gearlock
