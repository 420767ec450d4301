#pragma once
#include "engine/tween/Tween.h"
#include "game/core/Core.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

/// The run's money. The host announces every change, and on a client the host's number always wins.
class WorldMapInfoMoneyView : public Component {
  ENGINE_CLASS(WorldMapInfoMoneyView, Component)

 public:
  void SetVisibility(bool isVisible);

 private:
  void OnEnabled() override;
  void OnMoneyValueChanged();
  void ShowGain(int gain);
  void Redraw();

  Ref<Label> _textMoney, _floatingTextMoney;
  Ref<SceneObject> _coinImage;
  float _hideYPos = 0;
  float _moneyTextChangeDuration = 0.5f, _showAnimationDuration = 0.2f;
  float _floatinTextYPosStart = 14, _floatinTextYPosFinal = 44;

  int _money = 0, _shownMoney = 0;
  Tween _count, _slide, _float;
};

}  // namespace gearlock
