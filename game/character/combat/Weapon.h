#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/math/Curve.h"
#include "engine/scene/Activity.h"
#include "game/core/Core.h"
#include "game/gameplay/damage/Damage.h"

namespace gearlock {

class CharacterView;
class FSMData;
class IMotionHandler;
class SuperArmor;

struct WeaponSwing {
  int damage = 0;
  float knockback = 0;
  float movement = 0;
  Curve movementCurve;  // the wielder's speed forward, over the share of the action
  int manaDrain = 0;
  float tAnticipation = 0, tAction = 0, tOvershoot = 0, tOvershootInputWindow = 0;  // seconds
  Ref<AnimationClip> forwardSwing, backSwing, sideSwing, sideBackSwing, sideFrontSwing;
  ENGINE_STRUCT(WeaponSwing, damage, knockback, movement, movementCurve, manaDrain, tAnticipation, tAction, tOvershoot,
                tOvershootInputWindow, forwardSwing, backSwing, sideSwing, sideBackSwing, sideFrontSwing)
};

ENGINE_ENUM(WeaponWielderType, character, enemy);

/// A trigger below a weapon, switched on while it swings.
class WeaponHitBox : public Component {
  ENGINE_CLASS(WeaponHitBox, Component)

 public:
  Callback<void(Collider&)> onCollide;
  DamageSourceType damageType = DamageSourceType::Normal;

 private:
  void OnTriggerEntered(Collider& other) override { onCollide(other); }
};

/// The melee weapon of a hero or an enemy, on the wielder or below.
/// A swing goes through anticipation, action and overshoot, and can hit in all of them.
class Weapon : public Component {
  ENGINE_CLASS(Weapon, Component)

 public:
  /// The light attack. During a swing's anticipation or action no new one starts.
  void Attack(Callback<void()> onComplete, DamageSourceType attackType);
  bool TryHeavyAttack();
  /// Asks to cut the overshoot short; only possible during the action.
  bool Interrupt(const std::string& stateAction, Callback<void()> onAtkInterrupt);
  void Stop() { EnterIdle(); }
  /// Drives the weapon's own machine, whose states are named after the swings. False when the event leads nowhere.
  bool Transition(const std::string& eventName);

  int GetDamage(const WeaponSwing& swing) const;
  DamageSourceType GetDamageType() const { return weaponDmgType; }
  void SetOwner(Ref<SceneObject> owner) { _owner = owner; }
  /// The pattern for the armour that an enemy wears while it swings.
  void OverrideSuperArmor(Ref<SuperArmor> armor) { superArmorOverride = armor; }

  // Each is called once, and forgotten when the weapon goes idle.
  void SetOnAnticipationFinish(Callback<void()> hook) { onAnticipationFinish = std::move(hook); }
  void SetOnActionFinish(Callback<void()> hook) { onActionFinish = std::move(hook); }
  void SetOnAttackCompleted(Callback<void()> hook) { onAttackFinish = std::move(hook); }

  WeaponSwing static1, static2, static3, forward1, forward2;  // the first is the light attack, the third the heavy one
  bool isWielderMoving = false, isAttackLooping = false;
  Chain<void()> OnSwingAttack, OnHitEnemy, OnHit;
  Chain<void(const WeaponSwing&, Ref<IDamageable>)> onSuccessSwing;
  Chain<void(int)> onAttack;  // the swing's damage, when its action ends

 private:
  void OnWake() override;
  void OnDisabled() override;
  void OnDestroyed() override;

  Ref<CharacterView> Hero() const;
  bool PrepareWielder();
  void EnterState(const std::string& state);
  void StartSwing(const WeaponSwing& swing, Callback<void()> onComplete = {});
  void StopSwing();
  Routine Swing(WeaponSwing swing, Callback<void()> onComplete);
  void PutOnArmor();
  void SetHitBoxes(bool isOn);
  void Hit(Collider& other);
  void EnterIdle();

  WeaponWielderType wielderType = WeaponWielderType::character;
  bool _hitsWhileWindingUp = true;  // else the anticipation is a harmless warning
  Ref<SceneObject> _owner;
  Ref<SuperArmor> superArmorOverride;

  Ref<IDamageSource> _char;
  Ref<IMotionHandler> _director;
  Ref<FSMData> weaponFSM;
  List<Ref<WeaponHitBox>> hitboxes;

  Activity _swing{*this};
  Activity _blow{*this};  // its anticipation and action
  Routine activeCoroutine;
  std::optional<WeaponSwing> currentSwing;
  List<Ref<Collider>> hitColliders;
  DamageSourceType weaponDmgType = DamageSourceType::Normal;
  bool atkInputEnabled = true;
  bool isAttacking = false;
  std::string queuedAction;
  Callback<void()> onInterrupt, onAnticipationFinish, onActionFinish, onAttackFinish;
};

/// Makes a hero's light attack a dash while the battle's effects say so.
class PlayerWeaponController : public Component {
  ENGINE_CLASS(PlayerWeaponController, Component)

 private:
  void OnEnabled() override;

  Ref<Weapon> weapon;
  List<Curve> weaponMovements;
  Curve defaultWeaponMovement, dashWeaponMovement;
};

}  // namespace gearlock
