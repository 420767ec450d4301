#pragma once
#include "game/battle/ai/TankAIAction.h"

namespace gearlock {

class ItemResourceData;

class TankAIActionShoot : public TankAIAction {
  ENGINE_CLASS(TankAIActionShoot, TankAIAction)

 public:
  void StartAction(TankAIPatternController& controller) override;
  Ref<TankAIAction> Copy() override;
  TankAIActionThreatData GetActionThreatLevel() const override { return {TankAIActionThreatType::projectile, 1}; }

  void SetProjectiles(const List<Ref<ItemResourceData>>& newProjectileBank);
  /// Trash where the bank has nothing for it.
  Ref<ItemResourceData> GetProjectile() const;
  float GetProjectileValue(bool isTryMaxValue) const;
  // False at the end of the chain.
  bool TryUpgradeProjectile();
  bool RevertUpgrade();

  Ref<ItemResourceData> ProjectilesShot;

 private:
  int projectileIndex = 0;  // in the tank's TankProjectiles
  bool isFiringTop = false, isFiringRandom = false;
  bool isFiringUpgradeVersion = false;
};

}  // namespace gearlock
