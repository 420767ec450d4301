#pragma once
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class GameEvent;
class ItemResourceData;

/// A notice that slides in from the side, stays a moment and slides back.
class QueuePopUpItemView : public BaseView {
  ENGINE_CLASS(QueuePopUpItemView, BaseView)

 public:
  void PlayAnimation(Callback<void()> afterFinished) { StartRoutine(IEAnimation(afterFinished)); }

 private:
  Routine IEAnimation(Callback<void()> afterFinished);

  Ref<GameEvent> onEnteringEvent, onExitingEvent;
  float _targetXAnchorPosition = 261;
};

class QueuePopUpTextView : public QueuePopUpItemView {
  ENGINE_CLASS(QueuePopUpTextView, QueuePopUpItemView)

 public:
  void Show(const std::string& text, Callback<void()> afterFinished);

 private:
  Ref<Label> _text;
};

/// A projectile before and after its upgrade.
class QueuePopUpUpgradeView : public QueuePopUpItemView {
  ENGINE_CLASS(QueuePopUpUpgradeView, QueuePopUpItemView)

 public:
  /// Finishes at once for one that has no earlier form.
  void Show(Ref<ItemResourceData> upgradedProjectile, Callback<void()> afterFinished);

 private:
  Ref<AtlasUIPicker> _previousProjectileAtlas, _afterProjectileAtlas;
};

}  // namespace gearlock
