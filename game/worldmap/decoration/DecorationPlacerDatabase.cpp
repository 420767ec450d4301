/*
 * Looks up decoration patterns by name and tells whether their requirements hold at the moment. It
 * also reports patterns that name decorations which cannot be loaded, and fills lists of pattern
 * names from the database.
 */
#include "game/worldmap/decoration/DecorationPlacerDatabase.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/worldmap/view/WorldmapAssetManager.h"

namespace gearlock {

DESCRIBE(DecorationPlacerData) {
  FIELDS(Name, DecorationTier, SpawnChance, LimitPerSection, LimitPerMission, MinimumDistanceWithSameObject, ValidBiome,
         Pattern, Requirements);
  description.Names("landscape", "ValidBiome", ValidBiome);
}
DESCRIBE(DecorationPlacerDatabase) { FIELDS(Data); }
DESCRIBE(WorldMapPatternsListVariable) { OPERATIONS(GetAllFromDatabase); }

// Tests the Requirements alone; chance, limits, distance and biome are not considered here.
bool DecorationPlacerData::IsValid() const { return GameplayEvent::IsMatch(Requirements); }

Shared<DecorationPlacerData> DecorationPlacerDatabase::GetData(const std::string& name) const {
  const int index = Data.FindIndex([&](const Shared<DecorationPlacerData>& entry) { return entry->Name == name; });
  return index < 0 ? nullptr : Data[index];
}

// An unknown name counts as not valid, so callers need not look it up first.
bool DecorationPlacerDatabase::IsDataValidForSpawn(const std::string& name) const {
  const Shared<DecorationPlacerData> entry = GetData(name);
  return entry && entry->IsValid();
}

// An element may leave objectSpawned empty, for instance when it only sets a condition, and is
// then skipped. Each unknown name is reported once for every element that uses it.
void DecorationPlacerDatabase::CheckContent(ContentFaults& faults) const {
  for (const Shared<DecorationPlacerData>& entry : Data)
    for (const HexPatternElement& element : entry->Pattern.patternElements)
      if (!element.objectSpawned.empty() && !WorldmapAssetManager::Load(element.objectSpawned))
        faults.Add(entry->Name + " names the unknown decoration " + element.objectSpawned);
}

// Names already in the list stay, even those that the database lacks. As Exist sees what was just
// added, entries that share a name are listed once, and a second run adds nothing.
void WorldMapPatternsListVariable::GetAllFromDatabase() {
  for (const Shared<DecorationPlacerData>& entry : DecorationPlacerDatabase::GetDatabase()->Data)
    if (!Exist(entry->Name)) Add(entry->Name);
}

}  // namespace gearlock
