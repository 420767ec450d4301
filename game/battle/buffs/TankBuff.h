#pragma once
#include "game/battle/buffs/TankProjectileModifier.h"
#include "game/core/util/StackableEffector.h"

namespace gearlock {

/// What a projectile leaves on the tank that it hits, or a modifier gives to a tank.
/// Unfinished: it can't be applied to a tank yet.
class TankBuff : public TankProjectileModifier {
  ENGINE_CLASS(TankBuff, TankProjectileModifier)

 public:
  Ref<SceneObject> vfxDamage, vfxOnDebuff;
  Ref<StackableEffectorAdditionMultiplicationPair> animationSpeedEffector;
  bool hasNoDuration = false;  // ends right after it is applied
  int maxNumberOfStack = 1;
};

}  // namespace gearlock
