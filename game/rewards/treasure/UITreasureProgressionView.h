#pragma once
#include "game/core/ui/BaseView.h"
#include "game/rewards/treasure/UITreasureModel.h"

namespace engine {
class ParticleSystem;
}  // namespace engine

namespace gearlock {

class LumapaneParticleAbsorber;
class LumapanePopupElement;
class LumapaneTextInt;
class UIFailReportCardView;

/// Shows the run's coins flying into the bank. It pays nothing: the bank holds them already.
class UITreasureProgressionView : public View<UITreasureModel> {
  ENGINE_CLASS(UITreasureProgressionView, BaseView)

 public:
  /// With `cut` the run was lost, and a bill takes its share first.
  void Animate(Callback<void()> onFinished, bool cut);
  void ShakePurse();
  void Clean();

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

  Routine IEAnimateCalculateTreasure(Callback<void()> onFinished, bool isLose);
  Routine PresentBill(int kept);
  Routine FlyCoins(float perSecond, int stockedAfter);
  Routine PayBonus(int bonus, int stockedAfter);
  Routine CountStocked(int to);
  void SetupCoinParticleSystem(ParticleSystem& system, float rate, bool isLifetimeAdjusted) const;
  float PurseRoll() const;

  Ref<ParticleSystem> _coinParticle, _coinAbsorbedEffect;
  Ref<SceneObject> _purseTransform;
  Ref<LumapaneParticleAbsorber> _particleAbsorber;
  Ref<SceneObject> _bonusMoneyTemplate;  // its first label names the bonus, its second gives the amount
  Ref<LumapaneTextInt> _moneyGainedText, _stockedMoneyText;
  Ref<LumapanePopupElement> _popupElement;
  Ref<UIFailReportCardView> uIFailReportCardView;
  float _transferMoneyTime = 1, _transferDelayTime = 0.2f, _finishWaitTime = 2;  // seconds
  float _purseRotationSpeed = 60, _purseRotationShake = 10;                      // degrees a second; degrees
  float _coinValuePerParticle = 3;

  Ref<SceneObject> _bonusLine;
};

}  // namespace gearlock
