#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Stops time while the game is paused, out of focus or short of a controller; never in a session, where others play
/// on.
class GameTimeController : public Component {
  ENGINE_CLASS(GameTimeController, Component)

 public:
  void UpdateTimeValue();

 private:
  void OnWake() override;
  void OnEnabled() override;

  bool _hasStoppedTime = false;
};

/// Keeps the pause variable. Its scene begins unpaused.
class PauseController : public Component {
  ENGINE_CLASS(PauseController, Component)

 public:
  void ChangePauseStateRequest();

 private:
  void OnWake() override;
};

/// Keeps the focus variable: true while the application has the focus and is not suspended.
class AppFocusController : public Component {
  ENGINE_CLASS(AppFocusController, Component)

  void OnWake() override { Publish(); }
  void OnApplicationFocus(bool hasFocus) override;
  void OnApplicationPause(bool isPaused) override;
  void Publish();

  bool _inFocus = true;
  bool _onPause = false;
};

}  // namespace gearlock
