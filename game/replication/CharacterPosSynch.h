#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

class CharacterActionController;
class CharacterView;

/// Keeps one hero in step on every peer: the owner tells what the hero does, the host what comes of it.
/// `master_network_id` is the player id of the sender.
class CharacterPosSynch : public NetworkBehaviour {
  ENGINE_CLASS(CharacterPosSynch, NetworkBehaviour)

 public:
  void SetSynch(Ref<CharacterView> characterView, Ref<CharacterActionController> characterActionController);
  bool IsAuthorityMine() const;

  // From the owner to the other copies.
  void RPC_CharacterFSM_SetState(int master_network_id, std::string FSMDataName, std::string FSMStateName);
  void RPCInitialWarp(int master_network_id, Vector3 position);
  void RPCWarp(int master_network_id, Vector3 targetPosition);
  void RPCSlamDunkTo(int master_network_id, Vector3 targetPosition);
  void RPCSendStagger(int master_network_id);
  void RPC_SendThrowToPosition(int master_network_id, Vector3 position);

  // From an owning client to the host.
  void RPCGrabNearestItem(int master_network_id);
  void RPCRequestDropItemAt(int master_network_id, Vector3 dropPos);
  void RPC_SendRotateRequest(int direction);

  // From the host.
  void RPCGrabNearestItemAttemptResult(int master_network_id, bool isSuccess);
  void RPCDropSuccess(int master_network_id);
  void RPCDropFail(int master_network_id);
  void RPCSendDamageFromHost(int damage);

  int Authority = 0;  // the owner's player id

 private:
  void OnUpdate() override;
  void OnNetworkTick() override;
  void RPCCommandMoveTo(Vector3 newPos);
  void RPCSetDirection(int master_network_id, float horizontal, float vertical);
  bool IsRemoteCopy() const { return CharacterView_ && !IsAuthorityMine(); }

  Ref<CharacterView> CharacterView_;
  Ref<CharacterActionController> CharacterActionController_;
  Vector3 LocalPosition;  // as last sent
  Vector2 lastCharDirection;
  int directionCounter = 0;  // ticks since the facing was sent
};

}  // namespace gearlock
