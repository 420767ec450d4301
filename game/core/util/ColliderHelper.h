/*
 * Passes the engine's contact callbacks on to public chains, so that other code can listen without
 * being a component of this object.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Hands the contacts of its object to code that sits elsewhere.
class ColliderHelper : public Component {
  ENGINE_CLASS(ColliderHelper, Component)

 public:
  // Listeners get the collider itself and may change it; the collisions below come as const.
  Chain<void(Collider&)> ActionOnTriggerEnter, ActionOnTriggerExit;
  Chain<void(const Collision&)> ActionOnCollisionEnter, ActionOnCollisionExit;

 private:
  void OnTriggerEntered(Collider& other) override { ActionOnTriggerEnter(other); }
  void OnTriggerLeft(Collider& other) override { ActionOnTriggerExit(other); }
  void OnCollisionBegan(const Collision& collision) override { ActionOnCollisionEnter(collision); }
  void OnCollisionEnded(const Collision& collision) override { ActionOnCollisionExit(collision); }
};

}  // namespace gearlock
