#pragma once
#include "engine/scene/Activity.h"
#include "game/character/control/IAnimatable.h"
#include "game/character/control/IMotionHandler.h"
#include "game/data/save/SerializableFloatDictionary.h"
#include "game/enemy/EnemyHealth.h"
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
class ICustomEnemyAttack;
class ItemResourceInstanceData;
class SpriteRecolor;
class UIEnemyHealthView;
class Weapon;

struct EnemyAttackData {
  int atkIdx = 0;            // appended to the signal "Attack"
  float atkProbability = 0;  // a weight
  float atkRange = 0;
  ENGINE_STRUCT(EnemyAttackData, atkIdx, atkProbability, atkRange)
};

struct EnemyBossChangeInfo {
  List<Ref<SceneObject>> displayedTransform;  // shown on bosses only
  Color colorR{1, 0, 0, 1}, colorG{0, 1, 0, 1}, colorB{0, 0, 1, 1};
  ENGINE_STRUCT(EnemyBossChangeInfo, displayedTransform, colorR, colorG, colorB)
};

/// An enemy aboard the tank. It runs a machine of EnemyState assets, which change on named signals and on decisions;
/// entering and leaving a state runs the hooks "OnEnter<state>" and "OnExit<state>", where species join in.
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
  const Shared<ItemResourceInstanceData>& EnemyItem() const { return _enemyItemProjectile; }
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

  // Attacks.
  /// The sign and the call that announce an attack; the mirror repeats them.
  void ShowWarning();
  int WarningCount() const { return _warningCount; }
  /// Warns, then swings the weapon.
  void Swing(DamageSourceType type);
  void SpecialAttack();
  void ExitActionAttacking() override;
  /// Leads through states and ends with "Chase" or "Wander".
  void PauseAfterAttack();
  bool IsBetweenAttacks() const { return isBetweenAttacks; }
  std::optional<EnemyAttackData> GetAttackIdx();
  float GetPostAttackDelay() const;
  void OverrideAttackingSuperArmor(Ref<SuperArmor> armor);
  Ref<Weapon> GetWeapon() const { return _weapon; }
  DamageSourceType GetSourceType() override;

  // Health.
  int GetHealth() const { return _health.Current(); }
  int GetMaxHealth() const { return _health.Max(); }
  float GetHealthPercentage() { return _health.Percentage(); }
  void InitializeHealth() { _health.Fill(); }
  /// For this life, and with full health.
  void SetMaxHealth(int value);
  void AddMaxHealth(int amount) { SetMaxHealth(std::max(1, maxHealth + amount)); }
  void FollowHostHealth(int current, int max, bool repelsPunches) { _health.FollowHost(current, max, repelsPunches); }
  bool RepelsPunches() const { return _health.RepelsPunches(); }
  bool GetHealed(int heal) override;
  DamageHitInfo TryGetDamaged(int damage) override { return Damage(damage, DamageSourceType::Nothing); }
  DamageHitInfo TryGetDamaged(int damage, DamageSourceType type) { return Damage(damage, type); }
  DamageHitInfo TryGetDamaged(int damage, Ref<IDamageSource> attacker) override {
    return _health.TakeHit(damage, attacker);
  }
  DamageHitInfo Damage(int damage, DamageSourceType type) { return _health.Damage(damage, type); }
  int GetReducedDamage(int damage, DamageSourceType type) const;
  Vector3 GetReducedKnockback(DamageSourceType type, const Vector3& speed) const;
  bool IsArmorStaggerable(DamageSourceType type) const;
  void HitSound() override;
  void Stagger() { StartStateCoroutine(Reel()); }
  void Recovery() { StartStateCoroutine(Recover()); }
  void SetAsBoss(bool isBoss) { _health.SetAsBoss(isBoss); }

  // Movement.
  void SetSpeed(float speed) { movement->SetSpeed(speed); }
  /// For this life.
  void SetDefaultSpeed(float speed) { SetSpeed(walkSpeed = speed); }
  void SetDestination(Vector3 position);
  Vector2 GetDirection() override { return direction; }
  void SetDirection(Vector2 value) override { movement->SetDirection(value); }
  void SetVelocity(Vector3 velocity) override { movement->SetVelocity(velocity); }
  using IDamageable::GetKnockbacked;
  void GetKnockbacked(Vector3 speed, Ref<IDamageSource> attacker) override;
  void ToggleWalkmapAgent(bool isOn) { movement->ToggleWalkmapAgent(isOn); }
  void SetWalkmapAgentPos(Vector3 position);
  void AdjustAgentPosition() { movement->AdjustAgentPosition(); }
  void SetTileBlockade(bool isBlocking) { movement->SetTileBlockade(isBlocking); }
  void DetectAirborne() { movement->DetectAirborne(); }
  void SetAirborneEnabled(bool isEnabled) { movement->isAirborneDetectionEnabled = isEnabled; }
  void InitOverrideData(float extent) { wanderingExtent = extent; }

  // Targets.
  void SetupInitialAgro() { senses->SetupInitialAgro(); }
  void IncreaseAggro(Ref<IEnemyTarget> target, float amount) { senses->IncreaseAggro(target, amount); }
  void NoticeCharacter(Ref<IEnemyTarget> target) { IncreaseAggro(target, 1); }
  void ResetAggro(Ref<IEnemyTarget> target) { senses->ResetAggro(target); }
  void ResetAllAggro() { senses->ResetAllAggro(); }
  void AggroNewTarget(Ref<IEnemyTarget> target) { senses->AggroNewTarget(target); }
  void CalculateAggroTarget() { senses->CalculateAggroTarget(); }
  void DeactivateAggroSystem() { currentTarget.ClearTarget(); }
  void Chase();
  Ref<CharacterView> GetTarget() const { return currentTarget.targetChar(); }
  static Ref<CharacterView> GetRandomPlayerCharacter();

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

  // For species.
  Chain<void(Ref<EnemyBehaviour>)> OnDie;  // after onKilled, when it leaves the floor
  Chain<void()> onKilled, onStaggered, onAtkRecover, onColliderDisabled;
  DamageCondition damageCondition;
  ExtraRangeCondition extraRangeCondition;  // asked of a target within range, before the attack
  OnStomp onStomp;
  std::optional<float> postAttackDelay;  // in place of the random pause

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
  bool isAttacking = false;               // while its weapon swings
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
  void Occupy(Routine routine);
  Routine SpawnAnimation();
  Routine RunSpecialAttack();
  Routine InterAttackDelay(float seconds);
  Routine Leap();
  Routine Reel();
  Routine Recover();
  Routine Dying();
  void LeaveFloor();

  Ref<EnemyState> defaultState;
  List<EnemyAttackData> attackVariationData;
  bool randomizedAttackPatern = false;   // else they take turns
  bool isTargetingConveyorBelt = false;  // "Chasing" is a raid on the belts
  bool isColliderDamaging = false;
  bool isDebuging = false;  // logs every change of state
  float minStaggerDuration = 0.2f, staggerRecoveryDuration = 1;
  float spawnAnimationDuration = 1, deathAnimationDuration = 1;
  float interAttackDuration = 1.5f, interAttackVariance = 1;  // the middle and the width of the pause's range
  float chaseFatigueTimer = 5, fatigueAggroDecay = 0.5f;
  SerializableFloatDictionary floatValues;
  Ref<Animator> _charAnimator;  // the first below unless set
  Ref<AnimationOverrides> animatorOverrideController;
  Ref<PlayAudioTrigger> _voice;  // sounds with every warning

  EnemyHealth _health{*this};
  Ref<Weapon> _weapon;
  Ref<ICustomEnemyAttack> customAttack;
  Ref<AnimationOverrides> _ownOverrides;
  Shared<ItemResourceInstanceData> _enemyItemProjectile;
  Map<std::string, Chain<void()>> customFsmEvents;
  Activity _inState{*this};
  Routine _exclusiveRoutine;
  int _ownMaxHealth = 0;  // as the template has them
  float _ownWalkSpeed = 0;
  int currentAttackVariationId = 0;
  int _warningCount = 0;
  bool _isMirror = false, isOnCutscene = false, isBetweenAttacks = false;
};

}  // namespace gearlock
