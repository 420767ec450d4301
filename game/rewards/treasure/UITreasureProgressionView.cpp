/*
 * Plays the count of the run's coins from the purse to the bank as one routine: pop in, the bill
 * after a loss, the flying coins, the bonus, pop out. The money is banked before this starts, so
 * the figures are worked out backwards from the present total. Each step waits for its own time to
 * pass before the next begins, and the callback comes at the very end. Apart from that routine,
 * OnUpdate keeps turning the purse upright while absorbed coins shake it.
 */
#include "game/rewards/treasure/UITreasureProgressionView.h"

#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Game.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/core/tweens/LumapaneParticleAbsorber.h"
#include "game/core/tweens/LumapanePopupElement.h"
#include "game/core/tweens/LumapaneText.h"
#include "game/core/util/Completion.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/TreasureProgressionExtension.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/rewards/treasure/UIFailReportCardView.h"

namespace gearlock {

DESCRIBE(UITreasureProgressionView) {
  FIELDS(_coinParticle, _coinAbsorbedEffect, _purseTransform, _particleAbsorber, _bonusMoneyTemplate, _moneyGainedText,
         _stockedMoneyText, _popupElement, uIFailReportCardView);
  FIELDS(_transferMoneyTime, _transferDelayTime, _finishWaitTime, _purseRotationSpeed, _purseRotationShake,
         _coinValuePerParticle);
  REQUIRED(_coinParticle, _coinAbsorbedEffect, _purseTransform, _particleAbsorber, _bonusMoneyTemplate,
           _moneyGainedText, _stockedMoneyText, _popupElement, uIFailReportCardView);
}

void UITreasureProgressionView::OnEnabled() { _particleAbsorber->SetOnParticleAbsorbed({this, &Self::ShakePurse}); }
void UITreasureProgressionView::OnDisabled() { _particleAbsorber->UnsetOnParticleAbsorbed({this, &Self::ShakePurse}); }

void UITreasureProgressionView::Animate(Callback<void()> onFinished, bool cut) {
  // The caller waits for the callback, so it has to come even when there is nothing to show.
  if (!Model()) return onFinished();
  StartRoutine(IEAnimateCalculateTreasure(onFinished, cut));
}

Routine UITreasureProgressionView::IEAnimateCalculateTreasure(Callback<void()> onFinished, bool isLose) {
  const UITreasureModel::RewardMoney reward = Model()->GetRewardMoney(isLose);
  const int stocked = MoneyRegulator().GetStockedMoney();
  Clean();
  uIFailReportCardView->SetActive(false);
  _moneyGainedText->SetImmediateValue(MoneyRegulator().GetCoinMoney());
  // With 500 in the bank, 120 from the purse and 30 as bonus, the count starts at 350, goes to 470
  // with the coins and to 500 with the bonus. A guest's capped payment can be smaller than the
  // reward, hence the floor at zero.
  _stockedMoneyText->SetImmediateValue(std::max(0, stocked - reward.defaultMoney - reward.bonusMoney));
  const Completion poppedIn, poppedOut;
  _popupElement->PopIn({}, poppedIn.Report());
  co_await poppedIn;

  TreasureProgressionExtension::GetProgressionStartEvent()->Raise();
  if (isLose) co_await PresentBill(reward.defaultMoney);
  // Set after the bill, because PresentBill halves the time of the purse's text for itself.
  _moneyGainedText->DurationTextChange = _stockedMoneyText->DurationTextChange = _transferMoneyTime;
  const auto gained = static_cast<float>(reward.defaultMoney);
  // After a win each particle stands for several coins: 120 coins at 3 apiece over one second make
  // 40 particles a second. With nothing gained the step is left out.
  if (gained > 0)
    co_await FlyCoins(isLose ? gained : gained / _coinValuePerParticle / _transferMoneyTime,
                      stocked - reward.bonusMoney);
  if (reward.bonusMoney > 0) co_await PayBonus(reward.bonusMoney, stocked);
  co_await Seconds(_finishWaitTime);

  Clean();
  if (isLose) uIFailReportCardView->Show(false);
  _popupElement->PopOut({}, poppedOut.Report());
  co_await poppedOut;
  TreasureProgressionExtension::GetProgressionEndEvent()->Raise();
  // Has to be last: UITreasureView's callback deactivates this view.
  onFinished();
}

Routine UITreasureProgressionView::PresentBill(int kept) {
  // The figure falls in half the time that is waited below, so it rests for a moment before the
  // coins fly.
  _moneyGainedText->DurationTextChange = _transferMoneyTime / 2;
  // The bill is what the cut takes: of 200 coins with 120 kept it shows 80.
  uIFailReportCardView->Init(MoneyRegulator().GetCoinMoney() - kept);
  uIFailReportCardView->Show(true);
  co_await Seconds(_finishWaitTime);
  uIFailReportCardView->ApplyCost();
  _moneyGainedText->SetValue(kept);
  co_await Seconds(_transferMoneyTime);
}

Routine UITreasureProgressionView::FlyCoins(float perSecond, int stockedAfter) {
  _moneyGainedText->SetValue(0);
  TreasureProgressionExtension::GetCalculationStartEvent()->Raise();
  // Both systems get their values before they are turned on.
  SetupCoinParticleSystem(*_coinParticle, perSecond, true);
  SetupCoinParticleSystem(*_coinAbsorbedEffect, 2 * perSecond, false);
  _coinParticle->SetActive(true);
  // As long as a coin lives, 1.2 seconds by default, so the bank starts to count when the first
  // coins have finished their flight.
  co_await Seconds(_transferMoneyTime + _transferDelayTime);
  co_await CountStocked(stockedAfter);
}

Routine UITreasureProgressionView::PayBonus(int bonus, int stockedAfter) {
  _coinAbsorbedEffect->SetActive(false);
  // Copied once, beside the template, and used again for later bonuses; Clean hides it in between.
  if (!_bonusLine) _bonusLine = Copy(_bonusMoneyTemplate, {.parent = _bonusMoneyTemplate->Parent()});
  co_await NextFrame();
  const List<Ref<Label>> labels = _bonusLine->FindAllBelow<Label>(true);
  labels[0]->SetText(GameTextManager::GetText("missionResult-coinRewardTitle"));
  labels[1]->SetNumber(bonus);
  _bonusLine->SetActive(true);
  // Starts from zero size each time, since a line that is used again still has its full size.
  Tween::Scale(_bonusLine, 1, 0.5f).SetFrom(Vector3()).SetEase(Ease::OutElastic);
  co_await CountStocked(stockedAfter);
}

Routine UITreasureProgressionView::CountStocked(int to) {
  _coinAbsorbedEffect->SetActive(true);
  _stockedMoneyText->SetValue(to);
  // Raised for each count, besides the one in FlyCoins: coins and a bonus together raise it three
  // times.
  TreasureProgressionExtension::GetCalculationStartEvent()->Raise();
  co_await Seconds(_transferMoneyTime);
}

void UITreasureProgressionView::SetupCoinParticleSystem(ParticleSystem& system, float rate,
                                                        bool isLifetimeAdjusted) const {
  system.duration = _transferMoneyTime;
  if (isLifetimeAdjusted) system.SetStartLifetime(_transferMoneyTime + _transferDelayTime);
  system.SetEmissionRate(rate);
}

void UITreasureProgressionView::Clean() {
  _coinParticle->SetActive(false);
  _coinAbsorbedEffect->SetActive(false);
  if (_bonusLine) _bonusLine->SetActive(false);
}

// Brings the angle into the half circle on either side of zero, so 350 degrees reads as -10.
// Otherwise the purse would take the long way round to stand upright.
float UITreasureProgressionView::PurseRoll() const { return DeltaAngle(0, _purseTransform->LocalEulerAngles().z); }

void UITreasureProgressionView::OnUpdate() {
  _purseTransform->SetLocalEulerAngles({0, 0, MoveTowards(PurseRoll(), 0, _purseRotationSpeed * Time::Delta())});
}

void UITreasureProgressionView::ShakePurse() {
  // Each coin adds to the roll that is left from the one before. Many coins would tip the purse
  // over without the clamp: at a shake of 10, a roll of 18 and a push of 7 end at 20, not 25.
  const float roll = PurseRoll() + Game::Current().Random().Range(-_purseRotationShake, _purseRotationShake);
  _purseTransform->SetLocalEulerAngles({0, 0, Clamp(roll, -2 * _purseRotationShake, 2 * _purseRotationShake)});
}

}  // namespace gearlock
