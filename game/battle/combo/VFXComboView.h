#pragma once
#include "engine/tween/Tween.h"
#include "game/battle/combo/VFXComboModel.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

/// The combo counter on the screen.
class VFXComboView : public Component {
  ENGINE_CLASS(VFXComboView, Component)

 public:
  /// Only the first model counts.
  void Initialize(Shared<VFXComboModel> comboModel);
  /// In the language of this game.
  void ShowCount(int count);
  int ShownCount() const { return _shownCount; }
  void TweenText();
  void BarTween();

  Ref<Label> comboText;
  Ref<Image> delayBar;
  List<Ref<SceneObject>> enabledObjectOnComboLevel;
  Ref<SceneObject> bonusEffectText;  // shown while the combo speeds the shots up

 private:
  void OnLateUpdate() override;
  void OnComboCounterChange();

  Shared<VFXComboModel> model;
  int _shownCount = 0;
  Tween textTween, barTween;
};

}  // namespace gearlock
