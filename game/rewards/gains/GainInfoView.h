#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Animator;
}  // namespace engine

namespace gearlock {

class GameEvent;
class ItemResDataVar;
class ItemResourceData;
class ModifierData;
class ModifierOptionElementView;
class PauseDetailItemProjectileView;
class VariableModifier;

/// A card that tells what the crew has gained, and stays until somebody confirms. Whoever shows it hides it.
class GainInfoView : public BaseView {
  ENGINE_CLASS(GainInfoView, BaseView)

 public:
  /// Completes at once for an id that names nothing.
  virtual void DisplayItemGain(const std::string& itemID, Callback<void()> onComplete) { Display(onComplete); }

 protected:
  void Display(Callback<void()> onComplete);

  float _confirmDelayTime = 1;  // seconds in which presses don't count

 private:
  void OnUpdate() override;
  /// A click or a tap does it too.
  void Confirm();

  Callback<void()> _onComplete;
  float _confirmCountdown = 0;
  bool _isWaiting = false;
};

class ProjectileGainInfoView : public GainInfoView {
  ENGINE_CLASS(ProjectileGainInfoView, GainInfoView)

 public:
  void DisplayItemGain(const std::string& itemID, Callback<void()> onComplete) override;
  void DisplayItemGain(Ref<ItemResourceData> item, Callback<void()> onComplete);
  /// The projectile that the selected-projectile variable holds.
  void DisplayItemGain(Callback<void()> onComplete);

 private:
  Ref<ItemResDataVar> _currentSelectedItem;
  Ref<PauseDetailItemProjectileView> _view;
  Ref<Animator> animator;
};

class ModifierGainInfoView : public GainInfoView {
  ENGINE_CLASS(ModifierGainInfoView, GainInfoView)

 public:
  void DisplayItemGain(const std::string& itemID, Callback<void()> onComplete) override;
  void DisplayItemGain(Ref<ModifierData> item, Callback<void()> onComplete);
  /// The modifier that the selected-modifier variable holds. Wait for the players with DisplayCoroutine.
  void DisplayModifierGainFromVariable();
  Routine DisplayCoroutine(Callback<void()> onComplete);
  void Hide() { SetActive(false); }

 private:
  Ref<VariableModifier> _currentSelectedItem;
  Ref<GameEvent> _getGoodModifierEvent, _getBadModifierEvent;  // the world map's when unset
  List<Ref<SceneObject>> goodBG, badBG;
  Ref<ModifierOptionElementView> view;

  bool _isUnconfirmed = false;  // of the card from the variable
};

}  // namespace gearlock
