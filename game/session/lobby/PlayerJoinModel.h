#pragma once
#include "game/core/ui/BaseModel.h"

namespace engine {
class Controller;
class InputPlayer;
}  // namespace engine

namespace gearlock {

class PlayerDataVariable;

/// The players seated at this device, their heroes and their controllers. Players count from 0.
class PlayerJoinModel : public ChangeableBaseModel {
 public:
  explicit PlayerJoinModel(int maxPlayer);

  int MaxPlayer() const { return _maxPlayer; }
  /// Holds every controller that no player does.
  static InputPlayer& SystemPlayer();
  static InputPlayer& GetPlayer(int index);
  static Ref<PlayerDataVariable> GetPlayerData(int index);
  static bool IsPlayerJoined(int index);
  static int PlayerCount();

  /// Without a hero. Nothing happens to a player who is seated already.
  void AddPlayer(int index);
  /// With the hero that the player had.
  void AddPlayer_multi(int index);
  void QuitPlayer(int index);
  /// Everybody gets up and puts their controllers down.
  void QuitAll();
  void SetModelDirty() { SetDirty(); }

  /// The unlocked ones. Read anew each time: some scenes unlock theirs after the lobby has woken.
  const List<std::string>& AvailableCharacter() const;
  /// Those of the seated players.
  List<std::string> UsedCharacters() const;
  /// Empty while the player is choosing, or is not seated.
  std::string CharacterOf(int playerIndex) const;
  void SetCharacter(int playerIndex, const std::string& character);
  void UnsetCharacter(int playerIndex) { SetCharacter(playerIndex, ""); }
  bool IsCharacterAvailable(int playerIndex, const std::string& characterID) const;

  /// Takes it from everybody else.
  void SetPlayerController(int playerIndex, Controller* controller);
  /// The mouse goes with it.
  void SetPlayerKeyboard(int playerIndex);
  /// For one who has the device to themselves.
  void GiveAllControllersTo(int playerIndex);
  void ReleaseControl(int playerIndex);

 private:
  int _maxPlayer;
};

}  // namespace gearlock
