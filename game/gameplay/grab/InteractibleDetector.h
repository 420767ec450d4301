#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IInteractible {
 public:
  virtual ~IInteractible() = default;
  virtual bool isInteractionAvailable() = 0;
};

/// A trigger that notes the interactible thing that it has touched last.
class InteractibleDetector : public Component {
  ENGINE_CLASS(InteractibleDetector, Component)

 public:
  Ref<IInteractible> lastInteractible;
  /// Gets the object of each one that comes in reach, for showing a prompt.
  WiredEvent<Ref<SceneObject>> onDetected;

 private:
  void OnTriggerEntered(Collider& other) override;
  void OnTriggerLeft(Collider& other) override;
};

}  // namespace gearlock
