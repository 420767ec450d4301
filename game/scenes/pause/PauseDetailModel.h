#pragma once
#include "game/core/AssetPath.h"
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class ItemResourceData;
class ModifierData;

ENGINE_ENUM(EPauseItemCategory, Projectile, Mod, Machine, LevelMod);

/// Something that the crew owns, as a detail card tells of it.
class PauseDetailModel : public IBaseModel {
 public:
  virtual std::string GetName() const { return {}; }
  virtual std::string GetDescription() const { return {}; }
  virtual std::string GetIconID() const { return {}; }
  virtual Ref<SceneObject> GetItemDetailPrefab() const { return {}; }

  EPauseItemCategory Category = EPauseItemCategory::Projectile;
};

class PauseDetailProjectileModel : public PauseDetailModel {
 public:
  explicit PauseDetailProjectileModel(Ref<ItemResourceData> projectile) : _data(projectile) {}

  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  Ref<SceneObject> GetItemDetailPrefab() const override { return Card(); }
  int GetDamage() const;
  int GetDurrability() const;
  float GetSpeed() const;

 private:
  ASSET(SceneObject, Card, "/UI/Pause/Prefab_Pause_Projectile_Detail");

  Ref<ItemResourceData> _data;
};

class PauseDetailRelicModel : public PauseDetailModel {
 public:
  explicit PauseDetailRelicModel(Ref<ModifierData> modifier) : _modifier(modifier) {
    Category = EPauseItemCategory::Mod;
  }

  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  Ref<SceneObject> GetItemDetailPrefab() const override { return Card(); }

 private:
  ASSET(SceneObject, Card, "/UI/Pause/Prefab_Pause_Relic_Detail");

  Ref<ModifierData> _modifier;
};

}  // namespace gearlock
