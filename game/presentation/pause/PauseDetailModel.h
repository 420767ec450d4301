#pragma once
#include "game/core/ui/BaseModel.h"

namespace gearlock {

class ItemResourceData;

ENGINE_ENUM(EPauseItemCategory, Projectile, Mod, Machine, LevelMod);

/// Something that the crew owns, as a detail card tells of it.
/// Unfinished: relics have no model, and no model names its card's template.
class PauseDetailModel : public IBaseModel {
 public:
  virtual std::string GetName() const { return {}; }
  virtual std::string GetDescription() const { return {}; }
  virtual std::string GetIconID() const { return {}; }

  EPauseItemCategory Category = EPauseItemCategory::Projectile;
};

class PauseDetailProjectileModel : public PauseDetailModel {
 public:
  explicit PauseDetailProjectileModel(Ref<ItemResourceData> projectile) : _data(projectile) {}

  std::string GetName() const override;
  std::string GetDescription() const override;
  std::string GetIconID() const override;
  int GetDamage() const;
  int GetDurrability() const;
  float GetSpeed() const;

 private:
  Ref<ItemResourceData> _data;
};

}  // namespace gearlock
