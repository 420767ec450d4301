#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankProjectileAction;
class TankProjectileCollision;
class TankProjectileDecision;
class TankProjectileMidAirView;
class TankProjectileState;

struct TankProjectileTransition {
  List<Ref<TankProjectileDecision>> decisions;  // all must hold
  List<Ref<TankProjectileAction>> actions;      // run before the state changes
  Ref<TankProjectileState> targetTrueState;
  Ref<TankProjectileState> targetFalseState;  // entered on every check that doesn't fire
  std::string requiredEventName;              // "collide" or "damaged"; then it fires on that event alone
  ENGINE_STRUCT(TankProjectileTransition, decisions, actions, targetTrueState, targetFalseState, requiredEventName)

  /// The check of every frame.
  void ManageTransition(TankProjectileMidAirView& projectile) const;
  void ManageTransition(TankProjectileMidAirView& projectile, std::string_view eventName) const;
  bool IsTransitionContainNull() const;

 private:
  void Check(TankProjectileMidAirView& projectile, bool mayFire) const;
};

/// One state of a projectile's flight, shared by all projectiles that are in it.
class TankProjectileState : public DataAsset {
  ENGINE_CLASS(TankProjectileState, DataAsset)

 public:
  void ManageAction(TankProjectileMidAirView& projectile) const;
  // Every transition is checked, also after one has fired: the last change of state wins.
  void ManageTransitions(TankProjectileMidAirView& projectile) const;
  void ManageTransitionsEvent(TankProjectileMidAirView& projectile, std::string_view eventName) const;
  /// Warns of gaps in the lists.
  void CheckIfNullExist() const;

  List<Ref<TankProjectileAction>> actions;  // run every frame
  List<TankProjectileTransition> transitions;
  List<Ref<TankProjectileCollision>> collisions;  // without any, most attacks pass it by
};

}  // namespace gearlock
