#pragma once
#include <limits>
#include <optional>

#include "game/character/control/IAnimatable.h"
#include "game/character/control/IMotionHandler.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/damage/IEnemyTarget.h"
#include "game/gameplay/grab/ItemGrabber.h"
#include "game/story/IConversationActor.h"

namespace engine {
class AnimationOverrides;
class Animator;
class CapsuleCollider;
class Label;
class NavMeshAgent;
class NetworkAnimator;
class ParticleSystem;
class Rigidbody;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class BoolVariable;
class ChannelableComponent;
class CharacterActionController;
class CharacterController;
class CharacterFSM;
class CharacterGroundView;
class CharacterParameterData;
class CharacterPosSynch;
class CharacterSet;
class CharacterSoundView;
class FSMData;
class GameCharacterVariable;
class GameEvent;
class GameEventBool;
class GrabableComponent;
class GrabableIndicator;
class GrabInteractible;
class InputController;
class IntVariable;
class PlayerDataVariable;
class Pointing;
class PointPing;
class SpriteRecolor;
class StageCheckpoint;
class Throwing;
class Weapon;

/// A player's hero. Input becomes events of the state machines (CharacterFSM), whose states run the actions here.
///
/// In a session every peer has a copy. The owner's reads the real input and tells the others through CharacterPosSynch;
/// the host decides about grabs, drops and damage.
class CharacterView : public Component,
                      public IDamageable,
                      public IDamageSource,
                      public IConversationActor,
                      public IMotionHandler,
                      public IAnimatable,
                      public IEnemyTarget,
                      public IItemGrabberOwner {
  ENGINE_CLASS(CharacterView, Component)

 public:
  /// The directions (-1, 0 or 1 for x and z) in which the hero may not go on, if there are any.
  using MovementLimitCorrection = Callback<std::optional<Vector2>()>;

  CharacterView();
  ~CharacterView() override;

  // Set-up, input and animation: CharacterView.cpp

  /// None for an unknown hero.
  static Ref<SceneObject> FindHeroTemplate(const std::string& heroId);
  void InitCharacterView(Ref<PlayerDataVariable> newPlayerData, Ref<GrabableIndicator> assignedIndicator,
                         Ref<CharacterController> controller);

  void ToggleInput(bool isActive);
  bool IsInputEnabled() const;
  void SetMixerControlled(bool isControlled);
  float GetCurrentHorizontalInput() const;
  float GetCurrentVerticalInput() const;
  bool IsPlayerInputMovement() const { return _isPlayerInputMovement; }
  bool IsPlayerIntentToMove(Vector3& dir) const;
  bool AttackInputPressed() const { return _attackInputPressed; }
  bool RotateInputPressed() const { return _rotateInputPressed; }
  bool ThrowInputHeld() const { return _throwInputHeld; }
  bool ThrowInputHeldSinceLastThrow() const { return _throwInputHeldSinceLastThrow; }
  bool GrabInputPressed() const { return _grabInputPressed; }
  bool GrabInputHeld() const { return _grabInputHeld; }
  /// On other peers' copies: what the owner presses.
  void SetRelayedInput(bool grabPressed, bool grabHeld, bool attackPressed, bool rotatePressed, Vector2 axes);
  void SetAttackInput() { _attackInputPressed = true; }
  void SetManageThrow();
  void ThrowAction() { TransitionFSM("Throw"); }
  void ManageShowInfo();

  void TransitionFSM(const std::string& eventName);
  bool IsInState(std::string_view actionState) const;
  void SetFsmMethod(const std::string& name, Callback<void()> callback);
  void ClearFsmMethod(const std::string& name);
  void SetStateFromRPC(const std::string& machineName, const std::string& stateName);
  Ref<FSMData> stateMachine() const;
  Ref<FSMData> movementStateMachine() const;

  Ref<Animator> GetValidAnimator();
  Ref<Animator> animator() { return GetValidAnimator(); }
  void SetAnimatorBool(const std::string& name, bool value) override;
  void SetAnimatorFloat(const std::string& name, float value);
  void SetAnimatorInt(const std::string& name, int value) { SetAnimatorFloat(name, static_cast<float>(value)); }
  void SetAnimatorTrigger(const std::string& name);
  void SetAnimatorLayerWeight(int layer, float weight);
  /// Makes changed parameters take effect at once.
  void UpdateAnimator();
  void OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) override;
  void LandingLayerBlendStart();
  void SetFootstepParticleActive(bool isActive);
  void ToggleVisual(bool isVisible);
  void SuspendCharacter();
  void UnsuspendCharacter() { SetEnabled(true); }
  void NeutralizeControllerRotation();

