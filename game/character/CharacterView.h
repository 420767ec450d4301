#pragma once
#include "engine/scene/Activity.h"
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
class ParticleSystem;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class CharacterActionController;
class CharacterAim;
class CharacterAnimation;
class CharacterController;
class CharacterFSM;
class CharacterGroundView;
class CharacterHands;
class CharacterHealth;
class CharacterInput;
class CharacterMovement;
class CharacterParameterData;
class CharacterPosSynch;
class CharacterSet;
class CharacterSoundView;
class FSMData;
class GameCharacterVariable;
class GameEvent;
class GrabableIndicator;
class GrabInteractible;
class InputController;
class IntVariable;
class PlayerDataVariable;
class PointPing;
class SpriteRecolor;
class StageCheckpoint;
class Weapon;

/// A player's hero. Input becomes events of the state machines (CharacterFSM), whose states run what the hero's parts
/// can do. Each part has a class of its own.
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
  CharacterView();
  ~CharacterView() override;

  /// None for an unknown hero.
  static Ref<SceneObject> FindHeroTemplate(const std::string& heroId);
  void InitCharacterView(Ref<PlayerDataVariable> newPlayerData, Ref<GrabableIndicator> assignedIndicator,
                         Ref<CharacterController> controller);

  // Parts.
  CharacterInput& Input() const { return *_input; }
  CharacterMovement& Movement() const { return *_movement; }
  CharacterAnimation& Animation() const { return *_animation; }
  CharacterHands& Hands() const { return *_hands; }
  CharacterAim& Aim() const { return *_aim; }
  CharacterHealth& Health() const { return *_health; }

  // States.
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
  void Help() { TransitionFSM("Help"); }

  // Control.
  void ToggleInput(bool isActive);
  bool IsInputEnabled() const;
  void SetMixerControlled(bool isControlled);
  void ManageShowInfo();
  bool IsPaused() const;
  /// False for the copy of a hero that another peer plays.
  bool IsOwnedHere() const;
  /// Whether this peer plays the hero and has others to tell.
  bool SendsToPeers() const { return characterPosSynch && IsOwnedHere(); }
  bool SendsAsHost() const;
  void SuspendCharacter();
  void UnsuspendCharacter() { SetEnabled(true); }
  void NeutralizeControllerRotation();

  // Being put in place.
  /// False where there is no mesh: the hero falls there.
  bool Warp(Vector3 position);
  void InitialWarp(Vector3 position);
  /// The hero drops in, and hears nothing yet.
  Routine IESpawn();

  // What others ask for most. The parts do it.
  bool IsDead() const;
  bool IsHoldingItem() const;
  Ref<GrabInteractible> GetNearestGrabable() const;
  void SlamDunkTo(Vector3 targetPosition);
  void ToggleAgentMovement(bool toggle);
  void ExternalStagger();
  Ref<PointPing> CurrentActivePing();

  // Fighting and moving, for those who don't know that it is a hero.
  using IDamageable::GetKnockbacked, IDamageable::TryGetDamaged;
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource>) override;
  void GetKnockbacked(Vector3 knockSpeed, Ref<IDamageSource>) override;
  bool GetHealed(int heal) override;
  void LightAttack();
  void HeavyAttack();
  void ExitWeaponAttacking();
  void UpdateSwingAnimation(const WeaponSwing& swing) override;
  void ExitActionAttacking() override { TransitionFSM("Sheathe"); }
  DamageSourceType GetSourceType() override;
  void SetVelocity(Vector3 velocity) override;
  Vector2 GetDirection() override { return direction; }
  /// Taken as it is; the form with two axes normalises.
  void SetDirection(Vector2 newDirection) override;
  void SetDirection(float horizontal, float vertical) { SetDirection(Vector2(horizontal, vertical).Normalized()); }
  float GetAggroDecayModifier() const { return 1; }
  /// Heroes have no mana: this raises an error.
  void RegenMana(int mana);

  // Looks.
  Ref<Animator> animator() const;
  void SetAnimatorBool(const std::string& name, bool value) override;
  void OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) override;
  void LandingLayerBlendStart();
  void ToggleVisual(bool isVisible);
  Color CharacterColor() const;

  // Whose hero it is, and what belongs to it.
  std::string GetID() override { return ID; }
  /// The same on every device, from 1. 0 until the hero has a player.
  int PlayerNumber() const;
  Ref<PlayerDataVariable> playerData() const { return _playerData; }
  const Shared<InputController>& inputController() const { return _inputController; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  Ref<ItemGrabber> itemGrabber() const { return _itemGrabber; }
  Ref<Weapon> GetWeapon() const { return _weapon; }
  Ref<CapsuleCollider> CharCollider() const { return _collider; }
  Ref<SceneObject> ThrowControlMode() const { return _throwControlMode; }
  Ref<CharacterSoundView> SoundView() const { return _soundView; }
  Ref<SpriteRecolor> Recolor() const { return _recolor; }

  Ref<CharacterParameterData> constants;
  Ref<CharacterActionController> CharacterActionController_;
  Ref<CharacterPosSynch> characterPosSynch;
  Ref<CharacterController> controller_;
  Ref<GameCharacterVariable> characterVariable;
  Ref<IntVariable> healthVar, maxHealthVar;
  Ref<SceneObject> visual, rotatedTransform;
  Ref<CharacterSet> _playerCharacterSet;
  Ref<AnimationOverrides> animatorOverrideController;
  Ref<ParticleSystem> _footStepPS, _fixingPS;
  Ref<StageCheckpoint> currentCheckpoint;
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

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  void SetCharacterVisual(const std::string& heroId, const Color& color);
  void LeaveThingsBehind();
  void Control();
  void UpdateDebugLabels();
  Routine ExternalAttackCommand();

  // From the template.
  Ref<CharacterFSM> _charFSM, _charFSMTemplate;
  Ref<ItemGrabber> _itemGrabber;
  Ref<CharacterSoundView> _soundView;
  Ref<SpriteRenderer> characterCircle;
  Ref<SceneObject> _throwControlMode;  // while active, asks the on-screen gamepad for its throwing layout
  Ref<Label> ActiveActionStateName, HeldItemName;
  Ref<GameEvent> eventDownPressed, eventRightPressed, eventLeftPressed;
  Ref<GameEvent> eventGrabPressed, eventPunchPressed, eventDashPressed;

  Ref<CapsuleCollider> _collider;
  Ref<Weapon> _weapon;
  Ref<SpriteRecolor> _recolor;
  Ref<CharacterGroundView> shadowObject;
  Ref<PlayerDataVariable> _playerData;
  Shared<InputController> _inputController;
  Shared<CharacterInput> _input;
  Shared<CharacterMovement> _movement;
  Shared<CharacterAnimation> _animation;
  Shared<CharacterHands> _hands;
  Shared<CharacterAim> _aim;
  Shared<CharacterHealth> _health;
};

}  // namespace gearlock
