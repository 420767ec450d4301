#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;

/// A trigger that hurts, in its enemy's name, whatever enters it, each time it does.
class EnemyDamagingTrigger : public Component {
  ENGINE_CLASS(EnemyDamagingTrigger, Component)

 public:
  void SetDamage(int damage) { _damage = damage; }

  /// After a hit that counted.
  Callback<void(Collider&)> onHitEffect;

 private:
  void OnTriggerEntered(Collider& other) override;

  Ref<EnemyBehaviour> _main;
  int _damage = 0;
};

}  // namespace gearlock
