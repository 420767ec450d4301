#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileMidAirView;

ENGINE_ENUM(TankProjectileActionType, none, movement);

/// Something that a flying projectile does. Shared by all projectiles, so it keeps no state of theirs.
/// Unfinished: there are no kinds of action yet.
class TankProjectileAction : public DataAsset {
  ENGINE_CLASS(TankProjectileAction, DataAsset)

 public:
  virtual void Act(Ref<TankProjectileMidAirView> projectile) {}
  virtual TankProjectileActionType GetActionType() const { return TankProjectileActionType::none; }
};

}  // namespace gearlock
