/*
 * An object that can be stomped answers with how the hit counted.
 */
#pragma once
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class StompComponent;

class IStompable {
 public:
  virtual ~IStompable() = default;
  virtual DamageHitInfo GetStomped(engine::Ref<StompComponent> stomper) = 0;
};

}  // namespace gearlock
