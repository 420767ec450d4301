#pragma once
#include "game/core/AssetPath.h"

namespace gearlock {

class TankVariable;

/// Which tanks a section of the current mission may hold. Sections count from 0.
class WorldMapEnemyFilter {
 public:
  using Tanks = List<Ref<TankVariable>>;

  static Tanks GetFilteredNormal(int section, int aiIndex);
  static Tanks GetFilteredHard(int section);
  /// A section that names its boss gets that one alone.
  static Tanks GetFilteredBoss(int section, int aiIndex);

  static List<std::string> FilterEnemyByUnlock(List<std::string> names, int section);
  /// Leaves out unknown names.
  static Tanks GetTankData(const List<std::string>& names);
  static Tanks FilterEnemyByAI(int aiIndex, Tanks tanks);
  /// A shortlist that favours the section's own tanks, those seldom beaten, and the one that is nearly collected.
  static Tanks FilterEnemyByBiome(const std::string& biome, int section, const Tanks& tanks);

 private:
  ASSET(StringsVariable, EnemyCandidates, "Variable/World/Variable_World_Section_Enemy");
  ASSET(StringsVariable, HardCandidates, "Variable/World/Variable_World_Section_Hard");
  ASSET(StringsVariable, BossCandidates, "Variable/World/Variable_World_Section_Boss");
};

}  // namespace gearlock
