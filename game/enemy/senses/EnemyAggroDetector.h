#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class EnemyBehaviour;

/// A trigger below an enemy that makes it notice the heroes it can reach. It looks only while the enemy has no target.
class EnemyAggroDetector : public Component {
  ENGINE_CLASS(EnemyAggroDetector, Component)

 public:
  void EnableDetector() { Switch(true); }
  void DisableDetector() { Switch(false); }
  void ExpandAggroRange(float multiplier);

 private:
  void OnWake() override;
  void OnUpdate() override;
  void OnTriggerEntered(Collider& other) override;
  void Switch(bool isOn);
  bool CanReach(const CharacterView& hero) const;

  bool isEnabled = true;

  Ref<EnemyBehaviour> eb;
  Ref<Collider> _collider;
  float notifDisplayTimer = 0;  // seconds until the next notice may show
};

}  // namespace gearlock
