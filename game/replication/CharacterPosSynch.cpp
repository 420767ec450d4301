#include "game/replication/CharacterPosSynch.h"

#include "engine/net/Describe.h"
#include "game/character/CharacterView.h"
#include "game/gameplay/grab/GrabableComponent.h"

namespace gearlock {

DESCRIBE(CharacterPosSynch) {
  REMOTE(RPC_CharacterFSM_SetState, Holder, Everyone);
  REMOTE(RPCInitialWarp, Holder, Everyone);
  REMOTE(RPCWarp, Holder, Everyone);
  REMOTE(RPCSlamDunkTo, Holder, Everyone);
  REMOTE(RPCSendStagger, Holder, Everyone);
  REMOTE(RPCSetDirection, Holder, Everyone);
  REMOTE(RPCCommandMoveTo, Holder, Everyone);
  REMOTE(RPC_SendThrowToPosition, Holder, Everyone);
  REMOTE(RPCGrabNearestItem, Holder, Host);
  REMOTE(RPCRequestDropItemAt, Holder, Host);
  REMOTE(RPC_SendRotateRequest, Holder, Host);
  REMOTE(RPCGrabNearestItemAttemptResult, Host, Everyone);
  REMOTE(RPCDropSuccess, Host, Clients);
  REMOTE(RPCDropFail, Host, Everyone);
  REMOTE(RPCSendDamageFromHost, Host, Clients);
}

namespace {
constexpr float kLeastChangeSquared = 0.001f;
constexpr int kTicksBetweenFacings = 5;
}  // namespace

void CharacterPosSynch::SetSynch(Ref<CharacterView> characterView,
                                 Ref<CharacterActionController> characterActionController) {
  CharacterView_ = characterView;
  CharacterActionController_ = characterActionController;
  characterView->characterPosSynch = this;
  Authority = InputAuthority().id;
  if (!IsAuthorityMine()) {
    characterView->isInputEnabled = false;
    characterView->isNetworking = true;
  }
  if (characterView->itemGrabber()) characterView->itemGrabber()->SetPosSync(this);
}

bool CharacterPosSynch::IsAuthorityMine() const { return HasInputAuthority(); }

void CharacterPosSynch::OnUpdate() {
  if (!CharacterView_ || !IsAuthorityMine()) return;
  const Vector3 position = CharacterView_->Position();
  if ((position - LocalPosition).LengthSquared() > kLeastChangeSquared) RPCCommandMoveTo(LocalPosition = position);
}

void CharacterPosSynch::OnNetworkTick() {
  if (!CharacterView_ || !IsAuthorityMine()) return;
  const Vector2 facing = CharacterView_->direction;
  if ((facing - lastCharDirection).LengthSquared() > kLeastChangeSquared || directionCounter >= kTicksBetweenFacings) {
    RPCSetDirection(Authority, facing.x, facing.y);
    directionCounter = 0;
  }
  ++directionCounter;
  lastCharDirection = facing;
}

// From the owner to the other copies.

void CharacterPosSynch::RPCCommandMoveTo(Vector3 newPos) {
  REMOTE_CALL(RPCCommandMoveTo, newPos);
  if (IsRemoteCopy()) CharacterView_->SetPosition(newPos);
}

void CharacterPosSynch::RPC_CharacterFSM_SetState(int master_network_id, std::string FSMDataName,
                                                  std::string FSMStateName) {
  REMOTE_CALL(RPC_CharacterFSM_SetState, master_network_id, FSMDataName, FSMStateName);
  if (IsRemoteCopy()) CharacterView_->SetStateFromRPC(FSMDataName, FSMStateName);
}

void CharacterPosSynch::RPCInitialWarp(int master_network_id, Vector3 position) {
  REMOTE_CALL(RPCInitialWarp, master_network_id, position);
  if (IsRemoteCopy()) CharacterView_->InitialWarp(position);
}

void CharacterPosSynch::RPCWarp(int master_network_id, Vector3 targetPosition) {
  REMOTE_CALL(RPCWarp, master_network_id, targetPosition);
  if (IsRemoteCopy()) CharacterView_->Warp(targetPosition);
}

void CharacterPosSynch::RPCSlamDunkTo(int master_network_id, Vector3 targetPosition) {
  REMOTE_CALL(RPCSlamDunkTo, master_network_id, targetPosition);
  if (IsRemoteCopy()) CharacterView_->SlamDunkTo(targetPosition);
}

void CharacterPosSynch::RPCSendStagger(int master_network_id) {
  REMOTE_CALL(RPCSendStagger, master_network_id);
  if (IsRemoteCopy()) CharacterView_->StartRoutine(CharacterView_->Stagger());
}

void CharacterPosSynch::RPCSetDirection(int master_network_id, float horizontal, float vertical) {
  REMOTE_CALL(RPCSetDirection, master_network_id, horizontal, vertical);
  if (IsRemoteCopy()) CharacterView_->SetDirection(horizontal, vertical);
}

void CharacterPosSynch::RPC_SendThrowToPosition(int master_network_id, Vector3 position) {
  REMOTE_CALL(RPC_SendThrowToPosition, master_network_id, position);
  if (CharacterView_) CharacterView_->itemGrabber()->ThrowToPosition(position);
}

// From an owning client to the host.

void CharacterPosSynch::RPCGrabNearestItem(int master_network_id) {
  REMOTE_CALL(RPCGrabNearestItem, master_network_id);
  if (IsRemoteCopy()) CharacterView_->GrabNearestItem();
}

void CharacterPosSynch::RPCRequestDropItemAt(int master_network_id, Vector3 dropPos) {
  REMOTE_CALL(RPCRequestDropItemAt, master_network_id, dropPos);
  if (IsRemoteCopy()) CharacterView_->DropItemAtPositionNetwork(dropPos);
}

void CharacterPosSynch::RPC_SendRotateRequest(int direction) {
  REMOTE_CALL(RPC_SendRotateRequest, direction);
  if (CharacterView_) CharacterView_->itemGrabber()->RotateCarriedObject(direction);
}

// From the host.

void CharacterPosSynch::RPCGrabNearestItemAttemptResult(int master_network_id, bool isSuccess) {
  REMOTE_CALL(RPCGrabNearestItemAttemptResult, master_network_id, isSuccess);
  if (CharacterView_) CharacterView_->OnGrabResultReceived(isSuccess);
}

void CharacterPosSynch::RPCDropSuccess(int master_network_id) {
  REMOTE_CALL(RPCDropSuccess, master_network_id);
  if (CharacterView_) CharacterView_->DropItemSuccessetwork();
}

void CharacterPosSynch::RPCDropFail(int master_network_id) {
  REMOTE_CALL(RPCDropFail, master_network_id);
  if (CharacterView_) CharacterView_->DropItemFailNetwork();
}

void CharacterPosSynch::RPCSendDamageFromHost(int damage) {
  REMOTE_CALL(RPCSendDamageFromHost, damage);
  if (CharacterView_) CharacterView_->TryGetDamaged(damage);
}

}  // namespace gearlock
