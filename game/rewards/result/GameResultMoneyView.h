#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/result/GameResultModel.h"

namespace engine {
class Animator;
class Label;
class Rectangle;
}  // namespace engine

namespace gearlock {

/// Pays a battle's coins into the run's purse.
class GameResultMoneyView : public BaseView {
  ENGINE_CLASS(GameResultMoneyView, BaseView)

 public:
  /// `action` runs once: after a press, or in a session after a few seconds.
  void StartAnimate(Shared<GameResultModel> model, Callback<void()> action);
  /// For an event of the panel's animation.
  void CoinJump();

 private:
  Routine AnimateMoney(Shared<GameResultModel> model, Callback<void()> action);
  /// Gives the money before it.
  static int Pay(GameResultModel& model);
  void CountUp(int from, int to, bool isWin);
  void ShowMoney(int money);
  /// For a click or a tap.
  void Continue() { _isClicked = true; }

  Ref<Label> _currentMoney, _gainedMoney;
  Ref<Animator> _animator;
  Ref<Rectangle> _coinContainer, _purseContainer;
  float maxXDelta = 1200;  // a coin so far from the purse jumps `maxDelayByXDelta` later
  float coinJumpTimeMin = 0.3f, coinJumpTimeMax = 0.5f;
  float coinJumpHeightMin = 100, coinJumpHeightMax = 200;
  float maxDelayByXDelta = 0.2f;
  float _autoNextCountdown = 3;

  int _shownMoney = 0;
  bool _isClicked = false;
};

}  // namespace gearlock
