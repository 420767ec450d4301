#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace gearlock {

/// A post that rises out of the floor and sinks into it.
class GatePostAssembler : public Component {
  ENGINE_CLASS(GatePostAssembler, Component)

 public:
  void SetVisibility(bool isVisible);

 private:
  Ref<Collider> coll;  // an obstacle beside it comes and goes with it
  Ref<SceneObject> visualMove;
  Vector3 onLocalPos, offLocalPos;

  Tween moveTween;
};

}  // namespace gearlock
