#pragma once
#include "game/battle/buffs/TankProjectileModifier.h"

namespace gearlock {

/// What a projectile leaves on the tank that it hits, or a modifier gives to a tank.
/// Unfinished: it can't be applied to a tank yet.
class TankBuff : public TankProjectileModifier {
  ENGINE_CLASS(TankBuff, TankProjectileModifier)

 public:
  Ref<SceneObject> vfxDamage, vfxOnDebuff;
  bool hasNoDuration = false;  // ends right after it is applied
  int maxNumberOfStack = 1;
};

}  // namespace gearlock
