/*
 * Keeps the figures of one modifier icon and draws them on its containers, pips and animator. Each
 * setter records its figure in `_figures` as well as showing it, so that `ShowFigures` on a
 * mirrored icon can replay a copy through the same setters. The order matters there, because some
 * setters read figures that others have stored. Showing the icon on a host also asks the relay to
 * mirror it.
 */
#include "game/modifier/icons/UIModIconOnBattleView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/modifier/ModifierController.h"
#include "game/replication/ProjectileMgrRPC.h"

namespace gearlock {

namespace {

constexpr int kMostPips = 64;  // a peer may name any number

// The curse is tested first, so a cursed machine gets "Curse" and not "Machine". Types other than
// Mod and Machine fall through to "Power".
const char* FrameOf(const ModifierData& modifier) {
  if (modifier.IsCurse) return "Curse";
  if (modifier.Type() == ModifierType::Mod) return "Relic";
  return modifier.Type() == ModifierType::Machine ? "Machine" : "Power";
}

}  // namespace

DESCRIBE(UIModIconOnBattleView) {
  FIELDS(_stackCountText, _iconAtlasPicker, _framePicker, _containerStackCountText, _containerProgressBar,
         _containerCounter, _progressBarFill, _animator, _counterElementTemplate, _anglePerCounter);
  // `_framePicker` is left out, which is why ShowModifier tests it for null and the others are
  // used untested.
  REQUIRED(_stackCountText, _iconAtlasPicker, _containerStackCountText, _containerProgressBar, _containerCounter,
           _progressBarFill, _animator, _counterElementTemplate);
  OPERATIONS(SendModData);
}

void UIModIconOnBattleView::Init(Ref<ModifierData> data, Ref<ModifierController> controller) {
  // Comes first because it hides the three containers, and would hide again any figure set before
  // it.
  ShowModifier(data);
  _isAlly = controller->IsPlayer();
  data->UpdateModStats(controller, false, false);
}

void UIModIconOnBattleView::ShowModifier(Ref<ModifierData> data) {
  _modifier = data;
  for (const auto& container : {_containerCounter, _containerProgressBar, _containerStackCountText})
    container->SetActive(false);
  _iconAtlasPicker->ChangeSprite(data->iconName);
  if (!_framePicker) return;
  _framePicker->ChangeSprite(FrameOf(*data));
  _framePicker->ApplyColor(ModifierData::GetTierData(data->Tier()).TierColor);
}

void UIModIconOnBattleView::SetCounterValue(int currentCounter, int maxCounter) {
  maxCounter = Clamp(maxCounter, 0, kMostPips);
  _figures.counter = currentCounter;
  _figures.maxCounter = maxCounter;
  if (maxCounter >= 1) _containerCounter->SetActive(true);
  SetPipCount(maxCounter);

  // Counts may run past the maximum and wrap: 7 of 3 fills one pip. 6 of 3 gives place 0, which
  // empties all pips and, while in effect, plays "used" on them. The test for 0 avoids a division
  // by zero.
  const int place = maxCounter == 0 ? currentCounter : currentCounter % maxCounter;
  const bool endsRound = place == 0 && currentCounter >= 1 && _figures.isInEffect;
  for (int i = 0; i < _counterElements.Count(); ++i) {
    _counterElements[i]->SetBool("filled", i < place);
    if (endsRound) _counterElements[i]->SetTrigger("used");
  }
  // Ready means one step before the round ends: with a maximum of 3, at place 2. With a maximum of
  // 1 it is always ready.
  _animator->SetBool("ready", place >= maxCounter - 1);
}

void UIModIconOnBattleView::SetPipCount(int count) {
  _counterElementTemplate->SetActive(false);
  while (_counterElements.Count() < count) {
    const Ref<Animator> pip =
        Copy(_counterElementTemplate, {.parent = _counterElementTemplate->GetObject().Parent(), .active = true});
    // The number of pips so far is the new pip's index, so this must run before Add.
    pip->GetObject().SetLocalEulerAngles({0, 0, _anglePerCounter * static_cast<float>(_counterElements.Count())});
    _counterElements.Add(pip);
  }
  while (_counterElements.Count() > count) {
    Destroy(&_counterElements.Last()->GetObject());
    _counterElements.RemoveAt(_counterElements.Count() - 1);
  }
  // Turns the fan back by half its spread to centre it. Three pips at 16 degrees stand at 0, 16
  // and 32, and the container's -16 makes that -16, 0 and 16.
  _containerCounter->SetLocalEulerAngles({0, 0, -0.5f * static_cast<float>(count - 1) * _anglePerCounter});
}

void UIModIconOnBattleView::SetProgressBarFill(float currentValue, float maxValue) {
  _containerProgressBar->SetActive(true);
  _progressBarFill->SetFillAmount(maxValue > 0.001f ? currentValue : 1);
  _figures.fill = _progressBarFill->FillAmount();
}

void UIModIconOnBattleView::SetStackValue(int stack) {
  _figures.stack = stack;
  _containerStackCountText->SetActive(stack != 0);
  if (stack != 0) _stackCountText->SetNumber(stack);
}

void UIModIconOnBattleView::SetIsInEffect(bool isInEffect) {
  _figures.isInEffect = isInEffect;
  _animator->SetBool("inactive", !isInEffect);
}

void UIModIconOnBattleView::OnEffectActivated() {
  // A trigger leaves no state to copy, so mirrors detect activations by a change of this count.
  ++_figures.activations;
  _animator->SetTrigger("activated");
}

void UIModIconOnBattleView::SetVisibility(bool show) {
  _figures.isShown = show;
  _animator->SetBool("show", show);
  if (show) SendModData();
}

void UIModIconOnBattleView::ShowFigures(const ModIconFigures& figures) {
  SetVisibility(figures.isShown);
  // Must precede SetCounterValue, which reads `isInEffect` to decide whether the pips play "used".
  SetIsInEffect(figures.isInEffect);
  SetStackValue(figures.stack);
  // Skipped when unchanged, since setting a finished round again would replay "used".
  if (figures.counter != _figures.counter || figures.maxCounter != _figures.maxCounter)
    SetCounterValue(figures.counter, figures.maxCounter);
  if (figures.fill >= 0) SetProgressBarFill(figures.fill, 1);
  // Several activations between two copies play the trigger once.
  if (std::exchange(_figures.activations, figures.activations) != figures.activations)
    _animator->SetTrigger("activated");
}

void UIModIconOnBattleView::SendModData() {
  const auto relay = ProjectileMgrRPC::OnHost();
  // The relay is tested first, so a call without one leaves the flag unset and a later call can
  // still send.
  if (relay && !std::exchange(is_sendModData, true)) relay->SpawnModNetwork(&GetObject());
}

}  // namespace gearlock
