#pragma once
#include "game/core/Core.h"

namespace gearlock {

class IInteractible {
 public:
  virtual ~IInteractible() = default;
  virtual bool isInteractionAvailable() = 0;
};

/// A trigger that notes the interactible thing that it has touched last, and has a prompt shown over it.
class InteractibleDetector : public Component {
  ENGINE_CLASS(InteractibleDetector, Component)

 public:
  /// With its own collider: a weapon's reaches further, and is switched off without a word of leaving.
  bool IsWithin(const Collider& trigger) const;

  Ref<IInteractible> lastInteractible;

 private:
  void OnTriggerEntered(Collider& other) override;
};

}  // namespace gearlock
