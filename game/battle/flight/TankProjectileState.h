#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileAction;
class TankProjectileState;

struct TankProjectileTransition {
  List<Ref<TankProjectileAction>> actions;  // run before the state changes
  Ref<TankProjectileState> targetTrueState, targetFalseState;
  std::string requiredEventName;
  ENGINE_STRUCT(TankProjectileTransition, actions, targetTrueState, targetFalseState, requiredEventName)
};

/// One state of a projectile's flight, shared by all projectiles that are in it.
/// Unfinished: nothing runs flight states yet.
class TankProjectileState : public DataAsset {
  ENGINE_CLASS(TankProjectileState, DataAsset)

 public:
  List<Ref<TankProjectileAction>> actions;  // run every frame
  List<TankProjectileTransition> transitions;
};

}  // namespace gearlock
