#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct BiomeMonsterSpawnData {
  std::string _monsterId;
  float spawnDelayMultiplier = 1;  // no rule depends on it at present
  float spawnChance = 1;           // a weight
  float _monsterValue = 10;        // what it costs of a battle's budget
  ENGINE_STRUCT(BiomeMonsterSpawnData, _monsterId, spawnDelayMultiplier, spawnChance, _monsterValue)

  const std::string& MonsterId() const { return _monsterId; }
  float MonsterValue() const { return _monsterValue; }

  /// The weakest first.
  struct MonsterValueComparer {
    bool operator()(const BiomeMonsterSpawnData& a, const BiomeMonsterSpawnData& b) const {
      return a._monsterValue < b._monsterValue;
    }
  };
};

/// A landscape, and the monsters that board the tank there.
class BiomeVariable : public DataAsset {
  ENGINE_CLASS(BiomeVariable, DataAsset)

 public:
  void CheckContent(ContentFaults& faults) const override;
  /// None for an unknown id.
  static Ref<BiomeVariable> GetBiome(const std::string& biomeID);

  /// In the player's language.
  std::string BiomeName() const;
  /// One kind at level 0 and one more with each level; the strongest first.
  List<BiomeMonsterSpawnData> GetMonsterSpawnDatas(int level) const;
  std::optional<BiomeMonsterSpawnData> GetRandomMonsterSpawnData() const;

  Color BiomeColor;
  List<BiomeMonsterSpawnData> BiomeMonsterData;

 private:
  std::string _biomeName;  // a text id
};

}  // namespace gearlock
