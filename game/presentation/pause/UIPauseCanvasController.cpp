#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "game/core/Core.h"

namespace gearlock {

/// Keeps its canvas from taking input during a pause, and gives it its selection back afterwards.
class UIPauseCanvasController : public Component {
  ENGINE_CLASS(UIPauseCanvasController, Component)

  void HandleCanvas(bool isPause) {
    if (isPause)
      Freeze();
    else if (_isFrozen && !_thawing.IsRunning())
      _thawing = StartRoutine(Thaw());
  }

  void Freeze() {
    _thawing.Stop();
    if (std::exchange(_isFrozen, true)) return;
    _unpauseState = Find<CanvasGroup>()->IsInteractable();
    _lastSelectedGameobject = _unpauseState && EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
    SetUsable(false);
  }

  /// A frame later, so that the press that ended the pause counts for nothing here.
  Routine Thaw() {
    co_await NextFrame();
    _isFrozen = false;
    SetUsable(_unpauseState);
    if (_unpauseState && _lastSelectedGameobject) EventSystem::Focus(_lastSelectedGameobject);
  }

  void OnDisabled() override {
    if (std::exchange(_isFrozen, false) && !IsBeingDestroyed()) SetUsable(_unpauseState);
  }

  void SetUsable(bool isUsable) {
    Find<CanvasGroup>()->SetInteractable(isUsable);
    Find<CanvasGroup>()->SetBlocksPointer(isUsable);
  }

  bool _isFrozen = false, _unpauseState = true;
  Ref<SceneObject> _lastSelectedGameobject;
  Routine _thawing;
};

DESCRIBE(UIPauseCanvasController) {
  OPERATIONS(HandleCanvas);
  REQUIRES(CanvasGroup);
}

}  // namespace gearlock
