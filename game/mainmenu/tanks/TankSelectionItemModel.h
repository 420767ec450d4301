#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"
#include "game/data/definitions/TankVariable.h"

namespace engine {
class Selectable;
}

namespace gearlock {

class GameEvent;
class ItemResourceData;
class ModifierData;

ENGINE_ENUM(ETankSelectionItemCategory, Projectile, Weakness, Resistance, Relic, Machine, MerchantRelic,
            BonusProjectile, BonusRelic);

/// One thing that a tank brings to a run.
class TankSelectionItemModel : public IBaseModel {
 public:
  static List<Shared<TankSelectionItemModel>> LoadoutOf(const TankVariable& tank, ETankSelectionItemCategory category);

  // In the player's language.
  virtual std::string GetName() const = 0;
  virtual std::string GetDescription() const = 0;
  virtual std::string GetIconID() const = 0;
  virtual Ref<SceneObject> GetItemDetailPrefab() const = 0;

  std::string ExtraDescription;  // a text id
  bool IsFromResearch = false;
};

class TankSelectionProjectileModel : public TankSelectionItemModel {
 public:
  /// The default projectile stands in for none.
  explicit TankSelectionProjectileModel(Ref<ItemResourceData> projectile);

  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  Ref<SceneObject> GetItemDetailPrefab() const override;

  Ref<ItemResourceData> Data;
};

class TankSelectionRelicModel : public TankSelectionItemModel {
 public:
  TankSelectionRelicModel(Ref<ModifierData> modifier, bool fromTank)
      : Modifier(modifier), IsOriginalFromTank(fromTank) {}

  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  Ref<SceneObject> GetItemDetailPrefab() const override;
  int GetPrice() const;
  /// Notes whether the tank has it anyway.
  void CheckConflict(const TankVariable& tank);

  Ref<ModifierData> Modifier;
  bool IsOriginalFromTank;
  bool Conflict = false;
};

/// An offer of the mod merchant. It is selected while it lies in the basket.
class TankSelectionMerchantItemModel : public TankSelectionRelicModel {
 public:
  TankSelectionMerchantItemModel(Ref<ModifierData> modifier, const TankVariable& currentTank);

  bool Selected() const;
  bool IsBuyable() const;
  /// One that is selected can always be put back.
  bool Selectable() const;
  void ToggleSelected();

 private:
  ASSET(GameEvent, ModAddedTrigger, "EventTrigger/UI/Tank Selection/Trigger_ModMerchant_OnModAdded");
  ASSET(GameEvent, ModRemovedTrigger, "EventTrigger/UI/Tank Selection/Trigger_ModMerchant_OnModRemoved");
};

}  // namespace gearlock
