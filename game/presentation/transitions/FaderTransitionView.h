#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "game/presentation/transitions/SceneTransitionView.h"

namespace gearlock {

/// The one full-screen fader: the usual scene change, and fades for whoever else needs the screen covered.
class FaderTransitionView : public SceneTransitionView {
  ENGINE_CLASS(FaderTransitionView, SceneTransitionView)

 public:
  static inline GameLocal<Ref<FaderTransitionView>> FaderInstance;

  // Fades begin after 0.1 s and go on while the game is paused. The latest one owns the screen; one that it
  // overtook still calls back on time. "Out" covers the screen, "in" uncovers it.
  Tween FadeOut(float duration, Callback<void()> onDone = {});
  Tween FadeIn(float duration, Callback<void()> onDone = {});
  /// A wipe; at 0 degrees it comes from above, at 90 from the left.
  Tween DirectionalFadeOut(float duration, float fadeAngle, Callback<void()> onDone = {});
  Tween DirectionalFadeIn(float duration, float fadeAngle, Callback<void()> onDone = {});

  bool IsFadedOut() const;
  /// Lifts this fader and the cutscene player's.
  void FadeInAllFaders();

 private:
  void OnWake() override;
  Routine Transition(Trip trip) override;

  Tween Fade(float from, float to, float duration, Callback<void()> onDone);
  Tween Wipe(float fadeAngle, bool uncovers, float duration, Callback<void()> onDone);
  /// Shows one of the two covers and calls `show` with the progress from 0 to 1.
  Tween Animate(Ref<Image> cover, Callback<void(float)> show, bool uncovers, float duration, Callback<void()> onDone);
  Vector2 StartPoint(float fadeAngle) const;
  void Uncover();

  Ref<Image> fader;
  Ref<Image> directionalFader;
  Ref<Image> loadingIcon;
  Ref<SceneObject> _lock;  // for the screens of the scene that is left

  int _latestFade = 0;
};

}  // namespace gearlock
