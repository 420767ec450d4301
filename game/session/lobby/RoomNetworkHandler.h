#pragma once
#include "engine/net/Allowance.h"
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// One seat of the room. An unused entry of a package is all zero.
struct PlayerNetworkRoomData {
  int playerID = 0;
  int viewID = 0;  // the card, from 0
  PlayerRef playerRef;
  int characterID = 0;  // place in the lobby's list of heroes
  bool isReady = false;
  ENGINE_STRUCT(PlayerNetworkRoomData, playerID, viewID, playerRef, characterID, isReady)
};

/// By player id, in order of joining.
using RoomData = Map<int, PlayerNetworkRoomData>;

/// The host's authority over the lobby: who sits where, with which hero, and who is ready. Clients only ask; after
/// every change the whole room goes to every peer as a numbered package.
class RoomNetworkHandler : public NetworkBehaviour {
  ENGINE_CLASS(RoomNetworkHandler, NetworkBehaviour)

 public:
  static constexpr int kPackageEntries = 4;

  /// Set while it is spawned.
  static inline GameLocal<Ref<RoomNetworkHandler>> Instance;

  // Host.
  /// Takes a hero out of those that are left; 0 when there is none.
  int GetRandomAvailableCharacter();
  void ProcessPlayerJoin(PlayerRef player, int selectedChar);
  void ProcessPlayerLeft(PlayerRef player);
  void ProcessReadyStatusChange(PlayerRef source, bool ready);
  void CanProcessRoomData(bool enabled) { canProcessData = enabled; }
  const RoomData& Room() const { return _currentRoomDatas; }
  /// Out of the session, and out of a public one for good.
  void SendAway(PlayerRef player);

  void RPC_NotifyRoomIsClosed(bool closed);
  void RPC_StartCountdown(bool isStart);
  void RPC_SendRoomDataPackage(int version, const List<PlayerNetworkRoomData>& roomData);
  /// Counts for the player who calls, and only when `source` is that player.
  void RPC_RequestReadyStatus(PlayerRef source, bool ready);
  void RPC_NotifyShutdownFromHost(int player_id);

 private:
  void OnSpawned() override;
  void OnDespawned() override { TerminateNetwork(); }
  void OnDisabled() override { TerminateNetwork(); }
  void OnNetworkTick() override;

  /// What a player has asked for, which the others are shown a little later if it changes without end.
  struct Readiness {
    bool isWanted = false;
    Allowance changes{0.5, 6};
  };

  void UpdateReadiness();
  bool Seat(PlayerRef player, int selectedChar);
  int GetAvailableViewSlot() const;
  void ReturnCharacter(int character);
  int VersionTicket() { return ++currentMaxVersion; }
  void SendLatestUpdatedData();
  void TerminateNetwork();
  void ProcessingDataClosed();

  List<int> _characterChoices{0, 1, 2, 3};

  List<int> _availableCharacters;
  int currentMaxVersion = 0;
  bool canProcessData = false;
  bool _owesPackage = false;
  RoomData _currentRoomDatas;
  Map<int, Readiness> _readiness;  // by player id
};

}  // namespace gearlock
