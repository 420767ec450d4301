#pragma once
#include "game/session/lobby/PlayerJoinModel.h"

namespace gearlock {

class PlayerJoinFirstTimeView;
class UIPlayerCharacterJoin;

/// Seats the players of this device and shows the lobby. Player 1 is seated from the start; while the lobby shows
/// without a session, others join by pressing "submit" on a free controller.
/// Without a lobby panel it leaves those who are seated alone and only answers ForceAddPlayer.
class PlayerJoinController : public Component {
  ENGINE_CLASS(PlayerJoinController, Component)

 public:
  const Shared<PlayerJoinModel>& Model() const { return _model; }
  Ref<UIPlayerCharacterJoin> View() const { return _view; }

  /// With a random hero, and with the first free gamepad or with keyboard and mouse. The index counts from 0.
  void ForceAddPlayer(int playerIndex, bool isUsingController);
  void OnPlayerJoined();
  void ActivateFirstTimeView();
  void FirstPlayerJoin(int playerIndex, bool isKeyboard);
  /// With the keyboard, or with the free gamepad that was pressed last.
  void PlayerJoin(int playerIndex, bool isKeyboard);

  void SetQuitable(bool isQuitable);
  void SetVisibility(bool isVisible);

 private:
  void OnWake() override;
  void OnUpdate() override;

  Routine CloseFirstTimeView();
  void SeatFirstPlayerAlone();
  void GiveFirstPlayerControllers();
  void MoveFriendToFirstSeat();

  Ref<UIPlayerCharacterJoin> _view;
  Ref<PlayerJoinFirstTimeView> _firstTimeView;
  int _maxPlayer = 4;

  Shared<PlayerJoinModel> _model;
  bool isPlayerAdded = false;
};

}  // namespace gearlock
