#pragma once
#include "game/core/Core.h"

namespace engine {
class ParticleSystem;
}

namespace gearlock {

/// On an item that an enemy tosses: it hurts while it flies, and leaves a puddle where it lands.
class EnemyAcidicSpit : public Component {
  ENGINE_CLASS(EnemyAcidicSpit, Component)

 private:
  void OnStart() override;
  void OnCollisionBegan(const Collision& collision) override;
  void TakeOff();
  void Splash();

  int damage = 0;
  float knockback = 0;
  Ref<ParticleSystem> ps;  // plays when it takes off
  float acidSustainDuration = 0;
  Ref<SceneObject> spitOnGround;  // an inactive child; it shrinks to scale 1 and is gone
};

}  // namespace gearlock
