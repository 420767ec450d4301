#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GrabableComponent;

/// An item that comes down hard: it hurts who stands on its cell, or knocks the belt there away.
class TankThrowableHazzard : public Component {
  ENGINE_CLASS(TankThrowableHazzard, Component)

 public:
  Ref<GrabableComponent> GetGrabable() const;
  void SetCollision(bool isColOn);
  void ConveyorDamageOnLanding(Vector3 position);

 private:
  void OnWake() override;
  void Land();

  bool isDestroyOnLanding = false;
  bool isDamagePlayer = false, isDamangeEnemy = false, isTossConveyor = false;
};

}  // namespace gearlock
