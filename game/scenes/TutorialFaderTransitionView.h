#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/presentation/transitions/SceneTransitionView.h"

namespace gearlock {

/// Closes two gates over the scene change, and after it waits until a player is ready to go on, or the scene begins by
/// itself.
class TutorialFaderTransitionView : public SceneTransitionView {
  ENGINE_CLASS(TutorialFaderTransitionView, SceneTransitionView)

 public:
  void Confirm() { _isConfirmed = true; }

 private:
  Routine Transition(Trip trip) override;
  /// Between closed (0) and open (1); the result is the right gate's move.
  Tween MoveGates(float from, float to);

  Ref<Image> _leftGate, _rightGate;
  Ref<GameEvent> _continueEvent;
  Ref<SceneObject> _confirmParent;

  bool _isConfirmed = false;
};

}  // namespace gearlock
