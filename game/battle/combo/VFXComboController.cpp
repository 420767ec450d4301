/*
 * Each craft raises the shared combo count and restarts the model's timer, and OnUpdate sets the
 * count back to zero once the timer has reached the allowed delay. The view gets the same model
 * object, so it reads that timer directly. After GameEnd, crafts and the passing of time are
 * ignored.
 */
#include "game/battle/combo/VFXComboController.h"

#include "game/battle/combo/ComboExtension.h"
#include "game/battle/combo/VFXComboView.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(VFXComboController) {
  FIELDS(model, view, mobileComboIncreaseDurationPercentage);
  REQUIRED(view);
  OPERATIONS(ComboAdded, ComboBreak, GameEnd);
}

void VFXComboController::OnEnabled() {
  if (TutorialExtension::IsInFirstTutorial())
    GameEnd();
  else if (Role::IsHostOrOffline())
    view->Initialize(model);
  model->currentDelayCounter = 0;
  ComboExtension::GetComboCountVariable()->SetValue(0);
  // With the default 0.33, a bonus sum of 0.5 gives 0.5 + 0.5 * 0.33 = 0.665, so a delay of 2
  // seconds lasts 3.33.
  const double bonus = BattleEffectVariable::Get()->GetValueSum("Combo Bonus Time Percentage");
  duration = bonus + bonus * mobileComboIncreaseDurationPercentage;
}

void VFXComboController::OnUpdate() {
  if (_gameEnd || model->Count() == 0) return;
  model->currentDelayCounter += Time::Delta();
  if ((duration + 1) * model->currentDelayBetweenCombo() <= model->currentDelayCounter) ComboBreak();
}

void VFXComboController::SetCount(int count) {
  if (_gameEnd) return;
  model->currentDelayCounter = 0;
  ComboExtension::GetComboCountVariable()->SetValue(count);
}

void VFXComboController::GameEnd() {
  view->SetActive(false);
  _gameEnd = true;
}

}  // namespace gearlock
