#pragma once
#include <map>

#include "game/core/ui/BaseModel.h"

namespace engine {
class Controller;
class InputPlayer;
}  // namespace engine

namespace gearlock {

class PlayerDataVariable;

/// Who plays with what at this device. One rule: what is in nobody's hands is for whoever has nothing to play with.
///
/// In a player's hands is what they pressed last. All that they have held stays theirs, also while it is off, until
/// somebody else takes it.
///
/// | what people do | what comes of it |
/// | --- | --- |
/// | somebody plays alone | every gamepad is theirs |
/// | a gamepad goes off in somebody's hands | the notice names its player, unless a touch screen stands in for it |
/// | it comes back | its player's hero obeys it, whoever is named |
/// | it comes back, but may as well be a friend's | it is nobody's |
/// | "submit" on what is in nobody's hands | it is the named player's |
/// | "submit" on what a friend plays with, or left when they went home | nothing: it steers that friend's hero |
/// | "cancel" | the others go on without the named player, who gets the keyboard when nobody is left |
/// | later somebody tries what is in nobody's hands | the notice names all who miss a gamepad, one after the other |
///
/// The lobby seats people in its own way: see PlayerJoinController.
class PlayerDisconnectModel : public ChangeableBaseModel {
 public:
  /// The players, from 0, for whom the notice waits. It names the first.
  const List<int>& DisconnectedPlayerID() const { return _disconnectedPlayerID; }
  static List<Ref<PlayerDataVariable>> AllActivePlayerData();
  void AddDisconnectedPlayer(int playerID);
  void RemoveDisconnectedPlayer(int playerID);
  /// The first, if there is one.
  void RemoveDisconnectedPlayer();

  /// Once a frame. While the notice shows, everybody's hands stay as they were before.
  void LookAtHands();
  bool IsInHands(const Controller& controller) const;
  /// Whoever is named can have it.
  bool IsFree(const Controller& controller) const;
  /// It has just been plugged in. A lobby leaves it to whoever presses, unless a player has had nothing yet.
  void GiveNew(Controller& gamepad);
  /// Somebody presses "submit" on it while the notice shows.
  void AssignPlayerNewControl(Controller& pressed);

  /// With anything to play with, or to be asked for after the named player. In a lobby whoever presses has a seat.
  bool IsNobodyLeft() const;

  // Whom the notice is to ask for, if anybody.
  bool AskForThoseWithNothing();
  bool AskWhoTries();

 private:
  bool AskForAll(bool (InputPlayer::*lacksOne)() const);
  bool DoesAnybodyTry() const;

  List<int> _disconnectedPlayerID;
  std::map<const InputPlayer*, const Controller*> _inHands;
  bool _isLobby = false;
  const Controller* _new = nullptr;  // the gamepad that was plugged in last, until it is its player's
  float _newSince = -10;             // and when
};

}  // namespace gearlock
