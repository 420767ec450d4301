#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;

/// Offers to go on or to leave the battle while the pause flag is set. Any player's pause button toggles the flag; in a
/// session that holds up nobody but this device's hero.
/// It stands in for a full pause screen with settings.
class PauseDialog : public Component {
  ENGINE_CLASS(PauseDialog, Component)

 public:
  void Open();
  void Resume();
  void Leave();

 private:
  void OnEnabled() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void Show();

  Ref<SceneObject> _dialog;
  Ref<GameEvent> _leaveEvent;  // without a session; the end of a session leads to the menu by itself

  bool _wantsResume = false, _isLeaving = false;
};

}  // namespace gearlock
