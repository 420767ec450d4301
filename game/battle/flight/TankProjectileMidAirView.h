#pragma once
#include <optional>

#include "game/core/ui/BaseView.h"
#include "game/gameplay/items/ItemResourceInstanceData.h"

namespace engine {
class BoxCollider2D;
class Rigidbody2D;
class SpriteRenderer;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class ItemColorView;
class ProjectileDataView;
class SpriteRecolor;
class TankProjectileCollision;
class TankProjectileMidAirDamageParticleView;
class TankProjectileMidAirSet;
class TankProjectileMidAirView;

ENGINE_ENUM(ProjectileCollisionResult, normal, superEffective, notEffective, special, fail);

class TankProjectileMidAirModel : public IBaseModel {
 public:
  TankProjectileMidAirModel(bool isFromEnemy, bool isOnTopTrajectory, Shared<ItemResourceInstanceData> data)
      : IsFromEnemy(isFromEnemy), IsOnTopTrajectory(isOnTopTrajectory), Data(std::move(data)) {}

  bool IsFromEnemy, IsOnTopTrajectory;
  Shared<ItemResourceInstanceData> Data;
};

/// The other projectile, as it was when the two met.
struct MidAirCollisionData {
  Ref<TankProjectileMidAirView> opposingProjectile;
  int lastCollidedDurability = 0;  // its maximum
  int lastCollidedAttack = 0;
  float lastCollidedSpeed = 0;
  Vector3 lastCollidedPosition;
};

/// A projectile on its way from one tank to the other: it runs its flight states, meets other projectiles, and dies in
/// the air or on a tank. Only the host has these; clients see mirrors.
class TankProjectileMidAirView : public View<TankProjectileMidAirModel> {
  ENGINE_CLASS(TankProjectileMidAirView, BaseView)

 public:
  using Effector = ItemResourceInstanceData::Effector;

  /// Seconds between the blows of two projectiles that hold each other.
  static constexpr float PROJECTILE_TIE_COLLISION_TICK_DURATION = 1.5f;

  /// `onDeathCallback` runs when the death animation has faded out; a death without one destroys the object instead.
  void Init(Shared<IBaseModel> model, Callback<void()> onDeathCallback);
  void Invalidate() override;
  /// One frame of flight.
  void Step();

  // Flight.
  /// That area, or the battle's when none is given.
  static Rect Area(const Ref<RectVariable>& area = {});
  /// 0 at its own tank, 1 at the other.
  float Progress(const Ref<RectVariable>& area = {}) const;
  /// The item's speed, negative towards the players' tank.
  float SignedSpeed() const { return isFromEnemy ? -data->CurrentSpeed() : data->CurrentSpeed(); }
  /// How fast time runs for the projectiles of its side.
  float SideTimeFactor() const;
  /// In units of item speed.
  void SetVelocity(float vx, float vy);
  void ChangeStateTo(Ref<TankProjectileState> targetState);
  void CheckTransitionByEvent(const std::string& eventName);
  /// The new kind's start actions don't run.
  void ChangeProjectileData(Ref<ItemResourceData> newData);

  // What it carries.
  void AddDebuff(Ref<TankBuff> buffAdded);
  void AddDamageEffector(Effector effector) { data->AddDamageEffector(effector); }
  void AddSpeedEffector(Effector effector) { data->AddSpeedEffector(effector); }
  void RemoveSpeedEffector(Effector effector) { data->RemoveSpeedEffector(effector); }
  void AddDurability(int addition) { data->AddCurrentDurability(addition); }
  /// An effector for this projectile alone, which goes with it.
  Effector MakeEffector(float addition, float multiplication = 1);
  // Either ends a frame after it is switched off, so that it covers both halves of a meeting.
  void SetStealth(bool isOn);
  void SetDivineShield(bool isOn);

