#pragma once
#include "engine/scene/Activity.h"
#include "game/character/control/IAnimatable.h"
#include "game/character/control/IMotionHandler.h"
#include "game/data/save/SerializableFloatDictionary.h"
#include "game/enemy/EnemyHealth.h"
#include "game/enemy/attacks/EnemyAttacks.h"
#include "game/enemy/movement/ConveyorRaid.h"
#include "game/enemy/movement/EnemyMovement.h"
#include "game/enemy/senses/EnemySenses.h"

namespace engine {
class AnimationOverrides;
class Animator;
class NavMeshAgent;
class PlayAudioTrigger;
}  // namespace engine

namespace gearlock {

class EnemyState;
class ItemResourceInstanceData;
class SpriteRecolor;
class SuperArmor;
class UIEnemyHealthView;
class Weapon;

struct EnemyBossChangeInfo {
  List<Ref<SceneObject>> displayedTransform;  // shown on bosses only; the rig's crown unless set
  Color colorR{1, 0, 0, 1}, colorG{0, 1, 0, 1}, colorB{0, 0, 1, 1};
  ENGINE_STRUCT(EnemyBossChangeInfo, displayedTransform, colorR, colorG, colorB)
};

/// An enemy aboard the tank. It runs a machine of EnemyState assets, which change on named signals and on decisions;
/// entering and leaving a state runs the hooks "OnEnter<state>" and "OnExit<state>", where species join in. What it
/// does there is the work of its parts: `attacks`, `health`, `movement`, `senses` and `raid`.
///
/// Only the host simulates. On an object with a NetworkObject this is a mirror, which EnemySyncController drives.
class EnemyBehaviour : public Component,
                       public IDamageable,
                       public IDamageSource,
                       public IAnimatable,
                       public IMotionHandler {
  ENGINE_CLASS(EnemyBehaviour, Component)

 public:
  /// May change the damage; false refuses the hit.
  using DamageCondition = Callback<bool(Ref<IDamageSource>, int&)>;
  using ExtraRangeCondition = Callback<bool()>;
  using OnStomp = Callback<void(Ref<SceneObject>)>;

  EnemyBehaviour();
  ~EnemyBehaviour() override;

  // A life.
  void InitializeEnemy();
  void StartSpawnAnimation() { StartRoutine(SpawnAnimation()); }
  /// The projectile that has turned into it, and that it leaves as scrap.
  void SetEnemyItem(Shared<ItemResourceInstanceData> item);
  void Die();
  /// After its death: nothing hits it any more, and its agent is ready for its next life.
  void CleanScript();
  bool IsMirror() const { return _isMirror; }
  /// The name of its kind.
  std::string GetEnemyName() const;

  // States.
  /// False when the signal leads nowhere, and on a mirror.
  bool Transition(const std::string& eventName);
  bool TransitionRPC(const std::string& eventName, Ref<EnemyState> enemyState);
  void ExitCurrentState();
  void ChangeStateTo(Ref<EnemyState> targetState, bool isForceTransition = false);
  bool IsInState(std::string_view name) const;
  void CallFsmMethod(const std::string& methodName);
  void SetFsmMethod(const std::string& methodName, Callback<void()> fsmAction);
  /// What the present state has begun. It is taken back when that state is left, before the next one is entered.
  Activity& InState() { return _inState; }
  /// What the enemy is at until the present state is left, in place of what it was at before.
  void StartStateCoroutine(Routine routine);
  void StopStateCoroutine() { std::exchange(_exclusiveRoutine, {}).Stop(); }
  /// Like StartStateCoroutine, but it goes on in the states that follow.
  void Occupy(Routine routine);
  /// A running routine that ends with the present state.
  void AddStateCoroutine(Routine routine);
  /// Sets a flag of the animator until the present state is left.
  void Pose(std::string flag);
  /// Its tuning by name, for state assets: "WalkSpeed", "AttackTotalTime" and so on, or one of `floatValues`.
  float GetFloatValue(const std::string& name);
  void SetOnCutscene();
  void ExitCutscene();
  bool IsOnCutscene() const { return isOnCutscene; }
  void ToggleCustomBehaviours(bool isOn);
  void Stagger() { StartStateCoroutine(Reel()); }
  void Recovery() { StartStateCoroutine(Recover()); }
  void SetAsBoss(bool isBoss);

  // Targets.
  void Chase();
  Ref<CharacterView> GetTarget() const { return currentTarget.targetChar(); }
  void IncreaseAggro(Ref<IEnemyTarget> target, float amount) { senses->IncreaseAggro(target, amount); }
  void ResetAllAggro() { senses->ResetAllAggro(); }
  static Ref<CharacterView> GetRandomPlayerCharacter();

  // Fighting and moving, for those who don't know that it is an enemy.
  Ref<Weapon> GetWeapon() const { return _weapon; }
  /// The pattern for the armour that it wears while it swings.
  void OverrideAttackingSuperArmor(Ref<SuperArmor> armor);
  DamageSourceType GetSourceType() override;
  void ExitActionAttacking() override { attacks->Finish(); }
  using IDamageable::GetKnockbacked;
  void GetKnockbacked(Vector3 speed, Ref<IDamageSource> attacker) override;
  DamageHitInfo TryGetDamaged(int damage) override { return TryGetDamaged(damage, DamageSourceType::Nothing); }
  DamageHitInfo TryGetDamaged(int damage, DamageSourceType type) { return health->Damage(damage, type); }
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override {
    return health->TakeHit(damage, attacker);
  }
  bool GetHealed(int heal) override;
  void HitSound() override;
  Vector2 GetDirection() override { return direction; }
  void SetDirection(Vector2 value) override { movement->SetDirection(value); }
  void SetVelocity(Vector3 velocity) override { movement->SetVelocity(velocity); }

  // Body and look.
  Ref<SceneObject> GetTransform() override { return &GetObject(); }
  Ref<SceneObject> GetGameObject() override { return &GetObject(); }
  Ref<Collider> EnemyCollider() const;
  void SetColliderEnabled(bool isEnabled);
  bool GetAnimatorBool(const std::string& name) const;
  void SetAnimatorBool(const std::string& name, bool value) override;
  void SetAnimatorFloat(const std::string& name, float value);
  void OverrideAnimatorClip(const std::string& existingAnimation, Ref<AnimationClip> replacement) override;

  // Tuning; times are seconds.
  int maxHealth = 100;  // before scaling
  bool isBoss_ = false;
  EnemyBossChangeInfo bossChangeInfo;
  float walkSpeed = 0;
  float wanderingExtent = 5, detectionRange = 5, attackRange = 5;
  Vector3 _offsetChasePosition;       // from the target; x counts away from the enemy
  float minVelocityReduction = 0.1f;  // the least speed that a push loses in a frame
  Ref<SceneObject> _charVisual;       // drawn facing left
  bool _isVisualFlippable = true;
  Ref<SceneObject> rotatedTransform;  // looks along the nearest of eight directions
  Ref<SpriteRecolor> spriteRecolor;
  Ref<PlayAudioTrigger> _voice;  // sounds with every warning
  List<EnemyAttackData> attackVariationData;
  bool randomizedAttackPatern = false;                        // else they take turns
  float interAttackDuration = 1.5f, interAttackVariance = 1;  // the middle and the width of the pause's range

  // For species.
  Chain<void(Ref<EnemyBehaviour>)> OnDie;  // after onKilled, when it leaves the floor
  Chain<void()> onKilled, onStaggered, onAtkRecover, onColliderDisabled;
  DamageCondition damageCondition;
  ExtraRangeCondition extraRangeCondition;  // asked of a target within range, before the attack
  OnStomp onStomp;
  std::optional<float> postAttackDelay;  // in place of the random pause

  Shared<EnemyAttacks> attacks = Make<EnemyAttacks>(*this);
  Shared<EnemyHealth> health = Make<EnemyHealth>(*this);
  Shared<EnemySenses> senses = Make<EnemySenses>(*this);
  Shared<EnemyMovement> movement = Make<EnemyMovement>(*this);
  Shared<ConveyorRaid> raid = Make<ConveyorRaid>(*this);
  Ref<NavMeshAgent> agent;
  Ref<EnemyState> currentState;
  EnemyTarget currentTarget;
  Vector2 direction{1, 0};
  Vector3 spawningSpot, currentMovementTargetPosition;
  float timeElapsedOnState = 0, fatigueTimer = 0;
  bool isAlive = false;                   // from its initialisation until it leaves the floor
  std::string MethodName_, CurrentState;  // the last signal, and the state in which it came
  Ref<UIEnemyHealthView> UIEnemyHealthView_;

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnStart() override;
  void OnUpdate() override;
  void OnLateUpdate() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void OnCollisionBegan(const Collision& collision) override;

  void CheckContent(ContentFaults& faults) const override;
  void GetReady();
  void OnStateEntered(std::string_view state);
  Routine SpawnAnimation();
  Routine Reel();
  Routine Recover();
  Routine Dying();
  void LeaveFloor();

  Ref<EnemyState> defaultState;
  bool isTargetingConveyorBelt = false;  // "Chasing" is a raid on the belts
  bool isColliderDamaging = false;
  bool isDebuging = false;  // logs every change of state
  float minStaggerDuration = 0.2f, staggerRecoveryDuration = 1;
  float spawnAnimationDuration = 1, deathAnimationDuration = 1;
  float chaseFatigueTimer = 5, fatigueAggroDecay = 0.5f;
  SerializableFloatDictionary floatValues;
  Ref<Animator> _charAnimator;  // the first below unless set
  Ref<AnimationOverrides> animatorOverrideController;

  Ref<Weapon> _weapon;
  Ref<SuperArmor> bossSuperArmor;
  Ref<AnimationOverrides> _ownOverrides;
  Shared<ItemResourceInstanceData> _enemyItemProjectile;
  Map<std::string, Chain<void()>> customFsmEvents;
  Activity _inState{*this};
  Routine _exclusiveRoutine;
  int _ownMaxHealth = 0;  // as the template has them
  float _ownWalkSpeed = 0;
  bool _isMirror = false, isOnCutscene = false;
};

}  // namespace gearlock
