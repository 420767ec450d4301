/*
 * Asks at its start for one later call of ActivateObjects, which switches on a list of objects
 * after the delay.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

class DelayedActivation : public Component {
  ENGINE_CLASS(DelayedActivation, Component)

 private:
  void OnStart() override { CallLater(activationDelay, {this, &Self::ActivateObjects}); }
  void ActivateObjects();

  float activationDelay = 3;  // seconds from its start
  List<Ref<SceneObject>> objectsToActivate;
};

}  // namespace gearlock
