#include "game/stage/objects/CrumblingPlatform.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/core/util/GlobalFunction.h"
#include "game/gameplay/damage/StompComponent.h"
#include "game/stage/objects/MovingPlatform.h"

namespace gearlock {

DESCRIBE(CrumblingPlatform) {
  REQUIRES(BoxCollider);
  FIELDS(maxHealth, stompDamage, onDestroyEffect, healthDecayOnStep, respawnTime);
}

DamageHitInfo CrumblingPlatform::TryGetDamaged(int, Ref<IDamageSource> attacker) {
  if (!attacker || !attacker->GetGameObject()->Find<StompComponent>()) return DamageHitInfo::ignored;
  _health -= stompDamage;
  return DamageHitInfo::success;
}

void CrumblingPlatform::OnUpdate() {
  if (IsHeroAbove(*Find<Collider>())) _health -= Time::Delta() * healthDecayOnStep;
  if (_health <= 0) Crumble();
}

void CrumblingPlatform::Crumble() {
  if (onDestroyEffect) Copy(onDestroyEffect, {.position = Position()});
  if (respawnTime >= 0) GlobalFunction::StartCoroutineWaitASecond({this, &Self::Respawn}, respawnTime);
  SetActive(false);
}

void CrumblingPlatform::Respawn() {
  _health = maxHealth;
  SetActive(true);
}

}  // namespace gearlock
