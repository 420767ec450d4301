/*
 * Leads the camera over the tank before play: the controller raises a start event, the view shows
 * tagged objects one after the other and zooms to the stage's size, and the controller then raises
 * an end event and switches its own object off. Invalidate takes over the camera's follow target
 * and the tour gives it back, so the model has to be bound before the tour starts.
 */
#include "game/story/tutorial/GameplayIntroController.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/VirtualCamera.h"
#include "engine/tween/Tween.h"
#include "game/core/events/GameEvent.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(GameplayIntroModel) {
  FIELDS(CurrentStageData, StartOrtoSize, TimeShowDispenser, TimeShowCanon, OrtoTransitionTime, VirtualCamera);
}

// Without a stage the tour's own size is returned, and the closing zoom then changes nothing: with
// the default it goes from 8 to 8.
float GameplayIntroModel::StageOrtoSize() const {
  const Ref<GameStageData> stage = CurrentStageData ? CurrentStageData->CurrentGameStageData() : nullptr;
  return stage ? stage->cameraOrthographicSize : StartOrtoSize;
}

DESCRIBE(GameplayIntroView) { FIELDS(_arrowSprite, _introTargetGroup); }

void GameplayIntroView::Init(Shared<GameplayIntroModel> model, Callback<void()> afterAnimation) {
  _afterAction = std::move(afterAnimation);
  Bind(model);
}

void GameplayIntroView::Invalidate() {
  if (!_introTargetGroup) _introTargetGroup = FindBelow<TargetGroup>(true);
  if (!_arrowSprite) _arrowSprite = FindBelow<SpriteRenderer>(true);
  VirtualCamera& camera = *Model()->VirtualCamera;
  // The exchange keeps the former target for the end of the tour. It should run once before the
  // tour, as a repeat would save the tour's own group instead.
  _savedTargetTransform = std::exchange(camera.follow, &_introTargetGroup->GetObject());
  camera.SetOrthographicSize(Model()->StartOrtoSize);
  BaseView::Invalidate();
}

void GameplayIntroView::StartAnimation() {
  // The model is tested first, so a call without one doesn't use up the single showing.
  if (!Model() || std::exchange(_playedAnimation, true)) return;
  Activate();
  StartRoutine(Tour());
}

Routine GameplayIntroView::Tour() {
  const Shared<GameplayIntroModel> model = Model();
  _arrowSprite->SetActive(true);
  if (const auto dispensers = SceneManager::FindAllByTag("Dispenser"); !dispensers.IsEmpty()) {
    PointAt(dispensers.First());
    co_await Seconds(model->TimeShowDispenser);
  }
  // With the default times, a dispenser and three cannons take 2 + 3 * 2 = 8 seconds, and the zoom
  // one more. Of several dispensers only the first is shown.
  for (const Ref<SceneObject>& cannon : SceneManager::FindAllByTag("Cannon")) {
    if (cannon) PointAt(cannon);
    co_await Seconds(model->TimeShowCanon);
  }
  Tween::KillAllOf(&_arrowSprite->GetObject());
  _arrowSprite->SetActive(false);
  // Given back before the zoom, so the view widens around the usual target and not around the last
  // cannon.
  model->VirtualCamera->SetFollow(_savedTargetTransform);
  co_await Tween::OrthographicSize(model->VirtualCamera, model->StageOrtoSize(), model->OrtoTransitionTime);
  _afterAction();
}

void GameplayIntroView::PointAt(const Ref<SceneObject>& place) {
  constexpr float kHeight = 4;
  _introTargetGroup->members = {{.target = place}};
  // The last arrow movement is endless and would go on pulling at the height set below. The new
  // one swings between 4 and 3, half a second each way, whatever the height of the place.
  Tween::KillAllOf(&_arrowSprite->GetObject());
  _arrowSprite->SetPosition({place->Position().x, kHeight, place->Position().z});
  Tween::PositionY(_arrowSprite, kHeight - 1, 0.5f).SetLoops(Tween::Endless, Loop::BackAndForth);
}

DESCRIBE(GameplayIntroController) {
  FIELDS(_model, _startIntroEvent, _endIntroEvent);
  OPERATIONS(StartIntroAnimation, InstantZoomout);
}

// Not at its start: a tutorial's helper is asked for the tour in the frame in which it is made.
void GameplayIntroController::OnWake() {
  _view = FindBelow<GameplayIntroView>(true);
  if (!_view || !_model) return;
  _view->Init(_model, {this, &Self::AnimationEnd});
  _view->Deactivate();
}

void GameplayIntroController::StartIntroAnimation() {
  RaiseIfSet(_startIntroEvent);
  _view->StartAnimation();
}

// Sets the size at which the tour would end, but raises no event and leaves the follow target as
// it is.
void GameplayIntroController::InstantZoomout() { _model->VirtualCamera->SetOrthographicSize(_model->StageOrtoSize()); }

void GameplayIntroController::AnimationEnd() {
  RaiseIfSet(_endIntroEvent);
  SetActive(false);
}

}  // namespace gearlock
