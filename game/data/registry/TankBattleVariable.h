#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileMidAirView;

/// The projectiles flying between the two tanks.
class TankBattleVariable : public DataAsset {
  ENGINE_CLASS(TankBattleVariable, DataAsset)

 public:
  /// The list itself, rid of those that have been destroyed.
  List<Ref<TankProjectileMidAirView>>& projectiles();

 private:
  List<Ref<TankProjectileMidAirView>> _projectiles;
};

}  // namespace gearlock
