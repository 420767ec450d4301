/*
 * Covers the screen either by fading one image or by moving another across it, and runs scene
 * changes behind the first. The public fades pass through Fade or Wipe into Animate, which turns
 * both into a tween from 0 to 1. They share the counter _latestFade, by which a newer fade takes
 * the screen from an older one. Transition strings a fade out, the base class's ChangeScene and a
 * fade in together, and reports its end through the trip's callback.
 */
#include "game/presentation/transitions/FaderTransitionView.h"

#include "engine/scene/Activity.h"
#include "engine/ui/Canvas.h"
#include "game/story/cutscene/CutscenePlayer.h"

namespace gearlock {

DESCRIBE(FaderTransitionView) {
  FIELDS(fader, directionalFader, loadingIcon, _lock);
  OPERATIONS(FadeInAllFaders);
}

namespace {

void Show(const Ref<Image>& image, bool isShown) {
  if (image) image->SetActive(isShown);
}

}  // namespace

void FaderTransitionView::OnWake() {
  // The first view to wake stays the instance; a later one destroys itself before it sets anything
  // up.
  if (FaderInstance) return Destroy(&GetObject());
  FaderInstance = this;
  if (!fader) fader = FindBelow<Image>(true);
  SceneTransitionView::OnWake();
}

Routine FaderTransitionView::Transition(Trip trip) {
  constexpr float kFadeTime = 0.3f;
  Activity leaving(*this);
  if (_lock) leaving.Switch(_lock, &SceneObject::SetActive, true);
  co_await FadeOut(kFadeTime);
  Show(loadingIcon, true);
  // This also returns when no scene was changed, so the steps below lift the cover in that case
  // too.
  co_await ChangeScene(trip);
  leaving.End();
  Announce(_transitionEndEvent);
  PostAnimate();
  Show(loadingIcon, false);
  co_await FadeIn(kFadeTime);
  Uncover();  // the fade may have been killed half way
  // Has to come last: Begin has wrapped this callback so that it ends the transition and
  // deactivates the view.
  trip.onComplete();
}

Tween FaderTransitionView::FadeOut(float duration, Callback<void()> onDone) { return Fade(0, 1, duration, onDone); }

Tween FaderTransitionView::FadeIn(float duration, Callback<void()> onDone) { return Fade(1, 0, duration, onDone); }

Tween FaderTransitionView::DirectionalFadeOut(float duration, float fadeAngle, Callback<void()> onDone) {
  return Wipe(fadeAngle, false, duration, onDone);
}

Tween FaderTransitionView::DirectionalFadeIn(float duration, float fadeAngle, Callback<void()> onDone) {
  return Wipe(fadeAngle, true, duration, onDone);
}

bool FaderTransitionView::IsFadedOut() const {
  // A half finished fade counts too. The wipe is judged by its image being active, since Wipe sets
  // the fader's own alpha to 0.
  return fader->GetAlpha() > 0 || (directionalFader && directionalFader->GetObject().IsActiveInHierarchy());
}

void FaderTransitionView::FadeInAllFaders() {
  constexpr float kDuration = 0.2f;
  // Starts from the present alpha, so that a half finished fade doesn't jump. The delay and the
  // unscaled time that Animate sets are taken back for this one.
  if (fader->GetAlpha() > 0) Fade(fader->GetAlpha(), 0, kDuration, {}).SetDelay(0).SetUnscaled(false);
  if (CutscenePlayer::instance) CutscenePlayer::instance->FadeIn(kDuration);
}

Tween FaderTransitionView::Fade(float from, float to, float duration, Callback<void()> onDone) {
  auto show = [=, this](float progress) { fader->SetAlpha(from + (to - from) * progress); };
  return Animate(fader, show, to == 0, duration, onDone);
}

Tween FaderTransitionView::Wipe(float fadeAngle, bool uncovers, float duration, Callback<void()> onDone) {
  fader->SetAlpha(0);
  // Only the fader's colour is taken over; its alpha has just been set to 0.
  directionalFader->SetColor(fader->GetColor().WithAlpha(1));
  directionalFader->GetObject().SetLocalEulerAngles({0, 0, fadeAngle + (uncovers ? 180 : 0)});
  auto show = [this, start = StartPoint(fadeAngle)](float progress) {
    // Runs from the start point through the centre to the opposite side: a start of y = 540 gives
    // 540 at progress 0, 0 at 0.5 and -540 at 1.
    directionalFader->GetRectangle().SetAnchoredPosition(start * (1 - 2 * progress));
  };
  return Animate(directionalFader, show, uncovers, duration, onDone);
}

Tween FaderTransitionView::Animate(Ref<Image> cover, Callback<void(float)> show, bool uncovers, float duration,
                                   Callback<void()> onDone) {
  constexpr float kDelay = 0.1f;
  // Each fade keeps its own number. Once a newer one has raised the counter, the steps of the
  // older no longer draw, and its end calls back without uncovering.
  const int fade = ++_latestFade;
  Activate();
  Show(fader, cover == fader);
  Show(directionalFader, cover == directionalFader);
  // Draws the first state at once, as the tween waits for its delay before it calls step.
  show(0);
  auto step = [=, this](float progress) {
    if (fade == _latestFade) show(progress);
  };
  auto end = [=, this] {
    if (fade == _latestFade && uncovers) Uncover();
    onDone();
  };
  return Tween::To(this, [] { return 0.0f; }, step, 1, duration).SetDelay(kDelay).SetUnscaled().OnEnd(end);
}

Vector2 FaderTransitionView::StartPoint(float fadeAngle) const {
  constexpr float kTolerance = 10;
  // The screen's edges and corners in steps of 45 degrees; every other angle takes the last.
  static const Vector2 kSides[] = {{0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}, {1, 0}, {1, 1}};
  // Brings other angles into one turn: -90 becomes 270, and 450 becomes 90.
  if (fadeAngle < -0.01f || fadeAngle > 360) fadeAngle -= 360 * std::floor(fadeAngle / 360);
  // An angle of 95 is within 10 degrees of 90 and stops at side 2, the left edge; on a screen 1920
  // wide that gives (-960, 0).
  int side = 0;
  while (side < 7 && !(std::abs(fadeAngle - 45.0f * side) <= kTolerance)) ++side;
  // A screen of another shape than the reference shows more than that size, and all of it has to be covered.
  const Vector2 screen = Max(FindBelow<CanvasScaler>(true)->referenceSize, fader->GetRectangle().Size());
  return {kSides[side].x * screen.x / 2, kSides[side].y * screen.y / 2};
}

void FaderTransitionView::Uncover() {
  fader->SetAlpha(0);
  Show(fader, false);
  Show(directionalFader, false);
  // During a transition the view stays active, and the callback made in Begin deactivates it.
  if (!IsOnTransition()) Deactivate();
}

}  // namespace gearlock
