#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

/// The particles around a flying projectile, which grow with its damage.
class TankProjectileMidAirDamageParticleView : public Component {
  ENGINE_CLASS(TankProjectileMidAirDamageParticleView, Component)

 public:
  float DamageNow() const { return _damageNow; }
  void SetDamageVisual(int damage);
  void Test() { SetDamageVisual(testDamage); }

 private:
  int testDamage = 0;
  Ref<ParticleSystem> mainParticle, secondaryParticle;
  Curve mainEmmisionPerDamage, secondaryEmmisionPerDamage, scalePerDamage;

  float _damageNow = 0;
};

}  // namespace gearlock
