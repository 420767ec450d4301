#pragma once
#include "game/core/Core.h"

namespace engine {
class ContentFaults;
}  // namespace engine

namespace gearlock {

class DecorationPlacerData;
class WorldMapPatternsListVariable;

/// Tiles for all noise up to a value. No names stand for the biome's plain ground.
struct GridNoiseMap {
  float noiseValue = 0;
  List<std::string> objectName;
  ENGINE_STRUCT(GridNoiseMap, noiseValue, objectName)

  std::string getRandomObjectName() const;
};

/// Paints a section's ground by noise.
class WorldMapPCGTerrainSetting : public DataAsset {
  ENGINE_CLASS(WorldMapPCGTerrainSetting, DataAsset)

 public:
  void RandomizePerlinOffset();
  /// 0 to 1.
  float GetPerlinValueAtFlatPos(Vector2 position) const;
  std::string GetGridImageFromPerlinValue(float value, bool isRoad) const;
  void CheckContent(ContentFaults& faults) const override;

  std::string roadTextureName;
  float perlinNoiseZoom = 0;                                 // noise units for each cell
  float perlinBlur = 0;                                      // frays the edges
  List<GridNoiseMap> nonRoadGridNoiseMap, roadGridNoiseMap;  // the first that fits counts

 private:
  Vector2 _perlinOffset;
};

/// One look of the map.
class WorldMapPCGVisual : public DataAsset {
  ENGINE_CLASS(WorldMapPCGVisual, DataAsset)

 public:
  /// The unlocked patterns that one section uses; chance thins out a tier that has too many.
  List<Shared<DecorationPlacerData>> GetRandomizedValidPlacerData(const std::string& biome) const;

  Ref<WorldMapPCGTerrainSetting> TerrainSetting;
  List<Ref<WorldMapPatternsListVariable>> DecorationSet;
};

}  // namespace gearlock
