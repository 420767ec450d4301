/*
 * Turns noise into ground tiles and selects the decoration patterns for a section. For a tile, the
 * caller takes the noise at a flat position and hands it to the choice of a band, from which a
 * name is drawn by chance. The noise offset is kept in the terrain asset and has to stay the same
 * while a section is painted, or neighbouring cells would not fit together.
 */
#include "game/worldmap/generation/WorldMapPCGVisual.h"

#include "engine/math/Noise.h"
#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/core/util/RandomItem.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/worldmap/decoration/DecorationPlacerDatabase.h"
#include "game/worldmap/generation/WorldMapPCGSettingDatabase.h"

namespace gearlock {

DESCRIBE(WorldMapPCGTerrainSetting) {
  FIELDS(roadTextureName, perlinNoiseZoom, perlinBlur, nonRoadGridNoiseMap, roadGridNoiseMap);
}
DESCRIBE(WorldMapPCGVisual) {
  FIELDS(TerrainSetting, DecorationSet);
  REQUIRED(TerrainSetting);
}

std::string GridNoiseMap::getRandomObjectName() const {
  return objectName.IsEmpty() ? std::string() : RandomItem(objectName);
}

void WorldMapPCGTerrainSetting::RandomizePerlinOffset() {
  // Scaled by the zoom, the offset is a shift of up to 50 cells on each axis, whatever the zoom
  // is.
  _perlinOffset = Vector2{Random::Current().Range(0.0f, 50.0f), Random::Current().Range(0.0f, 50.0f)} * perlinNoiseZoom;
}

float WorldMapPCGTerrainSetting::GetPerlinValueAtFlatPos(Vector2 position) const {
  const Vector2 point = position * perlinNoiseZoom + _perlinOffset;
  // The blur is drawn anew at each call, so one place can give two values. Thanks to the clamp, a
  // band up to 1 catches everything.
  return Clamp01(PerlinNoise(point.x, point.y) + Random::Current().Range(-perlinBlur, perlinBlur));
}

std::string WorldMapPCGTerrainSetting::GetGridImageFromPerlinValue(float value, bool isRoad) const {
  // Bands need rising values: with 0.4 and 1, a noise of 0.5 passes the first and takes the
  // second. In the reverse order the band at 1 would take all.
  for (const GridNoiseMap& band : isRoad ? roadGridNoiseMap : nonRoadGridNoiseMap)
    if (band.noiseValue >= value) return band.getRandomObjectName();
  return {};
}

void WorldMapPCGTerrainSetting::CheckContent(ContentFaults& faults) const {
  const auto check = [&](const List<GridNoiseMap>& bands, const std::string& folder) {
    for (const GridNoiseMap& band : bands)
      for (const std::string& name : band.objectName)
        if (!AssetStore::Load<SceneObject>(folder + name)) faults.Add("there is no tile " + folder + name);
  };
  check(roadGridNoiseMap, "World/Hexgrid/Road/");
  check(nonRoadGridNoiseMap, "World/Hexgrid/Empty/");
}

List<Shared<DecorationPlacerData>> WorldMapPCGVisual::GetRandomizedValidPlacerData(const std::string& biome) const {
  const auto isAllowed = [this](const std::string& name) {
    return SaveGameExtension::GetUnlockedMapPattern()->IsUnlocked(name) &&
           DecorationSet.Any([&](const Ref<WorldMapPatternsListVariable>& set) { return set->Exist(name); });
  };
  Map<int, List<Shared<DecorationPlacerData>>> tiers;
  for (const Shared<DecorationPlacerData>& entry : DecorationPlacerDatabase::GetDatabase()->Data) {
    auto& tier = tiers.GetOrAdd(entry->DecorationTier);
    if (isAllowed(entry->Name) && entry->ValidBiome.Contains(biome) && entry->IsValid()) tier.Add(entry);
  }

  List<Shared<DecorationPlacerData>> chosen;
  for (auto& [tier, entries] : tiers) {
    // A tier of 5 with a limit of 2 loses 3 at random. A negative limit would keep the loop going
    // on an empty list, hence the 0.
    const int limit = std::max(0, WorldMapPCGSettingDatabase::Get()->GetVarianceLimitOnTier(tier));
    while (entries.Count() > limit) entries.RemoveAt(Random::Current().Range(0, entries.Count()));
    chosen.AddRange(entries);
  }
  return chosen;
}

}  // namespace gearlock
