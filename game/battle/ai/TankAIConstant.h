#pragma once
#include "game/core/Core.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

/// An AI without states: it fires these projectiles in turn.
struct TankAIConstant {
  float Periodic = 0;  // seconds between shots
  List<Ref<ItemResourceData>> ShotProjectile;
  ENGINE_STRUCT(TankAIConstant, Periodic, ShotProjectile)
};

}  // namespace gearlock
