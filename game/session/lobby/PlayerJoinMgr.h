#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
class TextInput;
}  // namespace engine

namespace gearlock {

class GameEvent;
class StringVariable;
class TankData;
class TankSelectionController;
class TankView;
class UIJoinMultiplayer;

/// The joining side of the menu: looks for a room, says why none took the player in, and follows the host to the
/// choice of heroes.
class PlayerJoinMgr : public Component {
  ENGINE_CLASS(PlayerJoinMgr, Component)

 public:
  static inline GameLocal<Ref<PlayerJoinMgr>> Instance;

  void OpenUIJoinMultiplayer();
  void ButtonJoinRoom();
  void ButtonJoinRandomRoom();
  /// Shows the text of an error key, or an unknown key as it is.
  void HandleGameError(const std::string& error);

  /// The host's tank has arrived at the matchmaker.
  void ToSelectionChar(const std::string& tank_idx);
  void ToSelectionMenu(int index) { tank_index = index; }

  int tank_index = 0;

 private:
  void OnStart() override;
  void OnDestroyed() override;

  Routine AllowJoiningNextFrame();
  void Join(const std::string& code);
  void ShowConsole(const std::string& text);
  Routine MoveToHeroSelection();
  void TakeHostTank(const std::string& tankId);

  Ref<UIJoinMultiplayer> uiMultiplayer;
  Ref<TextInput> inputFieldRoomCode;
  Ref<Label> textMultiplayerConsole;
  Ref<TankSelectionController> TankSelectionController_;
  Ref<TankView> tankController;
  Ref<StringVariable> variable_Mission_Current_Selected_Tank;
  Ref<GameEvent> Trigger_MainMenu_MissionSelection_CameraTransitionStart, Trigger_MainMenu_SelectPlayer_Start;
  Ref<GameEvent> Trigger_JoinMultiplayer;

  Routine _move;
  Ref<TankData> _shownTank;
};

}  // namespace gearlock
