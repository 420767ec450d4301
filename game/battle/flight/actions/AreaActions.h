#pragma once
// Actions by which a projectile reaches those around it.
#include "game/battle/flight/TankProjectileAction.h"

namespace gearlock {

class TankProjectileAreaOfEffect;
class TankProjectileCollision;

/// Attaches an area for the rest of the flight, at most once.
class TPAAddAoE : public TankProjectileAction {
  ENGINE_CLASS(TPAAddAoE, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<TankProjectileAreaOfEffect> addedAoE;
  bool isRemovingAoE = false;
};

/// A burst: whatever is within the area now gets its enter actions.
class TPAImmediateAoE : public TankProjectileAction {
  ENGINE_CLASS(TPAImmediateAoE, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  void ShowBurst(TankProjectileMidAirView& projectile) const;
  void OnProjectileEnter(Ref<TankProjectileMidAirView> projectile) const;

  Ref<TankProjectileAreaOfEffect> currentAoE;
  Ref<SceneObject> visualEffectOnApply;
  bool ignoreVFXScaling = false;  // else the effect is as large as the radius
};

/// Founds a group that shares its durability, or makes the projectile ready to join one.
class TPAAddSyncDurability : public TankProjectileAction {
  ENGINE_CLASS(TPAAddSyncDurability, TankProjectileAction)

 public:
  void Act(Ref<TankProjectileMidAirView> projectile) override;

 private:
  Ref<TankProjectileCollision> syncDurabilityCollision;
  Ref<TankProjectileAction> TPAAddSyncDurabilityAura;  // attaches the area in which a founder gathers its group
  bool isAddingSource = false;
};

// Markers without any behaviour: the adding actions do the removing too.
class TPARemoveAoE : public Component {
  ENGINE_CLASS(TPARemoveAoE, Component)
};
class TPARemoveSyncDurability : public Component {
  ENGINE_CLASS(TPARemoveSyncDurability, Component)
};

}  // namespace gearlock
