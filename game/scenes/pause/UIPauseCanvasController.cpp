/*
 * Switches the canvas group off when a pause starts and puts back what it was when the pause ends.
 * Freeze records the state and the selection, Thaw restores them, and _isFrozen pairs the two, so
 * a repeated pause or an unmatched resume changes nothing.
 */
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
    else if (_isFrozen)
      Thaw();
  }

  void Freeze() {
    // A second Freeze would store the frozen state as the old one, and the canvas would stay dead
    // after the pause.
    if (std::exchange(_isFrozen, true)) return;
    _unpauseState = Find<CanvasGroup>()->IsInteractable();
    _lastSelectedGameobject = _unpauseState && EventSystem::Current() ? EventSystem::Current()->Selected() : nullptr;
    SetUsable(false);
  }

  void Thaw() {
    _isFrozen = false;
    SetUsable(_unpauseState);
    if (_unpauseState && _lastSelectedGameobject) EventSystem::Focus(_lastSelectedGameobject);
  }

  // Only the state comes back here, not the selection.
  void OnDisabled() override {
    if (std::exchange(_isFrozen, false) && !IsBeingDestroyed()) SetUsable(_unpauseState);
  }

  void SetUsable(bool isUsable) {
    Find<CanvasGroup>()->SetInteractable(isUsable);
    Find<CanvasGroup>()->SetBlocksPointer(isUsable);
  }

  bool _isFrozen = false, _unpauseState = true;
  Ref<SceneObject> _lastSelectedGameobject;
};

DESCRIBE(UIPauseCanvasController) {
  OPERATIONS(HandleCanvas);
  REQUIRES(CanvasGroup);
}

}  // namespace gearlock
