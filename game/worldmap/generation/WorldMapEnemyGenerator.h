#pragma once
#include <array>

#include "game/core/Core.h"

namespace gearlock {

class TankVariable;

struct EnemyDrop {
  int projectileCount = 0, modCount = 0;
  bool isMachine = false;
};

/// Picks the enemies of one mission and what they drop, so that both vary over the whole road.
class WorldMapEnemyGenerator {
 public:
  struct AllowedDrops {
    bool projectile = true, mod = true, machine = true;
  };

  explicit WorldMapEnemyGenerator(List<std::string> sectionBiomes = {}) : _currentBiomes(std::move(sectionBiomes)) {}

  /// None when no tank fits.
  Ref<TankVariable> TryGetRandomEnemy(bool isHard, bool isBoss, int section, int aiIndex);
  /// At least one projectile or modifier.
  EnemyDrop GetDropType(const TankVariable& tank, bool isLastBoss, int rewardAddition, AllowedDrops allowed);

 private:
  enum Kind { kProjectile, kMod, kMachine, kKindCount };

  List<std::string> _currentBiomes;
  List<Ref<TankVariable>> _thisMissionUsedTanks;
  std::array<int, kKindCount> _totalEnemyDrop{};
};

}  // namespace gearlock
