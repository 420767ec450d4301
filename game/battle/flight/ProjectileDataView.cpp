#include "game/battle/flight/ProjectileDataView.h"

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/ui/AtlasPicker.h"

namespace gearlock {

DESCRIBE(ProjectileDataView) {
  FIELDS(_panel, _damagePlate, _crewsColor, _enemysColor, _durabilityPlate, _reason, _damageInfo, _durabilityInfo,
         _shieldFill, _defeat, _defeatInfo);
  REQUIRED(_panel, _damagePlate, _durabilityPlate, _reason, _damageInfo, _durabilityInfo, _shieldFill, _defeat,
           _defeatInfo);
}

Ref<ProjectileDataView> ProjectileDataView::Fetch(SceneObject& projectile, Callback<ProjectileNumbers()> numbers) {
  Ref<ProjectileDataView> view;
  while (!view && !_idle->IsEmpty()) {
    view = _idle->Last();  // none, if its battle is over
    _idle->RemoveAt(_idle->Count() - 1);
  }
  if (!view) {
    const auto panel = AssetStore::Load<ProjectileDataView>("TankBattle/Prefab_Projectile_Info");
    view = Copy(panel, {.parent = projectile.Parent(), .active = false});
  } else if (view->GetObject().Parent() != projectile.Parent()) {
    view->GetObject().SetParent(projectile.Parent(), false);
  }
  view->Bind(Make<ProjectileDataModel>(&projectile, std::move(numbers)));
  return view;
}

void ProjectileDataView::GiveBack(Ref<ProjectileDataView> panel) {
  if (!panel) return;
  if (panel->IsActive()) panel->Deactivate();
  _idle->Add(panel);
}

void ProjectileDataView::Show(bool isAskedFor) {
  _isAskedFor = isAskedFor;
  const bool isWanted = HasToSay(Model()->Numbers());
  if (isWanted == IsActive()) return;
  if (isWanted)
    Activate();
  else
    Deactivate();
}

/// "10×2" needs more room than "3". The icon and the durability on either side keep their distance.
void ProjectileDataView::FitDamagePlate() {
  constexpr float kWidth = 68, kMargins = 18, kToDurability = 58, kToReason = 16;
  const float width = std::max(kWidth, _damageInfo->PreferredWidth() + kMargins);
  Rectangle& plate = _damagePlate->GetRectangle();
  plate.SetWidth(width);
  plate.SetAnchoredPosition({(kWidth - width) / 2 - (_durabilityPlate->IsActiveSelf() ? kToDurability : 0), 0});
  Rectangle::Of(_reason->GetObject())->SetAnchoredPosition({-width / 2 - kToReason, 0});
}

/// "2×2" where the tank is weak to it.
std::string ProjectileDataView::Worth(const ProjectileNumbers& numbers) {
  const int damage = numbers.damage, harm = numbers.harm;
  if (harm == damage) return std::to_string(damage);
  if (harm < damage) return fmt::format("<color=quiet>{}</color>", harm);
  const bool isMultiple = damage > 0 && harm % damage == 0;
  return fmt::format("<color=brass-light>{}</color>",
                     isMultiple ? fmt::format("{}×{}", damage, harm / damage) : std::to_string(harm));
}

/// With what its element is worth against the shot ahead, and then in yellow.
std::string ProjectileDataView::Toughness(const ProjectileNumbers& numbers) {
  const int64_t sum = int64_t{numbers.durability} + numbers.advantage + numbers.reserve;
  return numbers.advantage > 0 ? fmt::format("<color=brass-light>{}</color>", sum) : std::to_string(sum);
}

/// Shots that are about to meet have their labels behind them.
void ProjectileDataView::Place(const ProjectileNumbers& numbers) {
  constexpr float kHeight = 0.42f, kBehind = 0.5f;
  const float behind = numbers.isFromEnemy ? kBehind : -kBehind;
  _panel->GetObject().SetLocalPosition(
      {numbers.meetsAnother ? behind : 0, numbers.isAbove ? kHeight : -kHeight, _panel->GetObject().LocalPosition().z});
}

void ProjectileDataView::Invalidate() {
  const Shared<ProjectileDataModel> model = Model();
  if (!model) return;
  if (!model->ProjectileTransform) return Deactivate();
  const ProjectileNumbers now = model->Numbers();
  GetObject().SetLocalPosition(model->ProjectileTransform->LocalPosition());
  const bool isLost = now.stoppedBy > 0, hasDurability = !isLost && (_isAskedFor || now.meetsAnother);
  if (_shown == now && _durabilityPlate->IsActiveSelf() == hasDurability) return;
  _shown = now;
  Place(now);
  _defeat->SetActive(isLost);
  _damagePlate->GetObject().SetActive(!isLost);
  _durabilityPlate->SetActive(hasDurability);
  if (isLost)
    return _defeatInfo->SetText(fmt::format("{} {} <color=bad>{}</color>", now.durability,
                                            now.durability < now.stoppedBy ? "<" : "=", now.stoppedBy));
  _damagePlate->SetColor(now.isFromEnemy ? _enemysColor : _crewsColor);
  _damageInfo->SetText(Worth(now));
  FitDamagePlate();
  _reason->SetActive(!now.reason.empty());
  if (!now.reason.empty()) _reason->ChangeSprite(*_latestReason = now.reason);
  if (!now.enemysKind.empty() && !_enemysKinds->Contains(now.enemysKind)) _enemysKinds->Add(now.enemysKind);
  _durabilityInfo->SetText(Toughness(now));
  _shieldFill->SetFillAmount(
      InverseLerp(0, static_cast<float>(now.mostDurability), static_cast<float>(now.durability)));
}

}  // namespace gearlock
