#include "game/scenes/TutorialFaderTransitionView.h"

#include "engine/render/Camera.h"
#include "engine/scene/Activity.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"

namespace gearlock {

DESCRIBE(TutorialFaderTransitionView) {
  FIELDS(_leftGate, _rightGate, _continueEvent, _confirmParent);
  REQUIRED(_leftGate, _rightGate, _confirmParent);
  OPERATIONS(Confirm);
}

Routine TutorialFaderTransitionView::Transition(Trip trip) {
  const bool arrives = trip.LeadsSomewhere();
  _confirmParent->SetActive(false);
  co_await MoveGates(1, 0);
  co_await ChangeScene(trip);
  if (arrives) {
    _confirmParent->SetActive(true);
    co_await Until([] { return static_cast<bool>(Camera::Main()); });
    StartRoutine(HearConfirmation());
  }
  Announce(_transitionEndEvent);
  PostAnimate();
  co_await MoveGates(0, 1);
  if (arrives) {
    co_await AwaitConfirmation();
    Announce(_continueEvent);
  }
  trip.onComplete();
}

Routine TutorialFaderTransitionView::AwaitConfirmation() {
  const Ref<BoolVariable> isAsking = PauseExtension::GetIsAskedInBattleVariable();
  Activity question(*this);
  question.AtEnd([isAsking] { isAsking->SetValue(false); });
  isAsking->SetValue(true);
  co_await Until([this] { return _isConfirmed; });
}

/// Players answer as soon as they read the question, also while the gates still open.
Routine TutorialFaderTransitionView::HearConfirmation() {
  _isConfirmed = false;
  co_await Until([this] { return _isConfirmed || ConfirmToContinue(); });
  _isConfirmed = true;
}

Tween TutorialFaderTransitionView::MoveGates(float from, float to) {
  auto move = [=](Rectangle& gate, float side) {
    const float way = side * gate.Width();
    return Tween::AnchoredPositionX(&gate, way * to, 0.3f).SetFrom(way * from);
  };
  move(_leftGate->GetRectangle(), -1);
  return move(_rightGate->GetRectangle(), 1);
}

}  // namespace gearlock
