/*
 * Drives a battle scene's start with coroutines. Both entry points launch one routine, which
 * raises the created event, waits a frame and then for the end of a hold, and launches the
 * countdown that ends in the start event.
 */
#include "game/gameplay/GameplaySceneController.h"

#include "game/core/events/GameEvent.h"
#include "game/data/registry/VariableGetter.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GameplaySceneController) {
  FIELDS(_sceneCreatedEvent, _gameStartEvent);
  OPERATIONS(StartFromInitiator, StartFromNetwork, StartScene, StartGame, HoldGame);
}

void GameplaySceneController::StartFromInitiator() {
  if (!Role::IsConnected()) StartRoutine(StartBothStages());
}

void GameplaySceneController::StartFromNetwork() { StartRoutine(StartBothStages()); }

Routine GameplaySceneController::StartBothStages() {
  StartScene();
  co_await NextFrame();
  // Checked only after the created event, so a hold set by one of its listeners still delays the
  // countdown.
  co_await While([this] { return _isHeld; });
  StartGame();
}

void GameplaySceneController::StartScene() {
  if (std::exchange(_sceneStarted, true)) return;
  RaiseIfSet(_sceneCreatedEvent);
}

void GameplaySceneController::StartGame() {
  // The flag is set before the countdown runs, so a call during it starts no second one.
  if (!std::exchange(_gameStarted, true)) StartRoutine(CountDown());
}

Routine GameplaySceneController::CountDown() {
  constexpr float kBeat = 0.5f;
  VariableGetter::GetGameplayStartCountdown1()->Raise();
  co_await Seconds(kBeat);
  VariableGetter::GetGameplayStartCountdown2()->Raise();
  co_await Seconds(kBeat);
  RaiseIfSet(_gameStartEvent);
}

}  // namespace gearlock
