#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

struct ProjectileNumbers {
  int damage = 0, durability = 0, mostDurability = 0;
  bool operator==(const ProjectileNumbers&) const = default;
  ENGINE_STRUCT(ProjectileNumbers, damage, durability, mostDurability)
};

class ProjectileDataModel : public IBaseModel {
 public:
  ProjectileDataModel(Ref<SceneObject> projectileTransform, Callback<ProjectileNumbers()> numbers)
      : ProjectileTransform(projectileTransform), Numbers(std::move(numbers)) {}

  Ref<SceneObject> ProjectileTransform;
  Callback<ProjectileNumbers()> Numbers;
};

/// The panel that follows a flying projectile with its damage and durability. It is the projectile's sibling.
class ProjectileDataView : public View<ProjectileDataModel> {
  ENGINE_CLASS(ProjectileDataView, BaseView)

 public:
  static Ref<ProjectileDataView> Create(SceneObject& projectile, Callback<ProjectileNumbers()> numbers);
  void Invalidate() override;

 private:
  void OnEnabled() override { Invalidate(); }
  void OnLateUpdate() override { Invalidate(); }

  Ref<Label> _damageInfo, _durabilityInfo;
  Ref<Image> _shieldFill;
};

}  // namespace gearlock
