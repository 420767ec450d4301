/*
 * Loads landscapes by id and chooses monsters from their list, either a sorted selection by level
 * or one drawn by weight.
 */
#include "game/data/definitions/BiomeVariable.h"

#include "engine/object/ContentFaults.h"
#include "game/core/AssetPath.h"
#include "game/presentation/text/GameTextManager.h"

namespace gearlock {

DESCRIBE(BiomeVariable) {
  FIELDS(_biomeName, BiomeColor, BiomeMonsterData);
  TEXT_IDS(_biomeName);
}

void BiomeVariable::CheckContent(ContentFaults& faults) const {
  for (const BiomeMonsterSpawnData& monster : BiomeMonsterData) faults.ExpectName("boarder", monster._monsterId);
}

Ref<BiomeVariable> BiomeVariable::GetBiome(const std::string& biomeID) {
  return LoadData<BiomeVariable>("Variable/Biome/Variable_Biome_" + biomeID);
}

// An id counts as a landscape's name when its asset can be loaded.
static const NameKind landscapeNames("landscape", [](std::string_view id) {
  return BiomeVariable::GetBiome(std::string(id)) != nullptr;
});

std::string BiomeVariable::BiomeName() const { return GameTextManager::GetText(_biomeName); }

List<BiomeMonsterSpawnData> BiomeVariable::GetMonsterSpawnDatas(int level) const {
  List<BiomeMonsterSpawnData> monsters = BiomeMonsterData;
  // With 5 monsters, level 2 keeps 3 and level 9 keeps 5; an empty list gives -1 + 1 = 0 and stays
  // empty. The cut comes before the sort, so the list's own order decides who is kept, not
  // strength.
  monsters.Resize(std::min(std::max(level, 0), monsters.Count() - 1) + 1);
  monsters.Sort(BiomeMonsterSpawnData::MonsterValueComparer());
  monsters.Reverse();
  return monsters;
}

std::optional<BiomeMonsterSpawnData> BiomeVariable::GetRandomMonsterSpawnData() const {
  if (BiomeMonsterData.IsEmpty()) {
    Logger::Log("MONSTER DATA NULL ON BIOME");
    return std::nullopt;
  }
  float total = 0;
  for (const BiomeMonsterSpawnData& monster : BiomeMonsterData) total += monster.spawnChance;
  const float drawn = Random::Current().Range(0.0f, total);
  float sum = 0;
  for (const BiomeMonsterSpawnData& monster : BiomeMonsterData) {
    sum += monster.spawnChance;
    // Weights 1 and 3 total 4: a draw of 2.5 passes the first sum, 1, and stops at the second, 4.
    if (drawn <= sum) return monster;
  }
  return BiomeMonsterData.First();
}

}  // namespace gearlock
