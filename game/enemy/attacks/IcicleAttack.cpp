/*
 * Grow takes the icicle through its whole life, from a harmless tip to a solid obstacle that
 * breaks itself. The capsule's trigger flag is shared with OnTriggerEntered, which deals damage
 * only while it is set.
 */
#include "game/enemy/attacks/IcicleAttack.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/physics/Collider.h"
#include "engine/tween/Tween.h"
#include "game/gameplay/damage/ItemDamageable.h"
#include "game/presentation/effects/SpriteRecolor.h"

namespace gearlock {

DESCRIBE(IcicleAttack) {
  REQUIRES(CapsuleCollider, ItemDamageable);
  FIELDS(_renderer, _anticipationTime, _attackTime, _sustainTime, _lowestYPosition, _knockbackForce, _damageDealed);
  REQUIRED(_renderer);
}

Routine IcicleAttack::Grow() {
  const Ref<Collider> collider = Find<CapsuleCollider>();
  const Ref<NavMeshObstacle> obstacle = FindBelow<NavMeshObstacle>(true);
  collider->SetIsTrigger(true);
  // While the tip is only a warning, it neither touches anybody nor blocks paths.
  collider->SetEnabled(false);
  if (obstacle) obstacle->SetEnabled(false);
  // It grows as high as it would rise: a foot under the floor would show below the tank's lowest rows.
  _renderer->SetLocalScale({1, 0, 1});
  // A lowest position of -4 shows a quarter of the height. From -1 upwards the divisor stays 1,
  // which also avoids dividing by 0.
  Tween::ScaleY(_renderer, 1 / std::max(-_lowestYPosition, 1.0f), _anticipationTime).SetEase(Ease::OutSine);
  co_await Seconds(_anticipationTime);

  Tween::ScaleY(_renderer, 1, _attackTime).SetEase(Ease::OutExpo);
  Tween::ScaleY(this, 1.1f, _attackTime).SetEase(Ease::OutExpo);
  if (const Ref<SpriteRecolor> recolor = FindBelow<SpriteRecolor>()) recolor->Blink({2, 2, 2, 1}, _attackTime);
  collider->SetEnabled(true);
  co_await Seconds(_attackTime);

  Tween::ScaleY(this, 1, 0.4f).SetEase(Ease::OutExpo);
  collider->SetIsTrigger(false);
  if (obstacle) obstacle->SetEnabled(true);
  co_await Seconds(_sustainTime);
  // The largest int serves as damage, so the icicle goes the way of any broken item.
  Find<ItemDamageable>()->TryGetDamaged(std::numeric_limits<int>::max());
}

void IcicleAttack::OnTriggerEntered(Collider& other) {
  if (!Find<CapsuleCollider>()->IsTrigger()) return;  // once it is solid, this is somebody else's trigger
  const Ref<IDamageable> victim = other.FindBelow<IDamageable>();
  if (!victim || victim->TryGetDamaged(_damageDealed) != DamageHitInfo::success || !victim) return;
  const Vector2 away = (other.Position() - Position()).XZ().Normalized();
  // A victim exactly at the centre gives no direction, so it is pushed back along z.
  victim->GetKnockbacked((away == Vector2() ? Vector3::Back() : Vector3(away.x, 0, away.y)) * _knockbackForce);
}

}  // namespace gearlock
