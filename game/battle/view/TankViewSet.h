#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/RuntimeSet.h"

namespace gearlock {

class TankView;

/// The enabled tank views of one side.
class TankViewSet : public RuntimeSet<Ref<TankView>> {
  ENGINE_CLASS(TankViewSet, RuntimeSet)

 public:
  ASSET(TankViewSet, AllyRuntimeSet, "Variable/TankData/TankViewRuntimeSet_Ally");
  ASSET(TankViewSet, EnemyRuntimeSet, "Variable/TankData/TankViewRuntimeSet_Enemy");
};

}  // namespace gearlock
