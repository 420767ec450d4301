#include "game/battle/hud/UIEnemyHealthController.h"

#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/Rectangle.h"
#include "game/battle/camera/BattleScreenLayout.h"
#include "game/core/AssetPath.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(UIEnemyHealthView) {
  FIELDS(fill, UIWidthPerHealth, UIMinWidth);
  REQUIRED(fill);
}

void UIEnemyHealthView::SetFill(float value) { fill->SetFillAmount(value); }

void UIEnemyHealthView::SetTotalHealth(int totalHealth) {
  Find<Rectangle>()->SetWidth(float(UIMinWidth) + float(totalHealth) * float(UIWidthPerHealth));
}

void UIEnemyHealthView::SetPosition(const Vector3& enemyPosition, const Ref<Camera>& gameCam) {
  if (gameCam) PlaceOverFloor(*Find<Rectangle>(), enemyPosition, *gameCam);
}

DESCRIBE(UIEnemyHealthController) {
  FIELDS(healthBarYOffset);
  OPERATIONS(ClearHealthUI, GameStart);
}

void UIEnemyHealthController::OnWake() {
  if (!instance) instance = this;
}

void UIEnemyHealthController::GameStart() { _gameCam = Camera::Main(); }

Ref<UIEnemyHealthView> UIEnemyHealthController::AddHealthUI(Ref<EnemyBehaviour> enemy) {
  if (!instance) return {};
  Ref<UIEnemyHealthView> bar = instance->healthBars.Get(enemy);
  ASSET(UIEnemyHealthView, Template, "/UI/Health/Prefab_Monster_Health_View");
  if (!bar) bar = Copy(Template(), {.parent = &instance->GetObject()});
  instance->healthBars.Set(enemy, bar);
  bar->SetTotalHealth(enemy->health->GetMaxHealth());
  bar->SetActive(false);
  return bar;
}

void UIEnemyHealthController::ResetHealthUI(Ref<EnemyBehaviour> enemy) {
  if (const Ref<UIEnemyHealthView> bar = instance ? instance->healthBars.Get(enemy) : nullptr) bar->SetActive(false);
}

void UIEnemyHealthController::OnLateUpdate() {
  for (const auto& [enemy, bar] : healthBars) {
    if (bar && !enemy) Destroy(&bar->GetObject());
    if (!bar) continue;
    const bool isHurt = enemy->IsActiveAndEnabled() && enemy->health->GetHealthPercentage() < 1;
    bar->SetActive(isHurt);
    if (!isHurt) continue;
    bar->SetTotalHealth(enemy->health->GetMaxHealth());  // a drone gets its own after it has boarded
    bar->SetFill(enemy->health->GetHealthPercentage());
    bar->SetPosition(enemy->Position() + Vector3::Up() * healthBarYOffset, _gameCam);
  }
  healthBars.RemoveWhere([](const auto& entry) { return !entry.value; });
}

void UIEnemyHealthController::ClearHealthUI() {
  for (const auto& [enemy, bar] : std::exchange(healthBars, {}))
    if (bar) Destroy(&bar->GetObject());
}

}  // namespace gearlock
