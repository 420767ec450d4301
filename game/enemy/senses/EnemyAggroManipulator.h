#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A trigger that turns the enemies who enter it towards something else: a decoy.
class EnemyAggroManipulator : public Component {
  ENGINE_CLASS(EnemyAggroManipulator, Component)

 private:
  void OnTriggerEntered(Collider& other) override;

  Ref<SceneObject> redirectionObject;
  float playerRedirectionChance = 0;  // the share of enemies that keep to the heroes
};

}  // namespace gearlock
