#pragma once
#include "game/core/ui/BaseView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class ProjectileDataModel : public IBaseModel {
 public:
  ProjectileDataModel(Ref<SceneObject> projectileTransform, Shared<ItemResourceInstanceData> projectileData)
      : ProjectileTransform(projectileTransform), ProjectileData(std::move(projectileData)) {}

  Ref<SceneObject> ProjectileTransform;
  Shared<ItemResourceInstanceData> ProjectileData;
};

/// The panel that follows a flying projectile with its damage and durability. It is the projectile's sibling.
class ProjectileDataView : public View<ProjectileDataModel> {
  ENGINE_CLASS(ProjectileDataView, BaseView)

 public:
  void Init(Shared<ProjectileDataModel> model) { Bind(model); }
  void Invalidate() override;

 private:
  void OnEnabled() override { Invalidate(); }
  void OnLateUpdate() override { Invalidate(); }

  Ref<Label> _damageInfo, _durabilityInfo;
  Ref<Image> _shieldFill;
};

}  // namespace gearlock
