/*
 * Drives the yard's animations and reports back through callbacks when a stretch of time is over.
 * The launch runs as a routine that starts the tank's charge, waits, stops the music and then
 * calls back. AnimateTankMove and PlayOpenGateAnimation are triggered from within the animation
 * itself, so their timing lies there and not in the routine.
 */
#include "game/mainmenu/launch/HeroIntroductionView.h"

#include "engine/animation/Animator.h"
#include "engine/audio/Audio.h"
#include "engine/object/Describe.h"
#include "engine/tween/Tween.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/title/MainMenuCameraView.h"

namespace gearlock {

DESCRIBE(HeroIntroductionView) {
  FIELDS(_animator, _tankContainer, GateLeft, GateRight, _cameraMarker, _heroPicture, _animationDuration, _gateWay,
         _tankMoveChargeStart, _tankMoveChargeFinish, _tankAllyMoveEvent);
  REQUIRED(_animator, _tankContainer, GateLeft, GateRight, _heroPicture);
  OPERATIONS(AnimateTankMove, PlayOpenGateAnimation);
}

void HeroIntroductionView::OnEnabled() { MainMenuCameraView::SetFocusOnCam(_cameraMarker); }

void HeroIntroductionView::ShowHero(const Ref<NPCData>& hero) {
  // Without a hero the picture gets an empty sprite name.
  _heroPicture->ChangeSprite(hero ? hero->PortraitName() : "");
}

void HeroIntroductionView::PlayEnterAnimation(Callback<void()> onFinished) {
  Activate();
  _animator->SetBool("Shown", true);
  // The callback waits for the set duration, not for the animator, so the two have to be kept in
  // step.
  CallLater(_animationDuration, onFinished);
}

void HeroIntroductionView::SetFocusOnTank(bool isFocused) { _animator->SetBool("FocusOnTank", isFocused); }
void HeroIntroductionView::SetFocusOnPlayer(bool isFocused) { _animator->SetBool("PlayerJoining", isFocused); }

void HeroIntroductionView::PlayStartMissionAnimation(Callback<void()> onCompleted) {
  // The yard may still be closed here, as it is for guests.
  Activate();
  StartRoutine(StartMission(onCompleted));
}

Routine HeroIntroductionView::StartMission(Callback<void()> onCompleted) {
  RaiseIfSet(_tankMoveChargeStart);
  _animator->SetTrigger("StartMission");
  SetTankBool("ChargeWalk", true);
  co_await Seconds(1);
  Audio::Current().StopMusic(0.5f);
  // The wait matches the half second given to StopMusic; the callback comes 1.5 seconds after the
  // start.
  co_await Seconds(0.5f);
  onCompleted();
}

void HeroIntroductionView::AnimateTankMove() {
  // The charge ends before the walk begins, so the two flags are not set together.
  SetTankBool("ChargeWalk", false);
  SetTankBool("Walk", true);
  RaiseIfSet(_tankMoveChargeFinish);
  RaiseIfSet(_tankAllyMoveEvent, true);
}

void HeroIntroductionView::PlayOpenGateAnimation() {
  RaiseIfSet(VariableGetter::GetOpenGateTrigger());
  // With the default way of 20, the leaves move to -20 and 20 along their local x axis.
  Tween::LocalPositionX(GateLeft, -_gateWay, 0.4f);
  Tween::LocalPositionX(GateRight, _gateWay, 0.4f);
}

void HeroIntroductionView::SetTankBool(const char* name, bool value) {
  // Looked up at each call, so a tank swapped in the container is found; with no animator there,
  // nothing happens.
  if (const Ref<Animator> tank = _tankContainer->FindBelow<Animator>()) tank->SetBool(name, value);
}

}  // namespace gearlock
