#include "game/battle/hud/TankDamageNumberManager.h"

#include "engine/object/Describe.h"
#include "game/battle/hud/TankDamageNumber.h"
#include "game/replication/ProjectileMgrRPC.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(TankDamageNumberManager) {
  FIELDS(poolCount, spawnPositionXVariance, template_);
  REQUIRED(template_);
  OPERATIONS(GetDamangedNormal, GetDamagedWeakness, GetDamagedImmunity, GetDamageBurn);
}

void TankDamageNumberManager::OnStart() {
  if (Role::IsClient()) return;
  for (int i = 0; i < poolCount; ++i) {
    const Ref<SceneObject> number = Copy(template_, {.parent = &GetObject()});
    number->SetActive(false);
    pool.Add(number->Find<TankDamageNumber>());
  }
}

void TankDamageNumberManager::GetDamaged(int damage, DamageType type) {
  if (Role::IsClient() || pool.IsEmpty()) return;
  const Ref<TankDamageNumber> number = pool.First();
  pool.RemoveAt(0);
  pool.Add(number);
  number->SetActive(true);
  const Vector3 start = Position() + Vector3(NextX(), 0, 0);
  switch (type) {
    case DamageType::normal:
      number->DisplayNormalDamage(damage, start);
      break;
    case DamageType::superEffective:
      number->DisplaySuperDamage(damage, start);
      break;
    case DamageType::notEffective:
      number->DisplayWeakDamage(damage, start);
      break;
    case DamageType::burn:
      number->DisplayBurnDamage(damage, start);
      break;
  }
  // Only now: a mirror leaves with what the number shows at that moment.
  if (const auto relay = ProjectileMgrRPC::OnHost(); relay && !std::exchange(number->networkSpawnFlags, true))
    relay->SpawnTankDamageNetwork(&number->GetObject());
}

float TankDamageNumberManager::NextX() {
  float x = Random::Current().Range(-spawnPositionXVariance, spawnPositionXVariance);
  if (timeSinceLastSpawn <= MAX_TIME_TO_IGNORE && std::abs(lastXSpawnPos - x) < MIN_X_DIST_FROM_PREV)
    x = lastXSpawnPos + (lastXSpawnPos < x ? MIN_X_DIST_FROM_PREV : -MIN_X_DIST_FROM_PREV);
  timeSinceLastSpawn = 0;
  return lastXSpawnPos = x;
}

}  // namespace gearlock
