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
/// | it comes back, but may be another of its model | it is in nobody's hands |
/// | "submit" on what is in nobody's hands | it is the named player's |
/// | "submit" on what a friend plays with | nothing: the others wait |
/// | "submit" on a gamepad that a friend has left who went home | nothing: it still steers that friend's hero |
/// | "cancel" | the others go on without the named player |
/// | later somebody tries to play with what is nobody's | the notice names those who have nothing, in turn |
/// | they are none of these | it names those who make do with the keyboard |
/// | a cable makes another gamepad of somebody's, and they try it | as the old one goes off, it is in nobody's hands |
/// | whoever plays with the keyboard goes home | as the next gamepad goes off, it is in nobody's hands |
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
  /// It has just been plugged in. A lobby leaves it to friends, unless a player has nothing.
  void GiveNew(Controller& gamepad);
  /// It has gone off in this player's hands. Do they hold another one by now, that is nobody's yet?
  bool ReleaseControl(const InputPlayer& player, const Controller& lost);
  /// Somebody presses "submit" on it while the notice shows.
  void AssignPlayerNewControl(Controller& pressed);

  // Whom the notice is to ask for, if anybody.
  bool AskForThoseWithNothing();
  bool AskWhoTries();

 private:
  bool AskForAll(bool (InputPlayer::*lacksOne)() const);
  Controller* FindTried() const;

  List<int> _disconnectedPlayerID;
  std::map<const InputPlayer*, const Controller*> _inHands;
  Controller* _tried = nullptr;  // what somebody last tried to play with, though it was nobody's
  double _triedAt = 0;
};

}  // namespace gearlock
