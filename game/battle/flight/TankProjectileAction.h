#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileMidAirView;

/// A movement rests while its projectile is in a tie.
ENGINE_ENUM(TankProjectileActionType, none, movement);

/// Something that a flying projectile does. Shared by all projectiles, so it keeps no state of theirs.
class TankProjectileAction : public DataAsset {
  ENGINE_CLASS(TankProjectileAction, DataAsset)

 public:
  virtual void Act(Ref<TankProjectileMidAirView> projectile) {}
  virtual TankProjectileActionType GetActionType() const { return TankProjectileActionType::none; }

  /// In order. The list is a copy, since an action may change the one that it came from.
  static void ActAll(List<Ref<TankProjectileAction>> actions, const Ref<TankProjectileMidAirView>& projectile);
};

}  // namespace gearlock
