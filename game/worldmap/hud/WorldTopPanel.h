#pragma once
#include "engine/tween/Tween.h"
#include "game/core/input/InputButtons.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class QuestJournalDisplay;
class Rectangle;
}  // namespace engine

namespace gearlock {

class ProjectileIconRow;

/// A panel below the top bar that a button slides in and out. "Cancel" closes it too.
class WorldTopPanel : public BaseView {
  ENGINE_CLASS(WorldTopPanel, BaseView)

 public:
  void Activate() override;
  void Deactivate() override;
  bool IsActive() const override { return _isOpen; }
  void Toggle();

 private:
  void OnUpdate() override;
  void OnDisabled() override;

  Ref<Rectangle> _panel;
  InputButtons _button = InputButtons::UIJumpPrevious;
  float _canvasVisiblePosition = 0, _canvasHiddenPosition = 0;
  float _animationDuration = 0.2f;
  bool _isOpen = false;
  Tween _slide;
};

/// The projectiles of this run, brightest first.
class WorldAllyAmmoView : public WorldTopPanel {
  ENGINE_CLASS(WorldAllyAmmoView, WorldTopPanel)

 public:
  void Invalidate() override;

 private:
  Ref<ProjectileIconRow> _icons;
};

class WorldQuestView : public WorldTopPanel {
  ENGINE_CLASS(WorldQuestView, WorldTopPanel)

 public:
  void Invalidate() override;

 private:
  Ref<QuestJournalDisplay> _questHUD;
  Ref<SceneObject> _emptyNote;
};

}  // namespace gearlock
