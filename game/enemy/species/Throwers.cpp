#include "game/enemy/species/Throwers.h"

#include "engine/animation/Animator.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/physics/Physics.h"
#include "game/character/CharacterView.h"
#include "game/character/combat/ProjectileShooter.h"
#include "game/character/combat/SuperArmor.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/attacks/AttackTelegraph.h"
#include "game/enemy/attacks/IcicleAttack.h"
#include "game/enemy/attacks/PulseSpawner.h"
#include "game/gameplay/damage/ReflectableObject.h"
#include "game/gameplay/grab/AirborneComponent.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

namespace {
constexpr float kLongestThrow = 6;    // seconds after which a thing that has hit nothing is removed
constexpr float kViewSquash = 0.65f;  // of depth, on the screen
}  // namespace

DESCRIBE(EnemyBoulderTossBehaviour) {
  FIELDS(castingTime, castingOvershoot, damage, knockback, boulderSpeed, telegraph, launcher, boulderPref);
  REQUIRED(telegraph, launcher, boulderPref);
}

Routine EnemyBoulderTossBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  if (!target) co_return;
  attacker->movement->Face(target->Position());
  telegraph->ShowFrom(*attacker, castingTime, target->GetTransform());
  co_await Seconds(castingTime);

  if (target) attacker->movement->Face(target->Position());
  const Ref<ReflectableObject> boulder =
      Copy(boulderPref, {.parent = GameStageManager::ActiveStageObject(), .position = launcher->Position()});
  boulder->SetVelocity(Vector3(attacker->direction.x, 0, attacker->direction.y) * boulderSpeed)
      .SetDamage(damage)
      .SetKnockbackSpeed(knockback)
      .SetSource(attacker);
  Destroy(&boulder->GetObject(), kLongestThrow);
  co_await Seconds(castingOvershoot);
}

DESCRIBE(EnemyObjectTosserBehavior) {
  FIELDS(carryAnticipation, carryOvershot, tossAnticipation, tossOvershot, objectToToss, itemGrabber);
  REQUIRED(objectToToss, itemGrabber);
}

Ref<GrabableComponent> EnemyObjectTosserBehavior::GenerateThrownItem() {
  const Ref<SceneObject> slot = itemGrabber->itemCarrySlot;
  return Copy(objectToToss, {.parent = slot, .position = slot->Position(), .rotation = Quaternion()});
}

Routine EnemyObjectTosserBehavior::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  Activity toss(*this);
  PutOnArmor(toss).damageReduction = 0;
  toss.AtEnd({this, &Self::EmptyHands});
  attacker->agent->ResetPath();
  attacker->SetAnimatorBool("isAttack", false);
  attacker->SetAnimatorBool("isGrabbing", true);
  co_await Seconds(carryAnticipation);

  itemGrabber->GrabItem(GenerateThrownItem());
  attacker->SetAnimatorBool("isCarry", true);
  co_await Seconds(carryOvershot);

  attacker->SetAnimatorBool("isGrabbing", false);
  attacker->SetAnimatorBool("isTossing", true);
  co_await Seconds(tossAnticipation);

  if (target && itemGrabber->HeldItem()) {
    attacker->movement->Face(target->Position());
    const Ref<SceneObject> item = itemGrabber->ReleaseItem()->GetTransform();
    item->SetParent(GameStageManager::ActiveStageObject());  // in a session too
    AirborneComponent::ApplyTargetedToss(item, target->Position(), true);
    Destroy(item, kLongestThrow);
  }
  toss.End();
  co_await Seconds(tossOvershot);
}

void EnemyObjectTosserBehavior::EmptyHands() {
  for (const char* pose : {"isGrabbing", "isCarry", "isTossing"}) _main->SetAnimatorBool(pose, false);
  if (itemGrabber->HeldItem()) Destroy(itemGrabber->HeldItem()->GetTransform());
}

DESCRIBE(EnemyRangeAimingEnemy) {
  FIELDS(anticipationDuration, chargingDuration, overshootDuration, recoveryDuration, damage,
         reflectedAttackerKnockback, isStaggerableOnAttack, aimAnimator, bulletSpawnPoint, shooterComponent);
  REQUIRED(bulletSpawnPoint, shooterComponent);
  OPERATIONS(ApplySuperArmor);
}

void EnemyRangeAimingEnemy::OnStart() { _main->onStaggered += {this, &Self::InteruptBehavior}; }

void EnemyRangeAimingEnemy::OnUpdate() {
  if (!aimAnimator) return;
  aimAnimator->SetFloat("attack", attackTimer);
  if (!_main->GetTarget()) return;
  const Vector3 way = _main->GetTarget()->Position() - Position();
  aimAnimator->SetFloat("aimAngle", std::atan2(way.x, way.z * kViewSquash) * RadiansToDegrees);
}

Routine EnemyRangeAimingEnemy::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour> attacker) {
  Activity windUp(*this);
  if (!isStaggerableOnAttack) {
    SuperArmor& armor = PutOnArmor(windUp);
    armor.damageReduction = armor.knockbackReduction = 0;
  }
  co_await Pose(1, anticipationDuration, Ease::InOutSine);
  co_await Pose(2, chargingDuration, Ease::InOutSine);
  if (target) shooterComponent->Shoot(damage, target->Position(), attacker, bulletSpawnPoint->Position());
  windUp.End();
  co_await Pose(3, overshootDuration, Ease::OutExpo);
  co_await Pose(4, recoveryDuration / 2, Ease::InSine);
  currentTweener.Kill();
  attackTimer = 1;
  co_await Pose(0, recoveryDuration / 2, Ease::OutSine);
}

Routine EnemyRangeAimingEnemy::Pose(float pose, float seconds, Ease ease) {
  currentTweener.Kill();
  currentTweener = Tween::To(this, &Self::attackTimer, pose, seconds).SetEase(ease);
  co_await Seconds(seconds);
}

void EnemyRangeAimingEnemy::InteruptBehavior() {
  currentTweener.Kill();
  attackTimer = 1;
}

void EnemyRangeAimingEnemy::ApplySuperArmor() {
  PutOnArmor(_main->InState()).attackerKnockback = reflectedAttackerKnockback;
}

DESCRIBE(EnemyIcicleCastBehaviour) {
  FIELDS(iciclePref, castDuration);
  REQUIRED(iciclePref);
}

Routine EnemyIcicleCastBehaviour::Attack(Ref<CharacterView> target, Ref<EnemyBehaviour>) {
  if (!target) co_return;
  Vector3 spot = target->Position();
  co_await Seconds(castDuration);
  if (const CastHit ground =
          Physics::RayCast(spot + Vector3::Up() * 0.1f, Vector3::Down(), 1000, LayerMask::Of({"Ground"})))
    spot.y = ground.point.y;
  Copy(iciclePref, {.parent = GameStageManager::ActiveStageObject(), .position = spot});
  co_await NextFrame();
}

DESCRIBE(EnemyPulsarBehaviour) {
  FIELDS(pulseAtk, pulseDamage, pulseKnockback, pulseMaxSize, pulseExpandDuration, layerMask);
  REQUIRED(pulseAtk);
}

Routine EnemyPulsarBehaviour::Attack(Ref<CharacterView>, Ref<EnemyBehaviour>) {
  Pulse{pulseAtk, pulseDamage, pulseKnockback, layerMask, pulseMaxSize, pulseExpandDuration}.Release(
      _main->GetTransform(), _main->Position() + Vector3::Up() * PULSE_ATTACK_HEIGHT);
  co_await Seconds(pulseExpandDuration);
}

}  // namespace gearlock
