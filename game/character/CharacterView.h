#pragma once
#include <limits>
#include <optional>

#include "engine/scene/Activity.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterHealth.h"
#include "game/character/IConversationActor.h"
#include "game/character/control/IAnimatable.h"
#include "game/character/control/IMotionHandler.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"
#include "game/gameplay/damage/IEnemyTarget.h"
#include "game/gameplay/grab/ItemGrabber.h"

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
  void TransitionMovement(const std::string& eventName);
  /// What the hero is doing now: it takes back what is set by it when the action machine's state is left.
  Activity& Action() const;
  bool IsInState(std::string_view actionState) const;
  /// Else an action holds the hero on the spot, and the stick steers something else.
  bool CanWalk() const;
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
  Routine IdleDance();
  void StopDancing();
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
  Ref<CharacterSoundView> SoundView() const { return _soundView; }
  Ref<SpriteRecolor> Recolor() const { return _recolor; }
  Ref<ParticleSystem> FixingEffect() const { return _fixingPS; }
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
  bool SendsAsHost() const;
  bool IsPaused() const;

  // Movement: CharacterViewMovement.cpp

  /// On, the agent moves the hero over the mesh; off, the body or a flight does.
  void ToggleAgentMovement(bool toggle);
  void HaltMovement();
  /// Stops the body along the floor.
  void HaltBody();
  void SetVelocity(Vector3 velocity) override;
  Vector3 GetVelocity() const;
  /// As far as the picture allows.
  void ApplyModifiedVelocity(Vector3 velocity);
  void SetAgentSpeed(Vector3 velocity);
  /// A knockback's part of this frame, on top of what else moves the agent.
  void AddPush(Vector3 velocity);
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

  // Hands

  CharacterHands& Hands() const { return *_hands; }
  bool IsHoldingItem() const { return _hands->IsHoldingItem(); }
  List<Ref<GrabInteractible>> GetGrabableInFront() const { return _hands->GetGrabableInFront(); }
  Ref<GrabInteractible> GetNearestGrabable() const { return _hands->GetNearestGrabable(); }
  void OnGrabResultReceived(bool isGrabSuccess) { _hands->OnGrabResultReceived(isGrabSuccess); }
  void DropItemAtPositionNetwork(Vector3 dropPosition) { _hands->DropItemAtPositionNetwork(dropPosition); }
  void DropItemFailNetwork() { _hands->DropItemFailNetwork(); }
  void DropItemSuccessetwork() { _hands->DropItemSuccessetwork(); }
  void TryDealSlamDamageAt(Vector3 position) { _hands->TryDealSlamDamageAt(position); }
  void SlamDunkTo(Vector3 targetPosition) { _hands->SlamDunkTo(targetPosition); }
  void Help() { TransitionFSM("Help"); }
  void ExitThrow();
  void StartThrowing();
  void StopThrowing();
  void StartPointing();
  void StopPointing();

  // Health

  CharacterHealth& Health() const { return *_health; }
  int maxHealth() const;
  void SetMaxHealth(int value);
  int currentHealth() const;
  /// Ignored while the player's character variable is not `Deathable`.
  void SetCurrentHealth(int value);
  bool IsDead() const { return currentHealth() < 1; }
  using IDamageable::GetKnockbacked, IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource>) override { return _health->TryGetDamaged(damage); }
  void GetKnockbacked(Vector3 knockSpeed, Ref<IDamageSource>) override { _health->GetKnockbacked(knockSpeed); }
  bool GetHealed(int heal) override;
  void ExternalStagger() { _health->ExternalStagger(); }
  void Revive(bool isTimed) { Revive({}, isTimed); }
  /// A reviver gives half of their own health.
  void Revive(Ref<CharacterView> reviver, bool isTimed) { _health->Revive(reviver, isTimed); }

  // Blows

  void LightAttack();
  void HeavyAttack();
  void ExitWeaponAttacking();
  void UpdateSwingAnimation(const WeaponSwing& swing) override;
  void ExitActionAttacking() override { TransitionFSM("Sheathe"); }
  DamageSourceType GetSourceType() override;

  // Being put in place

  /// False where there is no mesh: the hero falls there.
  bool Warp(Vector3 position);
  /// A passage through a portal, as every peer sees it.
  void ShrinkAndGrow(float shrinkSeconds, float growSeconds);
  void InitialWarp(Vector3 position);
  /// The hero drops in, and hears nothing yet.
  Routine IESpawn();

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
  Contested<bool> isInputEnabled{true, {this, [this](bool isOn) {
                                          if (!isOn) TransitionMovement("Stop");
                                        }}};
  bool isNetworking = false;  // runs on relayed input
  bool network_char = false;
  bool isMoveOnItemGrabDrop = false;  // slides to a stance beside the cell while dropping
  Vector2 direction{1, 0};
  /// How far two heroes may part: along x, and in depth plus height.
  Vector2 characterMaxDistance = Vector2::One() * std::numeric_limits<float>::infinity();
  MovementLimitCorrection movementLimitCorrection;

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  void SetCharacterVisual(const std::string& heroId, const Color& color);
  Ref<NetworkAnimator> SharedAnimator() const;
  void LeaveThingsBehind();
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
  bool IsLeftAlone() const;

  void ManageControl();
  void Accelerate(const Vector3& current);
  void KeepUp();
  void ShowFacing();
  void SettleAgentVelocity();
  void UpdateCameraBound();
  void StopAlongFloor();
  bool IsInFlight() const;
  /// False when no mesh is near.
  bool ReturnToMesh();
  Routine Slide();

  Routine HitStop(float seconds);
  Routine ExternalAttackCommand();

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
  Routine _resizing, _hitStop;
  Shared<CharacterHands> _hands;
  Shared<CharacterHealth> _health;
  Shared<Throwing> _throwingActivity;
  Shared<Pointing> _pointingActivity;

  bool _isPlayedHere = false;  // somebody holds a controller for the hero

  // This frame's input.
  float horizontal_move = 0, vertical_move = 0;
  bool _isPlayerInputMovement = false;
  bool _attackInputPressed = false, _rotateInputPressed = false;
  bool _grabInputPressed = false, _grabInputHeld = false;
  bool _throwInputHeld = false, _throwInputHeldSinceLastThrow = false;

  float _awaitedFor = 0;              // seconds that friends were held back since the last press
  List<Vector3> agentVelocityBuffer;  // what was asked for in this frame; the agent gets the sum
  Vector2 _push;                      // the part of it that is no walking
  float _movementAnimationBlend = 0;
  bool _isJustStartingToMove = false, _isSkidding = false, _isSkiddingBackward = false;
  bool _isOnSlipperyGround = false;
};

}  // namespace gearlock
