#pragma once
#include "game/core/AssetPath.h"
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/data/registry/StringsVariable.h"
#include "game/worldmap/decoration/HexPattern.h"

namespace engine {
class ContentFaults;
}  // namespace engine

namespace gearlock {

/// A pattern that the generator may stamp onto a section, and how often.
class DecorationPlacerData : public Record {
  ENGINE_CLASS(DecorationPlacerData, Record)

 public:
  bool IsValid() const;

  std::string Name;
  int DecorationTier = 0;  // where several fit, only those of the highest tier are drawn from
  float SpawnChance = 0;
  int LimitPerSection = 0;  // 0 for none
  int LimitPerMission = 0;
  int MinimumDistanceWithSameObject = 0;  // cells
  List<std::string> ValidBiome;
  HexPattern Pattern;
  List<ListRequirement> Requirements;
};

class DecorationPlacerDatabase : public DataAsset {
  ENGINE_CLASS(DecorationPlacerDatabase, DataAsset)

 public:
  ASSET(DecorationPlacerDatabase, GetDatabase, "Variable/World/WorldMap_DecorationDatabase");

  /// The first entry of that name, or none.
  Shared<DecorationPlacerData> GetData(const std::string& name) const;
  bool IsDataValidForSpawn(const std::string& name) const;
  void CheckContent(ContentFaults& faults) const override;

  List<Shared<DecorationPlacerData>> Data;
};

/// Names of entries that are used together.
class WorldMapPatternsListVariable : public StringsVariable {
  ENGINE_CLASS(WorldMapPatternsListVariable, StringsVariable)

 public:
  /// For authors: adds the entries that it lacks.
  void GetAllFromDatabase();
};

}  // namespace gearlock
