#pragma once
#include "game/core/Core.h"

namespace gearlock {

class AuraEmitter;

class IAuraAffected {
 public:
  virtual ~IAuraAffected() = default;
  virtual void Affect(Ref<AuraEmitter> affectingAura) = 0;
};

/// A trigger that tells the enemies who enter it. They notice by themselves when they have left.
class AuraEmitter : public Component {
  ENGINE_CLASS(AuraEmitter, Component)

 public:
  float auraRadius = 0;

 private:
  void OnTriggerEntered(Collider& other) override;
};

}  // namespace gearlock
