#pragma once
#include "game/core/AssetPath.h"
#include "game/core/rules/GameplayEventRequirements.h"

namespace engine {
class ContentFaults;
}  // namespace engine

namespace gearlock {

class WorldMapPCGSetting;
class WorldMapPCGVisual;

struct WorldMapPCGVisualData {
  List<std::string> ValidBiomes;
  List<ListRequirement> ListRequirements;
  Ref<WorldMapPCGVisual> Data;
  ENGINE_STRUCT(WorldMapPCGVisualData, ValidBiomes, ListRequirements, Data)
};

struct WorldMapPCGShapeData {
  List<std::string> ValidBiomes;
  List<ListRequirement> ListRequirements;
  Ref<WorldMapPCGSetting> PCGSetting;
  ENGINE_STRUCT(WorldMapPCGShapeData, ValidBiomes, ListRequirements, PCGSetting)
};

/// The shapes and looks of sections for which the mission names none.
class WorldMapPCGSettingDatabase : public DataAsset {
  ENGINE_CLASS(WorldMapPCGSettingDatabase, DataAsset)

 public:
  ASSET(WorldMapPCGSettingDatabase, Get, "/World/PCGSetting/WorldMap_PCGSetting_Database");

  // The first entry when none fits.
  WorldMapPCGShapeData GetRandomValidShapeData(const std::string& biome) const;
  WorldMapPCGVisualData GetRandomValidVisualData(const std::string& biome) const;
  /// How many different patterns of a tier one section may use.
  int GetVarianceLimitOnTier(int tier) const;
  void CheckContent(ContentFaults& faults) const override;

 private:
  List<WorldMapPCGVisualData> _pcgVisualData;
  List<WorldMapPCGShapeData> _pcgShapeData;
  List<int> _varianceLimitPerTier;
};

}  // namespace gearlock
