#pragma once
#include "game/gameplay/grab/GrabableComponent.h"

namespace gearlock {

class StompComponent;

/// An item that hops, hangs in the air for a moment, and stomps where it lands.
class ItemGrabableStomper : public GrabableComponent {
  ENGINE_CLASS(ItemGrabableStomper, GrabableComponent)

 public:
  Routine TossStomper(Vector2 direction);

  bool isCoroutineRunning = false;

 private:
  void HitGround();
  void Bounce();

  Ref<StompComponent> stomper;
};

}  // namespace gearlock
