#pragma once
#include "game/modifier/ModifierEffect.h"

namespace gearlock {

class ItemResourceData;
class ProjectileType;

// What these change belongs to the players' run: for the enemy's side they do nothing.

class ModifierEffectAddProjectile : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectAddProjectile, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  int _addAmmount = 1;
  Ref<ItemResourceData> _addedProjectile;
};

/// Different projectiles of the bank, by one step each.
class ModifierEffectAutoUpgrade : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectAutoUpgrade, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;

  int _upgradeTimes = 1;
};

/// Never the bank's last one.
class ModifierEffectRemoveRandomProjectile : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectRemoveRandomProjectile, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  bool Spares(const ItemResourceData& projectile) const;

  int _removeAmmount = 1;
  bool _ignoreUpgradable = false, _ignoreNonUpgradable = false;
  bool _onlySpecificColor = false;
  List<Ref<ProjectileType>> _removedTypes;
};

/// What scrap that fits no recipe becomes.
class ModifierEffectChangeTrashAmmo : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectChangeTrashAmmo, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;

  Ref<ItemResourceData> _trashProjectile;
  bool _hasRun = false;
};

/// Whether belts wear out. Its removal sets the opposite.
class ModifierEffectConveyorBreak : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectConveyorBreak, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  void ExecuteEffectRemoved(Data data, Controller controller) override;

  bool _setBreakable = false;
};

}  // namespace gearlock
