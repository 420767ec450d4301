#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/expedition/ExpeditionModels.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class GameEvent;
class GameEventBool;
class SwipeTouchInputDetect;
class TankPartGainView;

/// Where the player decides how many coins an expedition gets.
class ExpeditionTransferView : public View<ExpeditionTransferModel, MenuScreen> {
  ENGINE_CLASS(ExpeditionTransferView, MenuScreen)

 public:
  void Invalidate() override;
  /// False when no coin can move.
  bool Transfer(int amount);
  void ButtonSubmit();

  Callback<void()> OnSubmit;

 private:
  void PostAwake() override;
  void OnUpdate() override;
  /// The more steps have moved something while the stick is held, the more the next one moves.
  void Step(float size);

  Ref<SceneObject> _navigation;  // the way on
  Ref<Label> _currentMoney, _investedMoney, _chanceText;
  float _delayInput = 0.1f;  // seconds between steps
  // Optional.
  Ref<GameEvent> _transferIncreasedEvent, _transferDecreasedEvent;
  Ref<GameEventBool> _transferActiveEvent;
  Ref<SwipeTouchInputDetect> _touchInputHandler;

  float _multiplier = 1, _currentDelay = 0;
};

/// How far the expedition has come.
class ExpeditionProgressView : public MenuScreen {
  ENGINE_CLASS(ExpeditionProgressView, MenuScreen)

 public:
  void Invalidate() override;

 private:
  void OnStart() override;

  Ref<Image> _progressBar;
  Ref<Label> _progressText;
  Ref<SceneObject> _claimButton, _loadingView, _finishedView;
  Ref<GameEventBool> _progressUpdateTrigger;  // optional
};

/// What the expedition has brought.
class ExpeditionClaimView : public View<ExpeditionClaimModel, MenuScreen> {
  ENGINE_CLASS(ExpeditionClaimView, MenuScreen)

 public:
  void Invalidate() override;
  void ButtonSubmit();

  Callback<void()> OnDone;

 private:
  Ref<SceneObject> _successParentGO, _failedParentGO;
  Ref<GameEvent> _openedTrigger;  // optional

  Ref<TankPartGainView> _tankPartGainView;
};

}  // namespace gearlock