  Ref<PlayerDataVariable> playerData() const { return _playerData; }
  Ref<ItemGrabber> itemGrabber() const { return _itemGrabber; }
  const Shared<InputController>& inputController() const { return _inputController; }
  Ref<Weapon> GetWeapon() const { return _weapon; }
  Ref<CapsuleCollider> CharCollider() const { return _collider; }
  Ref<SceneObject> ThrowControlMode() const { return _throwControlMode; }
  Ref<PointPing> CurrentActivePing();
  /// Marks a place on the floor in the hero's colour, on every peer.
  void PlacePing(Vector3 place);
  Color CharacterColor() const;
  /// The same on every device, from 1. 0 until the hero has a player.
  int PlayerNumber() const;
  std::string GetID() override { return ID; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  float GetAggroDecayModifier() const { return 1; }
  /// Heroes have no mana: this raises an error.
  void RegenMana(int mana);
  /// False for the copy of a hero that another peer plays.
  bool IsOwnedHere() const;
  /// Whether this peer plays the hero and has others to tell.
  bool SendsToPeers() const { return characterPosSynch && IsOwnedHere(); }
  bool IsPaused() const;

  // Movement: CharacterViewMovement.cpp

  /// On, the agent moves the hero over the mesh; off, the body or a flight does.
  void ToggleAgentMovement(bool toggle);
  void HaltMovement();
  /// Stops the body along the floor.
  void HaltBody();
  void SetVelocity(Vector3 velocity) override;
  Vector3 GetVelocity() const;
  /// Without the parts that would take the hero out of the picture.
  void ApplyModifiedVelocity(Vector3 velocity);
  void SetAgentSpeed(Vector3 velocity);
  float GetCurrentPlayerSpeed() const;
  void SetSlipperyState(bool isSlippery) { _isOnSlipperyGround = isSlippery; }
  Vector2 GetDirection() override { return direction; }
  /// Taken as it is; the form with two axes normalises.
  void SetDirection(Vector2 newDirection) override;
  void SetDirection(float horizontal, float vertical) { SetDirection(Vector2(horizontal, vertical).Normalized()); }
  void UpdateDirectionFromInput();
  void AlignCharacterToGround();
  float GetYPointAboveGround(float height) const { return Position().y + height; }
  List<Ref<Collider>> GetColliderInFront() const;
  List<Ref<Collider>> GetColliderNearby() const;

  // Hands: CharacterViewHands.cpp

  bool IsHoldingItem() const;
  List<Ref<GrabInteractible>> GetGrabableInFront() const;
  /// Of those in front with the highest priority, the nearest.
  Ref<GrabInteractible> GetNearestGrabable() const;
  // On the host, or without a session.
  void GrabNearestItem();
  void DropItemAtPositionNetwork(Vector3 dropPosition);
  // The host's answers.
  void OnGrabResultReceived(bool isGrabSuccess);
  void DropItemFailNetwork();
  void DropItemSuccessetwork();
  /// On a client: holds what the host has put below the networked carry parent, and nothing else.
  void MatchHandsToHost();
  /// It flies to a cell nearby.
  void LoseHeldItem();
  void TryDealSlamDamageAt(Vector3 position);
  void SlamDunkTo(Vector3 targetPosition);
  void Help() { TransitionFSM("Help"); }
  void ThrowHeldItemTo(Vector3 position);
  void ExitThrow();
  void StartThrowing();
  void StopThrowing();
  void StartPointing();
  void StopPointing();

  // Health, blows and warps: CharacterViewCombat.cpp

  int maxHealth() const;
  void SetMaxHealth(int value);
  int currentHealth() const;
  /// Ignored while the player's character variable is not `Deathable`.
  void SetCurrentHealth(int value);
  bool IsDead() const { return currentHealth() < 1; }
  using IDamageable::GetKnockbacked, IDamageable::TryGetDamaged;
  /// Staggers and knocks the item away. Health falls only for a hero who is stunned by ExternalStagger.
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override;
  void GetKnockbacked(Vector3 knockSpeed, Ref<IDamageSource> attacker) override;
  bool GetHealed(int heal) override;
  void ExternalStagger();
  /// The owner decides when health falls, and tells the other copies.
  void TakeWound(int healthLeft);
  Routine Stagger();
  void Revive(bool isTimed) { Revive({}, isTimed); }
  /// A reviver gives half of their own health.
  void Revive(Ref<CharacterView> reviver, bool isTimed);

  void LightAttack();
  void HeavyAttack();
  void ExitWeaponAttacking();
  void UpdateSwingAnimation(const WeaponSwing& swing) override;
  void ExitActionAttacking() override { TransitionFSM("Sheathe"); }
  DamageSourceType GetSourceType() override;

  /// False where there is no mesh: the hero falls there.
  bool Warp(Vector3 position);
  /// A passage through a portal, as every peer sees it.
  void ShrinkAndGrow(float shrinkSeconds, float growSeconds);
  void InitialWarp(Vector3 position);

  Ref<CharacterParameterData> constants;
  Ref<CharacterActionController> CharacterActionController_;
  Ref<CharacterPosSynch> characterPosSynch;
  Ref<CharacterController> controller_;
  Ref<GameCharacterVariable> characterVariable;
  Ref<IntVariable> healthVar, maxHealthVar;
  Ref<SceneObject> visual, rotatedTransform;
  std::string ID;
  int Authority = 0;            // the owner's player id in the session
  bool SetEnabledInput = true;  // whether input may be switched on at all
  bool isInputEnabled = true;
  bool isNetworking = false;  // runs on relayed input
  bool network_char = false;
  bool isInvulnerable = false;
  float iFrameTimer = 0;      // seconds of invulnerability left after a hit
  float charReviveTimer = 0;  // seconds until a downed hero gets up unaided
  Vector2 direction{1, 0};
  /// How far two heroes may part: along x, and in depth plus height.
  Vector2 characterMaxDistance = Vector2::One() * std::numeric_limits<float>::infinity();
  MovementLimitCorrection movementLimitCorrection;

 private:
  friend class CharacterFSM;

  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  void SetCharacterVisual(const std::string& heroId, const Color& color);
  bool SendsAsHost() const;
  Ref<NetworkAnimator> SharedAnimator() const;
  void TransitionMovement(const std::string& eventName);
  void DetectInput();
  void ManageActions();
  void ManageAttack();
  void ManageRotateCarry();
  void ManageGrab();
  void ManageThrow();
  void ManagePointing();
  Routine Resize(float shrinkSeconds, float growSeconds);
  void UpdateDebugLabels();
  bool HasAnyInput() const;
  Routine IdleDance();
  void StopDancing();

  void ManageControl();
  void Accelerate(const Vector3& current);
  void ShowFacing();
  void SettleAgentVelocity();
  void UpdateCameraBound();
  void StopAlongFloor();
  bool IsInFlight() const;
  /// False when no mesh is near.
  bool ReturnToMesh();
  Routine Slide();

  void MatchStateToHands();
  Ref<GrabInteractible> ItemUnderNetworkedSlot() const;
  Routine Grab();
  Routine HandleGrabInteraction(Ref<GrabInteractible> nearestGrabable);
  Routine AwaitHost(bool CharacterView::*isWaiting);
  Routine Drop();
  bool TryDropAt(const Vector3& position);
  Routine WaitingDropAnimation(Vector3 stance);
  Routine FailDrop();
  void RotateCarry(int turn);
  void SlamDunk();
  bool TryFeedAbsorberAt(const Vector3& position);
  Routine SlamDunkRecovery();
  void SlamDunkRecoveryLanded();
  Routine Channeling();
  void CheckChannelingRelease();
  Routine ChanellingFinished(bool isFinished);
  void FinishChanneling();
  Routine CarriedCorout();

  void BlinkWhileInvulnerable();
  Routine RenewContacts();
  Routine Reviving();
  bool IsNearbyCharacterCanRevive() const;
  Routine GetUp();
  Routine KnockbackCorout(Vector2 speed);
  Routine HitStop(float seconds);
  Routine ExternalAttackCommand();
  Routine IESpawn();

  // From the template.
  Ref<CharacterFSM> _charFSM, _charFSMTemplate;
  Ref<ItemGrabber> _itemGrabber;
  Ref<CharacterSoundView> _soundView;
  Ref<CharacterSet> _playerCharacterSet;
  Ref<AnimationOverrides> animatorOverrideController;
  Ref<ParticleSystem> _footStepPS, _fixingPS;
  Ref<SpriteRenderer> characterCircle;
  Ref<SceneObject> _throwControlMode;  // while active, asks the on-screen gamepad for its throwing layout
  Ref<StageCheckpoint> currentCheckpoint;
  Ref<Label> ActiveActionStateName, HeldItemName;
  Ref<GameEvent> eventDownPressed, eventRightPressed, eventLeftPressed;
  Ref<GameEvent> eventGrabPressed, eventPunchPressed, eventDashPressed;
  bool isMoveOnItemGrabDrop = false;  // slides to a stance beside the cell while dropping

  Ref<NavMeshAgent> _agent;
  Ref<Rigidbody> _rb;
  Ref<CapsuleCollider> _collider;
  Ref<Animator> _animator;
  Ref<AnimationOverrides> _ownOverrides;  // made when the template names none
  Ref<Weapon> _weapon;
  Ref<SpriteRecolor> _recolor;
  Ref<CharacterGroundView> shadowObject;
  Ref<PlayerDataVariable> _playerData;
  Shared<InputController> _inputController;
  Ref<BoolVariable> _pauseStateVariable;
  Ref<GameEventBool> _danceTrigger;
  Ref<PointPing> _currentActivePing;
  Routine _resizing;
  Shared<Throwing> _throwingActivity;
  Shared<Pointing> _pointingActivity;

  // This frame's input.
  float horizontal_move = 0, vertical_move = 0;
  bool _isPlayerInputMovement = false;
  bool _attackInputPressed = false, _rotateInputPressed = false;
  bool _grabInputPressed = false, _grabInputHeld = false;
  bool _throwInputHeld = false, _throwInputHeldSinceLastThrow = false;

  List<Vector3> agentVelocityBuffer;  // what was asked for in this frame; the agent gets the sum
  float _movementAnimationBlend = 0;
  bool _isJustStartingToMove = false, _isSkidding = false, _isSkiddingBackward = false;
  bool _isOnSlipperyGround = false;
  bool _isStaggerStunned = false;
  int _lastHitFrame = -1;
  List<Routine> _knockbacks;  // they add up

  // A client waits for the host's answer.
  bool isWaitingForGrabResult = false, isWaitinDrop = false;
  Ref<GrabableComponent> grabableCompToGrab;

  Ref<ChannelableComponent> currentChanneledComp;
  bool SetChanelling = false;  // in a session: channelling goes on
  bool _isRepairDone = false;
  Routine _channelingEnd;
  Vector3 currentSlamDunkTarget;
};

}  // namespace gearlock