  // Meetings.
  void AddOnProjectileCollision(Ref<TankProjectileCollision> collision);
  void RemoveOnProjectileCollision(Ref<TankProjectileCollision> collision) { _runtimeCollisions.Remove(collision); }
  /// Those added in flight and those of its state, the highest priority first.
  List<Ref<TankProjectileCollision>> GetSortedCollisionBehavior() const;
  /// For the attacker's behaviours. True when the hit counted.
  bool TryApplyDamage(int durabilityDamage, ProjectileCollisionResult collisionType);
  /// The other one strikes this one again.
  void TieCollideWith(Ref<TankProjectileMidAirView> opposingProjectile);

  // Death.
  void AddRuntimeOnDeadAction(Ref<TankProjectileAction> action) { runtimeOnProjectileDeadAction.Add(action); }
  void RemoveRuntimeOnDeadAction(Ref<TankProjectileAction> action) { runtimeOnProjectileDeadAction.Remove(action); }
  /// Hits the tank on whose half it is, whoever has fired it.
  void CollideWithTank();
  void SetAsDead(bool isAnimating);
  bool IsDead() const { return _isAlreadyDead; }

  // Its look.
  Ref<SpriteRenderer> spriteRenderer() const { return _spriteRenderer; }
  void SetSprite(const std::string& spriteName);
  void SetSpriteDrawOrder(int drawOrder);
  void AddTrail(Ref<SceneObject> trailPrefab);
  /// The latest of that name.
  void RemoveTrail(const std::string& trailRemoved);
  void ShowProjectileInfo(bool show);
  void GetSpeedInfo() const;

  Shared<ItemResourceInstanceData> data;
  bool isFromEnemy = false;
  bool isOnTopTrajectory = false;  // the lane in which it started
  bool changeLaneTargetIsTop = false;
  bool isCurrentlyOnTie = false;
  Ref<TankProjectileState> currenState;
  float elapsedTimeOnState = 0;
  float xOffsetPosition = 0;  // 0 at the players' tank, 1 at the enemy's
  int splitCount = 0;
  Ref<Rigidbody2D> rigidBody;
  Ref<BoxCollider2D> boxCol;
  Chain<void()> onDeadCallback;

 private:
  void Initialize(const TankProjectileMidAirModel& model);
  void AddBody();
  void ListenToItem();
  void OnUpdate() override { Step(); }
  void OnLateUpdate() override;
  void OnTriggerEntered2D(Collider2D& other) override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void ManageCollisions(TankProjectileMidAirView& opposing);
  bool DoBothSurvive() const;
  void UpdateTie();
  void ExecuteProjectileActionOnInstanceData();
  void ExecuteVFXSpawnerOnInstanceData();
  Routine EndStealth();
  Routine EndDivineShield();
  List<Ref<TankProjectileMidAirSet>> Sets() const;

  // These are in TankProjectileMidAirViewLook.cpp.
  void ShowLaunchLook();
  Ref<SceneObject> AttachEffect(const Ref<SceneObject>& effectTemplate);
  void ClearDebuffEffects();
  void OnDurabilityChange();
  void OnDamageChange();
  void OnEffectAdded(std::string effectName);
  void SetOpacity(float alpha);
  void Blink();
  void PlayTankHitEffects() const;
  void PlayDeathAnimation();

  std::optional<MidAirCollisionData> lastCollisionData;
  float onTieCounter = 0;
  bool isCurrentlyDamaged = false;
  bool _isAlreadyDead = false;
  Callback<void()> _onDeathCallback;
  List<Ref<TankProjectileAction>> runtimeOnProjectileDeadAction;
  List<Ref<TankProjectileCollision>> _runtimeCollisions;
  List<Effector> _ownEffectors;

  Ref<AtlasPicker> _visualAtlasPicker;
  Ref<SpriteRenderer> _spriteRenderer;
  Ref<ItemColorView> _itemColorView;
  Ref<TankProjectileMidAirDamageParticleView> _damageScaler;
  Ref<SpriteRecolor> _spriteRecolor;
  Ref<ProjectileDataView> _infoView;
  List<Ref<SceneObject>> debuffEffects;  // of the debuffs that it was fired with
  List<Ref<SceneObject>> _trailEffects;  // added in flight
  Ref<SceneObject> divineShieldEffect, stealthEffect;
};

}  // namespace gearlock
