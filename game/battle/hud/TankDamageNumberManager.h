#pragma once
#include "game/core/Core.h"

namespace gearlock {

class TankDamageNumber;

/// Shows the damage that one tank takes. Only the host has numbers; clients see their mirrors.
class TankDamageNumberManager : public Component {
  ENGINE_CLASS(TankDamageNumberManager, Component)

 public:
  enum class DamageType { normal, superEffective, notEffective, burn };

  void GetDamangedNormal(int damage) { GetDamaged(damage, DamageType::normal); }
  void GetDamagedWeakness(int damage) { GetDamaged(damage, DamageType::superEffective); }
  void GetDamagedImmunity(int damage) { GetDamaged(damage, DamageType::notEffective); }
  void GetDamageBurn(int damage) { GetDamaged(damage, DamageType::burn); }
  void GetDamaged(int damage, DamageType type);

 private:
  // A number that follows another so soon keeps this distance from it.
  static constexpr float MIN_X_DIST_FROM_PREV = 0.28f, MAX_TIME_TO_IGNORE = 0.8f;

  void OnStart() override;
  void OnUpdate() override { timeSinceLastSpawn += Time::Delta(); }
  float NextX();

  int poolCount = 10;
  float spawnPositionXVariance = 0;
  Ref<SceneObject> template_;

  float timeSinceLastSpawn = 0, lastXSpawnPos = 0;
  List<Ref<TankDamageNumber>> pool;  // the one used longest ago first
};

}  // namespace gearlock
