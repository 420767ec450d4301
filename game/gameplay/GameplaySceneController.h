#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class GameEvent;

/// Starts a battle scene in two stages: its parts set themselves up, and a frame later the countdown to play begins.
class GameplaySceneController : public BaseControllerScenebound {
  ENGINE_CLASS(GameplaySceneController, BaseControllerScenebound)

 public:
  /// Answers the initiator's end event. Does nothing in a session, where all peers start together.
  void StartFromInitiator();
  /// On every peer, once all players have spawned.
  void StartFromNetwork();
  // Each stage runs once.
  void StartScene();
  void StartGame();
  /// While it is held, by an intro for instance, the second stage does not follow the first.
  void HoldGame(bool isHeld) { _isHeld = isHeld; }

 private:
  Routine StartBothStages();
  Routine CountDown();

  Ref<GameEvent> _sceneCreatedEvent;
  Ref<GameEvent> _gameStartEvent;

  bool _sceneStarted = false;
  bool _gameStarted = false;
  bool _isHeld = false;
};

}  // namespace gearlock
