/*
 * Copies a bullet from a template, sends it off and decides what each contact means. Shoot
 * launches the copy, gives it a homing target if there is one, and hands it a callback that leads
 * to Hit. Hit either returns, and the shot flies on, or shows the contact effect and makes the
 * shot vanish.
 */
#include "game/character/combat/ProjectileShooter.h"

#include "engine/physics/Physics.h"
#include "engine/render/ParticleSystem.h"
#include "game/battle/effects/SpecialEffects.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/combat/BasicProjectile.h"
#include "game/core/util/GlobalFunction.h"
#include "game/stage/GameStageManager.h"

namespace gearlock {

DESCRIBE(ProjectileShooter) {
  FIELDS(basicProjectile, onContactParticle, layerMask, speed, radius, knockback, onlyAimOnSameHeight, isHoming);
  REQUIRED(basicProjectile);
}

namespace {

constexpr Vector3 kChestHeight{0, 1.5f, 0};

void TurnWith(BasicProjectile& shot, const Ref<ParticleSystem>& particle) {
  const Vector2 way = shot.GetDirection();
  if (shot.isRotateable && particle)
    particle->SetStartRotation(shot.rotationOffset + std::atan2(-way.y, way.x) * RadiansToDegrees);
}

}  // namespace

void ProjectileShooter::Shoot(int damage, Vector3 targetPosition, Ref<IDamageSource> source,
                              std::optional<Vector3> spawnPosition) {
  const Vector3 start = spawnPosition.value_or(Position());
  const Vector2 direction = (targetPosition - start).XZ().Normalized();
  // With the flat aim, the target's height has no effect; otherwise the shot slants towards a
  // point 1.5 above the target position.
  const Vector3 aim =
      onlyAimOnSameHeight ? Vector3(direction.x, 0, direction.y) : (targetPosition + kChestHeight - start).Normalized();
  const Ref<BasicProjectile> shot = Copy(
      basicProjectile, {.parent = GameStageManager::ActiveStageObject(), .position = start, .rotation = Quaternion()});
  shot->Launch(radius, aim * speed);
  TurnWith(*shot, shot->projectileParticle);
  shot->SetHomingTarget(GetHomingTarget(start, direction));
  // Damage and source are captured by value, so a later call of Shoot doesn't change a shot in
  // flight.
  shot->SetOnTriggerEnter({this, [=, this](Collider& other) { Hit(shot, other, damage, source); }});
}

Ref<SceneObject> ProjectileShooter::GetHomingTarget(const Vector3& spawnPoint, Vector2 direction) const {
  if (!isHoming) return {};
  const CharacterParameterData& tuning = *CharacterParameterData::instance();
  Ref<SceneObject> nearest;
  for (const Ref<Collider>& enemy :
       Physics::OverlapSphere(spawnPoint, tuning.fireballHomingMaximumDistance, LayerMask::Of({"Enemy"}))) {
    const Vector3 way = enemy->Position() - spawnPoint;
    if (Angle(direction, way.XZ()) >= tuning.fireballHomingMaximumAngle) continue;
    // An enemy behind an EnvObject is passed over, and a farther one in plain sight can still be
    // chosen.
    if (Physics::RayCast(spawnPoint, way, way.Length(), LayerMask::Of({"EnvObject"}), false)) continue;
    if (!nearest || way.Length() < Distance(nearest->Position(), spawnPoint)) nearest = &enemy->GetObject();
  }
  return nearest;
}

void ProjectileShooter::Hit(const Ref<BasicProjectile>& shot, Collider& other, int damage,
                            const Ref<IDamageSource>& source) const {
  if (&other.GetObject() == &GetObject()) return;
  const Vector3 place = shot->Position();
  if (const Ref<IDamageable> target = other.Find<IDamageable>()) {
    // The layer is checked first, so that nothing outside the mask is ever asked to take damage.
    // Either way out lets the shot fly on through the target.
    if (!layerMask.Contains(other.GetObject().Layer()) ||
        target->TryGetDamaged(damage, source) == DamageHitInfo::ignored)
      return;
    SpecialEffects::ScreenShake(1);
    // Asked again because the damage may have destroyed the target.
    if (target)
      GlobalFunction::ApplyKnockback(target, shot->GetGameObject(), shot->GetVelocity().Normalized(), knockback, 0);
  } else if (other.IsTrigger()) {
    // Triggers that can't be hurt are passed through; a solid collider ends the shot below.
    return;
  }
  // Where the shot is: a wall's own position may be anywhere.
  if (onContactParticle)
    TurnWith(*shot, Copy(onContactParticle, {.parent = GameStageManager::ActiveStageObject(), .position = place})
                        ->Find<ParticleSystem>());
  shot->Vanish();
}

}  // namespace gearlock
