#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileMidAirView;

/// Projectiles in flight; they enter and leave by themselves.
class TankProjectileMidAirSet : public DataAsset {
  ENGINE_CLASS(TankProjectileMidAirSet, DataAsset)

 public:
  List<Ref<TankProjectileMidAirView>> projectiles;
};

}  // namespace gearlock
