/*
 * Copies a projectile's position, damage and durability into its panel, when the panel is enabled
 * and again in each late update.
 */
#include "game/battle/flight/ProjectileDataView.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace gearlock {

DESCRIBE(ProjectileDataView) {
  FIELDS(_damageInfo, _durabilityInfo, _shieldFill);
  REQUIRED(_damageInfo, _durabilityInfo, _shieldFill);
}

void ProjectileDataView::Invalidate() {
  const Shared<ProjectileDataModel> model = Model();
  // The panel can be enabled before Init has bound a model.
  if (!model) return;
  if (!model->ProjectileTransform) return Deactivate();
  const ItemResourceInstanceData& item = *model->ProjectileData;
  // Local positions can be copied directly because both objects have the same parent.
  GetObject().SetLocalPosition(model->ProjectileTransform->LocalPosition());
  _damageInfo->SetText(std::to_string(item.CurrentDamage()));
  _durabilityInfo->SetText(fmt::format("{}/{}", item.CurrentDurability(), item.GetMaxDurability()));
  // The share of durability left: 3 of 4 fills 0.75.
  _shieldFill->SetFillAmount(
      InverseLerp(0, static_cast<float>(item.GetMaxDurability()), static_cast<float>(item.CurrentDurability())));
}

}  // namespace gearlock
