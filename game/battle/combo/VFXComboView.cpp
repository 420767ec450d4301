/*
 * Shows the combo as a number, a draining bar and one object for the level reached. Changes of the
 * shared count drive the text and the visibility, while the bar is read from the model's timer in
 * the late update. Until Initialize has handed over a model, the bar stays as it is and no count
 * change arrives.
 */
#include "game/battle/combo/VFXComboView.h"

#include "engine/data/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/battle/combo/ComboExtension.h"
#include "game/battle/strip/TankComboSpeedUpController.h"
#include "game/core/observable/Variables.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(VFXComboView) {
  FIELDS(comboText, delayBar, enabledObjectOnComboLevel, bonusEffectText);
  REQUIRED(comboText, delayBar);
  OPERATIONS(TweenText, BarTween);
}

void VFXComboView::Initialize(Shared<VFXComboModel> comboModel) {
  if (model) return;
  model = std::move(comboModel);
  // Not only while enabled: the count is what shows the view.
  ComboExtension::GetComboCountVariable()->SetOnValueChange({this, &Self::OnComboCounterChange});
}

void VFXComboView::OnComboCounterChange() {
  const int level = model->Level();
  SetActive(level >= 0);
  if (bonusEffectText)
    bonusEffectText->SetActive(model->Count() >= TankComboSpeedUpController::CURRENT_COMBO_REQUIREMENT_FOR_SPEEDUP());
  if (level < 0) return;

  ShowCount(model->Count());
  // One object at most stays on; a level beyond the end of the list leaves them off.
  for (int i = 0; i < enabledObjectOnComboLevel.Count(); ++i)
    if (enabledObjectOnComboLevel[i]) enabledObjectOnComboLevel[i]->SetActive(i == level);
  TweenText();
}

void VFXComboView::ShowCount(int count) {
  _shownCount = count;
  comboText->SetText(
      FormatPattern(GameTextManager::GetTextValue("gameplay-combo"), "<size=36>" + std::to_string(count) + "</size>"));
}

void VFXComboView::OnLateUpdate() {
  // A delay of zero from the curve would be a division by zero here.
  if (model && model->currentDelayBetweenCombo() > 0)
    delayBar->SetFillAmount(1 - model->currentDelayCounter / model->currentDelayBetweenCombo());
}

void VFXComboView::TweenText() {
  // Crafts can come faster than the 0.3 seconds of the tween, so the running one is ended before
  // the next takes over the scale.
  textTween.Complete();
  textTween = Tween::Scale(comboText, 1, 0.3f).SetFrom(Vector3(1.2f, 1.2f, 1)).SetEase(Ease::InQuad);
}

void VFXComboView::BarTween() {
  barTween.Complete();
  barTween = Tween::Scale(delayBar, 1, 0.3f).SetFrom(Vector3(1, 1.5f, 1)).SetEase(Ease::InQuad);
}

}  // namespace gearlock
