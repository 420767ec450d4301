#pragma once
#include <array>
#include <optional>

#include "engine/net/Allowance.h"
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"
#include "game/replication/PlayerInput.h"

namespace engine {
class Animator;
}

namespace gearlock {

class CharacterActionController;
class CharacterView;
class GrabableComponent;
class GridVisualTester;

/// Keeps one hero in step on every peer: the owner tells what the hero does, the host what comes of it.
/// `master_network_id` is the player id of the sender. Whether he may call is decided by who really sent it.
class CharacterPosSynch : public NetworkBehaviour {
  ENGINE_CLASS(CharacterPosSynch, NetworkBehaviour)

 public:
  /// The parameters of a hero's animator, by their names.
  struct NetworkAnimatorState {
    bool isRunning{}, isCarry{}, isCombat{}, isAirborne{};
    float xDirAbs{}, zDir{}, xSpeed{}, ySpeed{}, zSpeed{};
    bool isDamaged{}, isAttackBlocked{}, isHelpingHand{}, isDead{}, isHelpingHandThrow{}, isTacle{}, isDodge{},
        isStomping{}, isThrow{}, isSkillReady{}, isCastSkill{}, isAttack{}, isGrabbing{}, isGrabGetItem{},
        isGroundMovement{}, isSkidding{}, isSkiddingBackward{}, isJustStartMove{}, forceDirFront{}, forceDirFrontSide{},
        forceDirTwoWay{}, isCarried{};
    float walkBlend{};
    bool csAction{}, csActionLoop{}, dropItem{}, dropItemFail{}, isSpawn{};
    int danceId{};
    bool isChanneling{}, channelingComplete{}, slamDunk{}, slamDunkRecovery{}, slamDunkFailed{}, Combo{}, carryRotate{};
    ENGINE_STRUCT(NetworkAnimatorState, isRunning, isCarry, isCombat, isAirborne, xDirAbs, zDir, xSpeed, ySpeed, zSpeed,
                  isDamaged, isAttackBlocked, isHelpingHand, isDead, isHelpingHandThrow, isTacle, isDodge, isStomping,
                  isThrow, isSkillReady, isCastSkill, isAttack, isGrabbing, isGrabGetItem, isGroundMovement, isSkidding,
                  isSkiddingBackward, isJustStartMove, forceDirFront, forceDirFrontSide, forceDirTwoWay, isCarried,
                  walkBlend, csAction, csActionLoop, dropItem, dropItemFail, isSpawn, danceId, isChanneling,
                  channelingComplete, slamDunk, slamDunkRecovery, slamDunkFailed, Combo, carryRotate)
  };

  void SetSynch(Ref<CharacterView> characterView, Ref<CharacterActionController> characterActionController);
  bool isSynch() const { return static_cast<bool>(CharacterView_); }
  bool IsAuthorityMine() const { return HasInputAuthority(); }
  /// The owner tells place and facing now, ahead of a request that depends on them.
  void SendPose();
  /// Where a copy has stood at the last ticks.
  const std::array<Vector3, 4>& LatestPlaces() const { return _latestPlaces; }
  /// The host gives every peer the parameters of its own copy's animator.
  void GetAnimatorStates();

  // From the owner to the other copies.
  void RPCCommandMoveTo(Vector3 newPos);
  void RPCSetDirection(int master_network_id, float horizontal, float vertical);
  void RPCUpdateCharacterViewInput(PlayerInput input, int master_network_id, float horizontal_move,
                                   float vertical_move);
  void RPC_CharacterFSM_SetState(int master_network_id, std::string FSMDataName, std::string FSMStateName);
  void RPCInitialWarp(int master_network_id, Vector3 position);
  void RPCWarp(int master_network_id, Vector3 targetPosition);
  void RPCShrinkAndGrow(int master_network_id, float shrinkSeconds, float growSeconds);
  void RPCSlamDunkTo(int master_network_id, Vector3 targetPosition);
  void RPCPlacePing(int master_network_id, Vector3 place);
  void RPCSendStagger(int master_network_id);
  void RPCSendWound(int healthLeft);
  void RPC_SendThrowToPosition(int master_network_id, Vector3 position);

  // What heroes keep to themselves so far.
  void RPCUpdateGridPositionl(int master_network_id, Vector3 position);
  void RPCEnableThrowIndicator(int master_network_id, int enabled);
  void RPC_RequestThrow(int master_network_id);
  void RPCManageThrow(int master_network_id);
  void RPCStartPointing(int master_network_id);
  void RPCStopPointing(int master_network_id);
  void RPCStartThrowing(int master_network_id);
  void RPCStopThrowing(int master_network_id);
  void RPCSetThrowIndicator(int master_network_id, Vector3 initialPosition, Vector3 targetPosition);
  void RPCThrowItem(int master_network_id, Vector3 targetPosition);

  /// From a copy that has appeared late to the owner.
  void RPCRequestCatchUp();

  // From an owning client to the host.
  void RPCGrabNearestItem(int master_network_id, Ref<GrabableComponent> item);
  void RPCRequestDropItemAt(int master_network_id, Vector3 dropPos);
  void RPC_SendRotateRequest(int direction);

  // From the host.
  void RPCGrabNearestItemAttemptResult(int master_network_id, bool isSuccess);
  void RPCDropSuccess(int master_network_id);
  void RPCDropFail(int master_network_id);
  void RPCSendDamageFromHost(int damage);
  void RPCSendKnockbackFromHost(Vector3 speed);
  void RPCSetVelocity(int master_network_id, Vector3 targetVelocity);
  void RPCApplyAnimatorStates(NetworkAnimatorState state);

  int Authority = 0;  // the owner's player id
  Replicated<PlayerInput> CurrentInput;
  Replicated<NetworkAnimatorState> State;

 private:
  void OnUpdate() override;
  void OnNetworkTick() override;

  void SendMovement();
  void SendFacing();
  void SendInput();
  void FollowOwner();
  void RenewFacing();
  void NotePlace(const Vector3& place);
  void SendCatchUp();
  void RPCCatchUp(Vector3 position, std::string actionState, std::string movementState, NetworkAnimatorState looks);
  NetworkAnimatorState ReadAnimator() const;
  void WriteAnimator(NetworkAnimatorState state);

  bool IsShown() const;
  bool IsRemoteCopy() const { return isSynch() && !IsAuthorityMine(); }
  bool IsRemoteCopyOf(int master_network_id) const { return IsRemoteCopy() && master_network_id == Authority; }
  /// None unless this is a remote copy that has one.
  Ref<GridVisualTester> RemoteCursor(int master_network_id) const;

  Ref<CharacterView> CharacterView_;
  Ref<CharacterActionController> CharacterActionController_;
  Ref<Animator> animator;  // the hero's own when unset

  Vector3 NetworkPosition;  // as the owner last told it
  Vector2 lastCharDirection;
  int directionCounter = 0;  // ticks since the facing was sent or renewed

  // What the owner told last holds until he tells something else: a hero at rest costs no bytes.
  std::optional<Vector2> _toldFacing;
  std::optional<std::pair<PlayerInput, Vector2>> _toldInput;
  bool _owesCatchUp = false;
  bool _isTickFrame = false;

  // On the other copies.
  engine::Allowance _deeds{8, 16};  // hands manage five a second
  std::array<Vector3, 4> _latestPlaces;
  size_t _ticksSeen = 0;
  bool _knowsPlace = false;
  bool _hasAskedToCatchUp = false, _hasCaughtUp = false;
};

}  // namespace gearlock
