#pragma once
#include "engine/net/Player.h"
#include "game/core/Core.h"

namespace gearlock {

/// Shows the host's decisions on this device's lobby cards.
class JoinPlayerNetworkController : public Component {
  ENGINE_CLASS(JoinPlayerNetworkController, Component)

 public:
  static inline GameLocal<Ref<JoinPlayerNetworkController>> instance;

  bool ClosedRoom() const { return _closedRoom; }
  void SetClosedRoom(bool closed);

  void UpdatePlayerView(PlayerRef player, Color color);
  // From peers. The matchmaker has made sure that `id` is the sender's and that the card is one of the room's seats.
  void SetDataCharacterChange(int id, int childIndex, int focus_id);
  void GetSelectedOkData(const std::string& data);

  /// The session is over. Static because the controller goes with the menu, while a run's map has to be cleared too.
  static void HostDisconnect();
  /// Leaves a pending or running session.
  void ButtonDisconnect() { LeaveSession(); }
  static void LeaveSession();
  void ResetStateOnShutDown(bool clear_player);

 private:
  void OnStart() override { instance = this; }

  bool _closedRoom = false;
  int _currentTicketVersion = -1;
};

}  // namespace gearlock
