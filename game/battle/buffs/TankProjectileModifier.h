#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A trait that a projectile carries: how it shows, and what it adds to the projectile's worth.
class TankProjectileModifier : public DataAsset {
  ENGINE_CLASS(TankProjectileModifier, DataAsset)

 public:
  virtual float GetValue(float opportunityValue, float attributeValue) const {
    return valueConst + opportunityValueMultiplier * opportunityValue + attributeValueMultiplier * attributeValue;
  }

  std::string BuffName, BuffSprite;
  Ref<SceneObject> vfxTrailMidAir, vfxEffectOnBelt;

 private:
  float valueConst = 1;
  float opportunityValueMultiplier = 0;
  float attributeValueMultiplier = 0;
};

}  // namespace gearlock
