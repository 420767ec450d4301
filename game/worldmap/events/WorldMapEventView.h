/*
 * Gives map events their look and their arrival animation. A controller hands over the model
 * through Init and later calls Execute or DoneAnimation with a callback it waits for. The base
 * versions call back at once; subclasses play something first, and override Invalidate to hide
 * what an executed event no longer shows.
 */
#pragma once
#include "game/core/ui/BaseView.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace engine {
class Animator;
class WorldLabel;
}  // namespace engine

namespace gearlock {

/// Shows an event on the map. A client's copies have no model.
class WorldMapEventView : public View<WorldMapEventModel> {
  ENGINE_CLASS(WorldMapEventView, BaseView)

 public:
  void Init(Shared<WorldMapEventModel> model) { SetBaseModel(std::move(model)); }
  void Invalidate() override;
  /// The tank has arrived.
  virtual void Execute(Callback<void()> onComplete) { onComplete(); }
  // An override has to call onComplete, or the controller neither resets the event state nor
  // raises its animation event.
  virtual void DoneAnimation(Callback<void()> onComplete) { onComplete(); }

 protected:
  // Also false without a model, so Invalidate doesn't hide the icons of a client's copy.
  bool HasExecuted() const { return Model() && Model()->HasExecuted(); }
  /// The icons rise, fade and are hidden.
  void FlyAway(Ref<SceneObject> icons, float delay, Callback<void()> onComplete);
};

class WorldMapActionEventView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapActionEventView, WorldMapEventView)
};

class WorldMapCoinView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapCoinView, WorldMapEventView)

 public:
  void Show(int coins, Callback<void()> onComplete);
  // Plays the pick-up alone, with no callback and no message to others; Show adds both.
  void SetActionAnimator(int coins);

 private:
  void OnEnabled() override;

  Ref<Animator> _animator;
  float _animationTime = 1;  // until the tank drives on
  Ref<WorldLabel> _coinText;
  // Outlives a disabling of the view, so that OnEnabled can keep a collected coin from appearing
  // again.
  bool _isCollected = false;
};

class WorldMapQueryTriggerEventView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapQueryTriggerEventView, WorldMapEventView)

 public:
  void Invalidate() override;
  void Execute(Callback<void()> onComplete) override;

 private:
  Ref<Animator> _eventAnimator;
  Ref<SceneObject> _iconParent;
  // Used as the delay of FlyAway, whose rise adds a second: with 0.5 the callback comes after 1.5
  // seconds. Without icon movement it has no effect.
  float _animationTime = 0.5f;  // before the icon leaves
  bool _isIconMovementAnimated = true;
};

class WorldMapGiftView : public WorldMapQueryTriggerEventView {
  ENGINE_CLASS(WorldMapGiftView, WorldMapQueryTriggerEventView)

 public:
  void Execute(Callback<void()> onComplete) override;
  /// On a client.
  void SetActionAnimator() { WorldMapQueryTriggerEventView::Execute({}); }
};

/// Can't be seen until the tank runs into it.
class WorldMapHiddenTriggerEventView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapHiddenTriggerEventView, WorldMapEventView)

 public:
  void Invalidate() override;
  void Execute(Callback<void()> onComplete) override;

 private:
  Routine Reveal(Callback<void()> onComplete);

  // Their scale is driven between 0 and 1 by code, so a size set in the scene is lost.
  List<Ref<SceneObject>> _hiddenIcons;
};

class WorldMapMechanicEventView : public WorldMapEventView {
  ENGINE_CLASS(WorldMapMechanicEventView, WorldMapEventView)

 public:
  void Invalidate() override;
  void Execute(Callback<void()> onComplete) override;

 private:
  Ref<SceneObject> _mechanicIcon;
};

}  // namespace gearlock
