#include "engine/animation/Animator.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TankBattleExtension.h"

namespace gearlock {

/// Warns for as long as the players' tank is low on health, and marks the moment when the enemy's gets there.
class VFXLowHealth : public Component {
  ENGINE_CLASS(VFXLowHealth, Component)

 public:
  void CheckAndTryShowAllyLowHealth() { StartRoutine(CheckAlly()); }
  void CheckAndTryShowEnemyLowHealth() { StartRoutine(CheckEnemy()); }
  void OnGameStartCheck() { CheckAndTryShowAllyLowHealth(); }
  void DisableEffect() { Display(false); }

 private:
  void OnEnabled() override {
    WhileEnabled(TankBattleExtension::GetAllyCurrentHealth()->OnValueChange(),
                 {this, &Self::CheckAndTryShowAllyLowHealth});
    WhileEnabled(TankBattleExtension::GetEnemyCurrentHealth()->OnValueChange(),
                 {this, &Self::CheckAndTryShowEnemyLowHealth});
  }

  static bool IsLow(const IntVariable& health, const IntVariable& maximum) {
    return maximum.Value() > 0 &&
           float(health.Value()) / float(maximum.Value()) <= GlobalConstant::instance()->tankLowHealthPercentage;
  }

  // Both wait a frame, since the maximum may be written after the health.
  Routine CheckAlly() {
    co_await NextFrame();
    const bool isLow = IsLow(*TankBattleExtension::GetAllyCurrentHealth(), *TankBattleExtension::GetAllyMaxHealth());
    if (isLow != isDisplaying) Display(isLow);
  }

  Routine CheckEnemy() {
    co_await NextFrame();
    const IntVariable& health = *TankBattleExtension::GetEnemyCurrentHealth();
    // Guests may hear of the last enemy's end before they hear of the next one's health.
    const bool isLow = health.Value() > 0 && IsLow(health, *TankBattleExtension::GetEnemyMaxHealth());
    if (isLow && !isEnemyAlreadyOnLow) enemyLowHealthNotification->SetTrigger("enter");
    isEnemyAlreadyOnLow = isLow;
  }

  void Display(bool isOn) {
    isDisplaying = isOn;
    lowHealthIdleEffect->SetActive(isOn);
    lowHealthNotification->SetActive(isOn);
    if (isOn) lowHealthNotification->SetTrigger("enter");
  }

  Ref<SceneObject> lowHealthIdleEffect;
  Ref<Animator> lowHealthNotification, enemyLowHealthNotification;

  bool isDisplaying = false, isEnemyAlreadyOnLow = false;
};

DESCRIBE(VFXLowHealth) {
  FIELDS(lowHealthIdleEffect, lowHealthNotification, enemyLowHealthNotification);
  REQUIRED(lowHealthIdleEffect, lowHealthNotification, enemyLowHealthNotification);
  OPERATIONS(CheckAndTryShowAllyLowHealth, CheckAndTryShowEnemyLowHealth, OnGameStartCheck, DisableEffect);
}

}  // namespace gearlock
