/*
 * Runs a scene change behind an animated screen that closes, waits for the load and opens again.
 * An offline arrival then asks for confirmation before it completes the trip. A connected arrival
 * stays shut until NetworkOpenVersus is called, which may happen before or after the load ends.
 */
#include "game/core/scenes/VersusTransitionView.h"

#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(VersusTransitionView) {
  FIELDS(_animator, _versusScreenContinueEvent, Confirmation_Panel);
  OPERATIONS(CloseAnimate, OpenAnimate, NetworkOpenVersus, SkipConfirmation);
}

Routine VersusTransitionView::Transition(Trip trip) {
  const bool arrives = trip.LeadsSomewhere();
  const bool waitsForHost = arrives && Role::IsConnected();
  // Kept in a member because Release, not this routine, completes a connected arrival.
  if (waitsForHost) _onNetworkTransitionComplete = trip.onComplete;
  _isLoading = true;
  // Reset before the first wait, so that what is set during the load is still there to be read
  // after it.
  _opensOnArrival = _isConfirmed = false;
  ShowPrompt(false);
  CloseAnimate();
  co_await Seconds(3);
  co_await ChangeScene(trip);
  _isLoading = false;

  if (!waitsForHost) OpenAnimate();
  PostAnimate();
  Announce(_transitionEndEvent);
  if (waitsForHost) {
    // The call to open came during the load and was only noted, so it is acted on now.
    if (_opensOnArrival) Release();
    co_return;
  }
  co_await Seconds(1);
  if (arrives && !_isConfirmed) {
    ShowPrompt(true);
    co_await Until(ConfirmToContinue);
    ShowPrompt(false);
    Announce(_versusScreenContinueEvent);
  }
  trip.onComplete();
}

void VersusTransitionView::CloseAnimate() { _animator->SetBool("Open", false); }

void VersusTransitionView::OpenAnimate() { _animator->SetBool("Open", true); }

void VersusTransitionView::NetworkOpenVersus() {
  if (!Role::IsConnected()) return;
  if (_isLoading)
    _opensOnArrival = true;
  else
    Release();
}

void VersusTransitionView::Halt() {
  // Only a connected arrival that is still pending is stopped; an offline trip runs on.
  if (!_onNetworkTransitionComplete) return;
  StopAllRoutines();
  _isLoading = false;
}

void VersusTransitionView::Release() {
  OpenAnimate();
  ShowPrompt(false);
  // The member is emptied before the callback runs, so a transition started from within it can
  // store its own.
  std::exchange(_onNetworkTransitionComplete, {})();
}

void VersusTransitionView::ShowPrompt(bool isShown) { Confirmation_Panel->Find<Canvas>()->SetEnabled(isShown); }

DESCRIBE(VersusTransitionAnimatorListener) {
  FIELDS(_openEvent, _closeEvent);
  OPERATIONS(OnClose);
  description.Operation("OnStart", &Self::OnScreenStart);  // in code that name is the engine's hook
}

void VersusTransitionAnimatorListener::OnScreenStart() {
  (_closeEvent ? _closeEvent : VariableGetter::GetCloseGateTrigger())->Raise();
}

void VersusTransitionAnimatorListener::OnClose() {
  (_openEvent ? _openEvent : VariableGetter::GetOpenGateTrigger())->Raise();
}

}  // namespace gearlock
