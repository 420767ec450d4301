/*
 * Runs a transition as one routine: the gates close, the scene changes, the gates open, and a trip
 * that leads somewhere then waits for Confirm or ConfirmToContinue before it completes.
 */
#include "game/scenes/TutorialFaderTransitionView.h"

#include "engine/render/Camera.h"
#include "game/core/events/GameEvent.h"

namespace gearlock {

DESCRIBE(TutorialFaderTransitionView) {
  FIELDS(_leftGate, _rightGate, _continueEvent, _confirmParent);
  REQUIRED(_leftGate, _rightGate, _confirmParent);
  OPERATIONS(Confirm);
}

Routine TutorialFaderTransitionView::Transition(Trip trip) {
  const bool arrives = trip.LeadsSomewhere();
  _isConfirmed = !arrives;
  _confirmParent->SetActive(false);
  co_await MoveGates(1, 0);
  co_await ChangeScene(trip);
  if (arrives) co_await Until([] { return static_cast<bool>(Camera::Main()); });
  Announce(_transitionEndEvent);
  PostAnimate();
  co_await MoveGates(0, 1);
  if (!_isConfirmed) {
    _confirmParent->SetActive(true);
    co_await Until([this] { return _isConfirmed || ConfirmToContinue(); });
    Announce(_continueEvent);
  }
  trip.onComplete();
}

// Opening moves a left gate 800 wide from 0 to -800 and an equal right gate from 0 to 800. Both
// take 0.3 seconds, so awaiting the right one covers both.
Tween TutorialFaderTransitionView::MoveGates(float from, float to) {
  auto move = [=](Rectangle& gate, float side) {
    const float way = side * gate.Width();
    return Tween::AnchoredPositionX(&gate, way * to, 0.3f).SetFrom(way * from);
  };
  move(_leftGate->GetRectangle(), -1);
  return move(_rightGate->GetRectangle(), 1);
}

}  // namespace gearlock
