#include "game/battle/flight/ProjectileDataView.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace gearlock {

DESCRIBE(ProjectileDataView) {
  FIELDS(_damageInfo, _durabilityInfo, _shieldFill);
  REQUIRED(_damageInfo, _durabilityInfo, _shieldFill);
}

Ref<ProjectileDataView> ProjectileDataView::Create(SceneObject& projectile, Callback<ProjectileNumbers()> numbers) {
  const auto panel = AssetStore::Load<ProjectileDataView>("TankBattle/Prefab_Projectile_Info");
  const Ref<ProjectileDataView> view = Copy(panel, {.parent = projectile.Parent()});
  view->Bind(Make<ProjectileDataModel>(&projectile, std::move(numbers)));
  return view;
}

void ProjectileDataView::Invalidate() {
  const Shared<ProjectileDataModel> model = Model();
  if (!model) return;
  if (!model->ProjectileTransform) return Deactivate();
  const ProjectileNumbers now = model->Numbers();
  GetObject().SetLocalPosition(model->ProjectileTransform->LocalPosition());
  _damageInfo->SetText(std::to_string(now.damage));
  _durabilityInfo->SetText(fmt::format("{}/{}", now.durability, now.mostDurability));
  _shieldFill->SetFillAmount(
      InverseLerp(0, static_cast<float>(now.mostDurability), static_cast<float>(now.durability)));
}

}  // namespace gearlock
