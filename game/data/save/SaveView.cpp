/*
 * Fades a label in, holds it while requests keep coming, and fades it out. Animate only refills
 * the remaining time when the routine is already running; the update counts that time down.
 */
#include "game/data/save/SaveView.h"

#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"

namespace gearlock {

DESCRIBE(SaveView) {
  FIELDS(_saveText, _animationTime);
  REQUIRED(_saveText);
  OPERATIONS(Animate);
}

// Not at the start, which comes after the first request.
void SaveView::PostAwake() {
  _saveText->SetAlpha(0);
  _saveText->SetActive(false);
}

void SaveView::OnStart() {
  if (const Ref<SceneObject> camera = SceneManager::FindByName("UI Camera"))
    Find<Canvas>()->SetCamera(camera->Find<Camera>());
  GetObject().SetLocalPosition({});
}

void SaveView::OnUpdate() {
  if (_animationTimeRemaining > 0) _animationTimeRemaining -= Time::UnscaledDelta();
}

void SaveView::Animate() {
  _animationTimeRemaining = _animationTime;
  if (!_showing.IsRunning()) _showing = StartRoutine(FadeInAndOut());
}

Routine SaveView::FadeInAndOut() {
  constexpr float fadeSeconds = 0.5f;
  _saveText->SetActive(true);
  // A request during the fade-out starts a new routine while the old tween still pulls the alpha
  // to 0, so that tween has to go first.
  _fadeTween.Kill();
  co_await Tween::Alpha(_saveText, 1, fadeSeconds).SetUnscaled();
  co_await While([this] { return _animationTimeRemaining > 0; });
  _fadeTween =
      Tween::Alpha(_saveText, 0, fadeSeconds).SetUnscaled().OnEnd({this, [this] { _saveText->SetActive(false); }});
}

}  // namespace gearlock
