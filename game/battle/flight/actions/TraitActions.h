/*
 * Declares small actions that share one shape: settings as fields, and an Act that applies them to
 * the projectile it is given. The settings are listed by DESCRIBE in the source file, while the
 * two effectors with a leading underscore are caches and are not. Where a trait can be given and
 * taken back, two instances of one class do it, told apart by a flag.
 */
#pragma once
// Actions that change what a projectile is and carries.
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

class GameEvent;
class ItemResourceData;
class StackableEffectorAdditionMultiplicationPair;
class TankBuff;
class TankProjectileCollision;

class TPAAddDamage : public TankProjectileAction {
  ENGINE_CLASS(TPAAddDamage, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  int damageAdded = 0;
  bool isStackable = false;  // else it counts once on a projectile, however often it runs

  // Empty until the first Act, then shared by the projectiles that this action reaches.
  Ref<StackableEffectorAdditionMultiplicationPair> _addDamageEffector;
};

class TPAAddSpeed : public TankProjectileAction {
  ENGINE_CLASS(TPAAddSpeed, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  // Gives the cached effector, building it if needed. A removing instance calls this on
  // removedEffect, which private access allows within one class.
  Ref<StackableEffectorAdditionMultiplicationPair> SpeedEffector();

  float speedAdded = 0;
  bool isStacking = false;        // else it counts once on a projectile, however often it runs
  bool isRemovingEffect = false;  // takes back what `removedEffect` has added
  // Act reads this only when isRemovingEffect is set, and then uses neither speedAdded nor
  // isStacking of its own.
  Ref<TPAAddSpeed> removedEffect;

  Ref<StackableEffectorAdditionMultiplicationPair> _speedEffector;
};

class TPAAddDurability : public TankProjectileAction {
  ENGINE_CLASS(TPAAddDurability, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  // A negative value takes durability away.
  int durabilityAdded = 0;
};

class TPAAddDebuff : public TankProjectileAction {
  ENGINE_CLASS(TPAAddDebuff, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<TankBuff> buffAdded;
};

class TPAAddDivineShield : public TankProjectileAction {
  ENGINE_CLASS(TPAAddDivineShield, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  // Act sets the shield to this value, so an instance with false switches it off.
  bool isDivineShieldOn = false;
  Ref<TankProjectileCollision> TPCDivinieShield;
};

class TPAAddStealth : public TankProjectileAction {
  ENGINE_CLASS(TPAAddStealth, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  bool isStealthOn = false;
  Ref<TankProjectileCollision> TPCStealth;
};

class TPAAddOnDeadAction : public TankProjectileAction {
  ENGINE_CLASS(TPAAddOnDeadAction, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  // Handed to the projectile for its death; it does not run when this action does.
  Ref<TankProjectileAction> addedAction;
  bool isRemovingAction = false;
};

/// Makes it tall enough to block both lanes. Its picture hangs from its own lane towards the other.
class TPASetAs2Lane : public TankProjectileAction {
  ENGINE_CLASS(TPASetAs2Lane, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  // Replaces the whole size of the box collider, width included.
  Vector2 colliderSize;
};

class TPAChangeProjectileType : public TankProjectileAction {
  ENGINE_CLASS(TPAChangeProjectileType, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<ItemResourceData> targetItemType;
};

class TPARaiseEvent : public TankProjectileAction {
  ENGINE_CLASS(TPARaiseEvent, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  // Raised without the projectile, so the event is not told which one it was.
  Ref<GameEvent> eventRaised;
};

}  // namespace gearlock
