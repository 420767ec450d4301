#include "game/scenes/VersusTransitionView.h"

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
  _mayOpen = !arrives || !Role::IsConnected();
  _isConfirmed = !arrives || Role::IsConnected();
  ShowPrompt(false);
  CloseAnimate();
  _approach = StartRoutine(Approach(trip));
  co_await While([this] { return _approach.IsRunning() || !_mayOpen; });

  OpenAnimate();
  co_await Seconds(1);
  if (!_isConfirmed) {
    ShowPrompt(true);
    co_await Until(ConfirmToContinue);
    ShowPrompt(false);
    Announce(_versusScreenContinueEvent);
  }
  trip.onComplete();
}

Routine VersusTransitionView::Approach(Trip trip) {
  co_await Seconds(3);
  co_await ChangeScene(trip);
  if (trip.IsOvertaken()) _mayOpen = _isConfirmed = true;
  PostAnimate();
  Announce(_transitionEndEvent);
}

void VersusTransitionView::CloseAnimate() { _animator->SetBool("Open", false); }

void VersusTransitionView::OpenAnimate() { _animator->SetBool("Open", true); }

void VersusTransitionView::NetworkOpenVersus() {
  if (Role::IsConnected()) _mayOpen = true;
}

void VersusTransitionView::Halt() {
  _approach.Stop();
  _mayOpen = false;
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
