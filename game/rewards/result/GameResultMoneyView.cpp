/*
 * Settles the money of a battle and plays it as a number that counts up, then waits for a press
 * or, in a session, for the time to run out. The money is paid before the first wait, so the
 * animation only shows what is already booked. Offline the model adds its own reward; in a session
 * the host's replicated sums replace the local amount. The callback comes last, after the exit
 * animation has had half a second.
 */
#include "game/rewards/result/GameResultMoneyView.h"

#include "engine/animation/Animator.h"
#include "engine/data/ForeignNumber.h"
#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/ResultScreenExtension.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/rewards/result/GameResultControllerNetwork.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GameResultMoneyView) {
  FIELDS(_currentMoney, _gainedMoney, _animator, _coinContainer, _purseContainer, maxXDelta, coinJumpTimeMin,
         coinJumpTimeMax, coinJumpHeightMin, coinJumpHeightMax, maxDelayByXDelta, _autoNextCountdown);
  REQUIRED(_currentMoney, _gainedMoney, _animator, _coinContainer, _purseContainer);
  OPERATIONS(CoinJump, Continue);
}

void GameResultMoneyView::StartAnimate(Shared<GameResultModel> model, Callback<void()> action) {
  Activate();
  StartRoutine(AnimateMoney(model, action));
}

Routine GameResultMoneyView::AnimateMoney(Shared<GameResultModel> model, Callback<void()> action) {
  ResultScreenExtension::GetMoneySceneStartEvent()->Raise();
  // Read once before the waits, so the way this screen ends doesn't change if the connection does
  // meanwhile.
  const bool goesOnByItself = Role::IsConnected();
  _gainedMoney->SetEnabled(false);
  const int before = Pay(*model);
  ShowMoney(before);
  co_await Seconds(1);

  CountUp(before, model->GetMoney(), model->IsWin);
  // Cleared only now, so that a click during the opening second doesn't skip the count.
  _isClicked = false;
  const float latest = Time::Now() + _autoNextCountdown;
  // Offline only a press ends the loop. In a session a press does too, but at the latest the
  // countdown, and then without the confirm feedback.
  while (!goesOnByItself || Time::Now() < latest) {
    co_await NextFrame();
    if (!_isClicked && !model->GetConfirmPressed()) continue;
    UIStaticFunction::OnButtonConfirm();
    break;
  }

  _animator->SetTrigger("Exit");
  ResultScreenExtension::GetMoneySceneEndEvent()->Raise();
  co_await Seconds(0.5f);
  action();
}

// In a session the result is the host's sum, not an addition to the local one: with 100 at first
// and 20 gained, a peer that had 90 ends with 120, and 100 is returned, so the screen counts from
// 100 to 120. Without the shared object nothing is paid, and the gain shows as 0.
int GameResultMoneyView::Pay(GameResultModel& model) {
  const int before = model.GetMoney();
  if (!Role::IsConnected()) model.CalculcateMoney();
  const Ref<GameResultControllerNetwork> shared = GameResultControllerNetwork::Instance;
  if (!Role::IsConnected() || !shared) return before;
  // Peers whose money differed end with the host's.
  const int hosts = CutForeignNumber(shared->initialMoney);
  model.SetMoney(hosts + CutForeignNumber(shared->gainedMoney));
  return hosts;
}

void GameResultMoneyView::CountUp(int from, int to, bool isWin) {
  (isWin ? ResultScreenExtension::GetMoneyStartEvent() : ResultScreenExtension::GetMoneyLoseEvent())->Raise();
  // ShowMoney keeps _shownMoney in step with the label, which gives the tween its starting value.
  // A loss has no end event.
  Tween::To(this, &Self::_shownMoney, &Self::ShowMoney, to, 0.5f).OnEnd([isWin] {
    if (isWin) ResultScreenExtension::GetMoneyEndEvent()->Raise();
  });

  Rectangle& gain = _gainedMoney->GetRectangle();
  // The last run left the label at height 0 and faded out, so position and alpha are set back
  // before it floats down again.
  gain.SetAnchoredPosition({gain.AnchoredPosition().x, 50});
  _gainedMoney->SetNumber(to - from);
  _gainedMoney->SetAlpha(1);
  _gainedMoney->SetEnabled(true);
  Tween::Alpha(_gainedMoney, 0, 1.5f).SetEase(Ease::InQuad);
  Tween::AnchoredPositionY(&gain, 0, 1.5f);
}

void GameResultMoneyView::ShowMoney(int money) {
  _shownMoney = money;
  _currentMoney->SetNumber(money);
}

void GameResultMoneyView::CoinJump() {
  for (const Ref<Image>& image : _coinContainer->GetObject().FindAllBelow<Image>()) {
    Rectangle& coin = image->GetRectangle();
    // The search can also yield an image on the container itself, which would move all the coins
    // at once.
    if (&coin == _coinContainer.Get()) continue;
    const float vigour = Game::Current().Random().Range(0.0f, 1.0f);
    const float distance = std::abs(coin.AnchoredPosition().x - _purseContainer->AnchoredPosition().x);
    // One random number drives both height and time, so higher jumps take longer: 0.5 gives 150 up
    // in 0.4 seconds, and the second loop brings the coin back. A coin 600 from the purse starts
    // 0.1 seconds late. maxXDelta must not be 0.
    Tween::AnchoredPositionY(&coin, coin.AnchoredPosition().y + Lerp(coinJumpHeightMin, coinJumpHeightMax, vigour),
                             Lerp(coinJumpTimeMin, coinJumpTimeMax, vigour))
        .SetLoops(2, Loop::BackAndForth)
        .SetDelay(maxDelayByXDelta * distance / maxXDelta);
  }
}

}  // namespace gearlock
