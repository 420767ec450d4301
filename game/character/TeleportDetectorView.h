#pragma once
#include "engine/physics/Collider.h"
#include "game/core/Core.h"

namespace gearlock {

/// Finds what stands between its object and the end of a dodge.
class TeleportDetectorView : public Component {
  ENGINE_CLASS(TeleportDetectorView, Component)

 public:
  void Teleport(Vector2 direction, float dodgeVelocity);

  List<Ref<engine::Collider>> HittedObject;  // from the far end back
  Ref<CapsuleCollider> Collider;
};

}  // namespace gearlock
