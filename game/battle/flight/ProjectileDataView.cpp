#include "game/battle/flight/ProjectileDataView.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"

namespace gearlock {

DESCRIBE(ProjectileDataView) {
  FIELDS(_damagePlate, _durabilityPlate, _damageInfo, _durabilityInfo, _shieldFill);
  REQUIRED(_damagePlate, _durabilityPlate, _damageInfo, _durabilityInfo, _shieldFill);
}

void ProjectileDataView::Show(Ref<ProjectileDataView>& panel, SceneObject& projectile,
                              Callback<ProjectileNumbers()> numbers, bool isAskedFor) {
  const ProjectileNumbers now = numbers();
  if (now.mostDurability == 0 || (!isAskedFor && now.harm < 0)) {
    if (panel && panel->IsActive()) panel->Deactivate();
    return;
  }
  if (!panel) {
    const auto panelTemplate = AssetStore::Load<ProjectileDataView>("TankBattle/Prefab_Projectile_Info");
    panel = Copy(panelTemplate, {.parent = projectile.Parent()});
    panel->Bind(Make<ProjectileDataModel>(&projectile, std::move(numbers)));
  }
  panel->_durabilityPlate->SetActive(isAskedFor);
  panel->_damagePlate->SetAnchoredPosition({isAskedFor ? -58.0f : 0.0f, 0});
  if (!panel->IsActive()) panel->Activate();
}

/// "2×2" where the enemy is weak to it.
std::string ProjectileDataView::Worth(const ProjectileNumbers& numbers) {
  const auto [damage, durability, mostDurability, harm] = numbers;
  if (harm < 0 || harm == damage) return std::to_string(damage);
  if (harm < damage) return fmt::format("<color=quiet>{}</color>", harm);
  const bool isMultiple = damage > 0 && harm % damage == 0;
  return fmt::format("<color=brass-light>{}</color>",
                     isMultiple ? fmt::format("{}×{}", damage, harm / damage) : std::to_string(harm));
}

void ProjectileDataView::Invalidate() {
  const Shared<ProjectileDataModel> model = Model();
  if (!model) return;
  if (!model->ProjectileTransform) return Deactivate();
  const ProjectileNumbers now = model->Numbers();
  GetObject().SetLocalPosition(model->ProjectileTransform->LocalPosition());
  _damageInfo->SetText(Worth(now));
  if (!_durabilityPlate->IsActiveSelf()) return;
  _durabilityInfo->SetText(fmt::format("{}/{}", now.durability, now.mostDurability));
  _shieldFill->SetFillAmount(
      InverseLerp(0, static_cast<float>(now.mostDurability), static_cast<float>(now.durability)));
}

}  // namespace gearlock
