/*
 * Stops and restarts game time as the shared reasons for a halt change. The controllers for pause
 * and application focus write shared variables and do not touch the time scale themselves;
 * GameTimeController follows the reasons listed by PauseExtension and sets the scale. It is kept
 * across scene loads, so it goes on following them from one scene to the next.
 */
#include "game/scenes/startup/GameTimeController.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GameTimeController) { OPERATIONS(UpdateTimeValue); }

void GameTimeController::OnWake() { SceneManager::KeepAcrossLoads(GetObject()); }

void GameTimeController::OnEnabled() {
  for (const auto& reason : PauseExtension::Reasons()) Follow(reason->OnValueChange(), {this, &Self::UpdateTimeValue});
}

void GameTimeController::UpdateTimeValue() {
  // In a session this also undoes a stop from before it: whoever joined while out of focus would stay frozen.
  const bool stops = PauseExtension::IsGameHalted();
  // Outside a session, a halt gives the scale 0 and its end gives 1.
  if (!Role::IsConnected() || _hasStoppedTime) Time::SetScale(stops ? 0 : 1);
  _hasStoppedTime = stops;
}

DESCRIBE(PauseController) { OPERATIONS(ChangePauseStateRequest); }

// A pause left over from an earlier scene ends here.
void PauseController::OnWake() { PauseExtension::GetPauseVariable()->SetValue(false); }

void PauseController::ChangePauseStateRequest() {
  const Ref<BoolVariable> pause = PauseExtension::GetPauseVariable();
  // A request flips the present state, so two in a row cancel each other out.
  pause->SetValue(!pause->Value());
}

DESCRIBE(AppFocusController) {}

void AppFocusController::OnApplicationFocus(bool hasFocus) {
  _inFocus = hasFocus;
  Publish();
}

void AppFocusController::OnApplicationPause(bool isPaused) {
  _onPause = isPaused;
  Publish();
}

// Both reports are remembered because they arrive separately: regaining focus while still paused
// gives false, and the later end of the pause gives true.
void AppFocusController::Publish() { PauseExtension::GetIsFocusVariable()->SetValue(_inFocus && !_onPause); }

}  // namespace gearlock
