#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/Label.h"
#include "game/core/ui/BaseView.h"

namespace gearlock {

/// The small text that says that the game is saving. It also runs while the game is paused.
class SaveView : public BaseView {
  ENGINE_CLASS(SaveView, BaseView)

 public:
  /// Shows it, or keeps it showing for longer.
  void Animate();

 private:
  void PostAwake() override;
  void OnStart() override;
  void OnUpdate() override;
  Routine FadeInAndOut();

  Ref<Label> _saveText;
  float _animationTime = 1;  // seconds from the last request to the fade-out

  float _animationTimeRemaining = 0;
  Tween _fadeTween;
  Routine _showing;
};

}  // namespace gearlock
