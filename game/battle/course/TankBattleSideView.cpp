/*
 * Plays the side view before and after a battle with one camera that takes its poses from three
 * others. The intro shows the enemy, pans to the ally driving in, zooms and fades; the endings cut
 * to one pose and glide to another. Each sequence turns the camera and both tanks on first, and
 * raises an event at its start and at its end if that event is set. The routines count the waits
 * themselves, because the moves are started without being awaited.
 */
#include "game/battle/course/TankBattleSideView.h"

#include "engine/render/Camera.h"
#include "engine/tween/Tween.h"
#include "game/battle/view/TankController.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/presentation/transitions/FaderTransitionView.h"

namespace gearlock {

DESCRIBE(TankSideBattleData) {
  FIELDS(ExplodingDuration, TankEnteringSceneDuration, FadeDuration, StartDelayDuration, StartCameraPanDuration,
         StartCamZoomDuration, LoseCameraZoomDuration, WinCameraPanDuration, AllyTankOutPos, AllyTankInPos,
         EnemyTankOutPos, EnemyTankInPos);
}

DESCRIBE(TankBattleSideView) {
  FIELDS(_model, allyTank, enemyTank, cam, camShowAlly, camShowEnemy, camZoomAlly);
  REQUIRED(allyTank, enemyTank, cam, camShowAlly, camShowEnemy, camZoomAlly);
  OPERATIONS(StartBattleSequence, StartEndSequence, WinBattleSequence, LoseBattleSequence);
}

void TankBattleSideView::PostAwake() {
  if (cam) cam->SetEnabled(false);
}

void TankBattleSideView::StartBattleSequence() {
  Show(true);
  StartRoutine(Intro());
}

Routine TankBattleSideView::Intro() {
  const Ref<TankSideBattleData> data = _model._data;
  allyTank->GetObject().SetLocalPosition(data->AllyTankOutPos);
  // The enemy is in place from the start, so the ally alone drives in.
  enemyTank->GetObject().SetLocalPosition(data->EnemyTankInPos);
  CutTo(*camShowEnemy);
  co_await Seconds(data->StartDelayDuration);

  RaiseIfSet(_model._startBattleSequenceStart);
  MoveCameraTo(*camShowAlly, data->StartCameraPanDuration, Ease::InOutExpo);
  co_await Seconds(data->StartCameraPanDuration);

  // As a path, which runs on every peer: nothing mirrors these two tanks.
  allyTank->MoveTank(List<Vector3>{GetObject().TransformPoint(data->AllyTankInPos)}, data->TankEnteringSceneDuration,
                     {});
  co_await Seconds(data->TankEnteringSceneDuration);

  MoveCameraTo(*camZoomAlly, data->StartCamZoomDuration, Ease::InQuad);
  // The fade covers the end of the zoom: with a zoom of 2 seconds and a fade of 0.5, it begins
  // after 1.5. FadeDuration must not be longer than the zoom.
  co_await Seconds(data->StartCamZoomDuration - data->FadeDuration);

  const Ref<FaderTransitionView> fader = *FaderTransitionView::FaderInstance;
  if (fader) {
    fader->Activate();
    co_await fader->FadeOut(data->FadeDuration);
  }
  // The view is hidden between the two fades, so the switch back to the battle isn't seen. Without
  // a fader it closes at this same point, with a plain cut.
  RaiseIfSet(_model._startBattleSequenceDone);
  Show(false);
  if (fader) fader->FadeIn(data->FadeDuration);
}

void TankBattleSideView::StartEndSequence() {
  if (_model._resultVar->Value())
    WinBattleSequence();
  else
    LoseBattleSequence();
}

void TankBattleSideView::WinBattleSequence() {
  Show(true);
  RaiseIfSet(_model._winBattleSequenceStart);
  StartRoutine(Ending(camShowAlly, camShowEnemy, _model._data->WinCameraPanDuration, _model._winBattleSequenceDone));
}

void TankBattleSideView::LoseBattleSequence() {
  Show(true);
  RaiseIfSet(_model._loseBattleSequenceStart);
  StartRoutine(Ending(camZoomAlly, camShowAlly, _model._data->LoseCameraZoomDuration, _model._loseBattleSequenceDone));
}

// The parameters are values, not references, because the routine goes on after its caller has
// returned. Unlike Intro, it leaves the view shown at the end.
Routine TankBattleSideView::Ending(Ref<Camera> from, Ref<Camera> to, float seconds, Ref<GameEvent> done) {
  enemyTank->GetObject().SetLocalPosition(_model._data->EnemyTankInPos);
  allyTank->GetObject().SetLocalPosition(_model._data->AllyTankInPos);
  CutTo(*from);
  MoveCameraTo(*to, seconds, Ease::OutSine);
  // A move of 2 seconds and an explosion of 3 put the event 5 seconds after the cut.
  co_await Seconds(seconds + _model._data->ExplodingDuration);
  RaiseIfSet(done);
}

/// The tanks are there only while they are seen, so that nobody takes them for those of the strip.
void TankBattleSideView::Show(bool isShown) {
  cam->SetEnabled(isShown);
  allyTank->SetActive(isShown);
  enemyTank->SetActive(isShown);
}

// Local positions are copied, so the pose cameras need the same parent space as cam.
void TankBattleSideView::CutTo(const Camera& pose) {
  cam->GetObject().SetLocalPosition(pose.GetObject().LocalPosition());
  cam->orthographicSize = pose.orthographicSize;
}

void TankBattleSideView::MoveCameraTo(const Camera& pose, float seconds, Ease ease) {
  Tween::LocalPosition(cam, pose.GetObject().LocalPosition(), seconds).SetEase(ease);
  Tween::OrthographicSize(cam, pose.orthographicSize, seconds).SetEase(ease);
}

}  // namespace gearlock
