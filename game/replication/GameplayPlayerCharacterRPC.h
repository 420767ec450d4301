#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"
#include "game/tank/scrap/CraftingQueues.h"

namespace gearlock {

class CharacterController;
class GameEvent;
class ProjectileBlueprintController;

/// Binds each player's objects on every peer, and tells the clients small things of the battle. The host calls.
class GameplayPlayerCharacterRPC : public NetworkBehaviour {
  ENGINE_CLASS(GameplayPlayerCharacterRPC, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<GameplayPlayerCharacterRPC>> instance;

  // On every peer, in this order; `network_id` is the owner's player id in the session.
  void RPCSpawnIndicatorsAction(int network_id);
  void RPCSpawnControlAction(int network_id, std::string Playerdata);
  void RPCSpawnHealthUI(int currentPlayerId, int network_id);
  void RPCSpawnOnboardingUI(int currentPlayerId, int network_id);

  // On the clients.
  void RPCSetBlueprintDataToClient(std::string projectileID);
  void Rpc_BroadcastBlueprintSuccess(bool Success);
  void Rpc_BroadcastPlayMusic(std::string id, bool isMusic);

 private:
  void OnSpawned() override { instance = this; }
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnQueuesChanged() { _hasQueuesChanged = true; }
  Ref<ProjectileBlueprintController> Blueprints();
  /// The player is not bound here yet, and all that it takes has arrived.
  bool CanBind(int network_id) const;

  Ref<GameEvent> eventMakeBlueprintSuccess, eventMakeBlueprintFail;

  Replicated<Map<int, std::string>> _records;  // of the players whom the host has bound, by network id
  Map<int, Ref<CharacterController>> _bound;   // on this peer; a newcomer may get the id of one who has left

  Replicated<CraftingQueues> _queues;
  bool _hasQueuesChanged = true;
  Ref<ProjectileBlueprintController> projectileBlueprintController;
};

}  // namespace gearlock
