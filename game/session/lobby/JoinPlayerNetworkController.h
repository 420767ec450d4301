#pragma once
#include "game/session/lobby/RoomNetworkHandler.h"

namespace gearlock {

class GameEvent;
class PlayerJoinController;
class PlayerJoinModel;
class UIPlayerCharacter;
class UIPlayerCharacterJoin;

/// Shows the host's decisions on this device's lobby cards. The device's own card always drives local player 0.
class JoinPlayerNetworkController : public Component {
  ENGINE_CLASS(JoinPlayerNetworkController, Component)

 public:
  static inline GameLocal<Ref<JoinPlayerNetworkController>> instance;

  Ref<UIPlayerCharacterJoin> Panel() const;
  /// 0 without a session.
  static int myNetworkID();
  Ref<UIPlayerCharacter> myCharacterView() const { return CardOf(myNetworkID()); }

  void ClientReceiveRoomData(int ticketID, const List<PlayerNetworkRoomData>& roomDataNetwork);
  void ProcessRoomDatas(const RoomData& room);
  void ResetCurrentTicketVersion() { _currentTicketVersion = 0; }
  void UpdatePlayerView(PlayerRef player, Color color);

  void SentDataCharacterChange(int id, int childIndex, int focus_id);
  // From peers. The matchmaker has made sure that `id` is the sender's.
  void SetDataCharacterChange(int id, int childIndex, int focus_id);
  /// Only redraws the card: who is ready is the room package's to say.
  void GetSelectedOkData(const std::string& data);

  // The room is closed for the countdown. The last two are the host's.
  bool ClosedRoom() const { return _closedRoom; }
  static bool IsRoomClosed() { return instance && instance->ClosedRoom(); }
  void SetClosedRoom(bool closed);
  void SetRoomClosed();
  void SetRoomOpen();
  /// On the host: whoever has no card a little later is sent out of the session.
  void CheckAllPlayerIsSign();

  /// Seats this device's player by session id instead of by the room.
  void AddPlayerNetwork();
  void UnselectPlayer(int i);

  /// The session is over. Static because the controller goes with the menu, while a run's map has to be cleared too.
  static void HostDisconnect();
  /// Leaves a pending or running session.
  void ButtonDisconnect() { LeaveSession(); }
  static void LeaveSession();
  /// Hides the lobby and leaves player 1 alone in it, with or without their hero.
  void ResetStateOnShutDown(bool clear_player);
  Routine GoToMainMenu();
  static bool IsSceneLoaded(const std::string& sceneName) { return SceneManager::IsLoaded(sceneName); }

 private:
  void OnStart() override { instance = this; }

  PlayerJoinModel& Model() const;
  List<Ref<UIPlayerCharacter>> Cards() const;
  Ref<UIPlayerCharacter> CardAt(int index) const;
  Ref<UIPlayerCharacter> CardOf(int playerId) const;
  void ClearCards();
  void BindCard(UIPlayerCharacter& card, int localPlayer);
  void ShowSeat(UIPlayerCharacter& card, const PlayerNetworkRoomData& seat);
  Routine CheckSeats();

  Ref<PlayerJoinController> PlayerJoinController_;
  Ref<GameEvent> _Trigger_Multiplayer_Tank_Selection_Back, _Trigger_Multiplayer_Mission_Selection_Back;

  bool LobbyVisible = false, LobbyOpen = false;  // the session's flags from before the room was closed
  bool _closedRoom = false;
  int _currentTicketVersion = -1;
  RoomData _shownRoom;
  Routine checkSignCoroutine;
};

}  // namespace gearlock
