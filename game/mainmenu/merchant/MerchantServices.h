#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class ItemResourceData;
class ModifierData;
class NPCData;

/// One visit to a merchant, with the services that end it.
class UIMerchantMainModel : public IBaseModel {
 public:
  explicit UIMerchantMainModel(Ref<NPCData> merchant) : MerchantData(merchant) {}

  static bool IsHealthFull();
  static int HealHealthValue();
  static int FreeHealHealthValue();
  static void Heal();
  static void FreeHeal();
  static bool HasUpgradeableProjectile();
  static void RandomUpgrade();

  Ref<NPCData> MerchantData;
};

/// One of the crew's projectiles at the upgrade bench.
struct MerchantUpradeData {
  Ref<ItemResourceData> ProjectileData;
  int Price = 0;

  /// None when it can't be upgraded.
  Ref<ItemResourceData> UpradeInto() const;
};

class UIMerchantUpradeModel : public ChangeableBaseModel {
 public:
  UIMerchantUpradeModel();

  /// Nothing happens without an upgrade or the money for it.
  void Upgrade(int index);
  /// The fewer projectiles are left to upgrade, the more each costs.
  void UpdateUpgradePrice();

  List<MerchantUpradeData> ItemOnSell;
};

class UIMerchantDiscardModel : public ChangeableBaseModel {
 public:
  UIMerchantDiscardModel();

  bool CanDiscard() const;
  void Discard(Ref<ItemResourceData> discardedItem);

  int MinProjectile, Price;
};

class UIMerchantRemoveCurseModel : public ChangeableBaseModel {
 public:
  UIMerchantRemoveCurseModel();

  static List<Ref<ModifierData>> BadModifiers();
  void RemoveCurse(Ref<ModifierData> curse);

  int Price;
};

}  // namespace gearlock
