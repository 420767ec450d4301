/*
 * Draws a random shape or look from the entries that list the biome and whose requirements are
 * met. Each call draws anew, and the shape has no influence on the look.
 */
#include "game/worldmap/generation/WorldMapPCGSettingDatabase.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/core/rules/GameplayEvent.h"
#include "game/core/util/RandomItem.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"
#include "game/worldmap/generation/WorldMapPCGVisual.h"

namespace gearlock {

DESCRIBE(WorldMapPCGSettingDatabase) { FIELDS(_pcgVisualData, _pcgShapeData, _varianceLimitPerTier); }

// Filters a copy, so the database keeps its entries. When nothing is left the first entry serves,
// whatever its biome, so the list must not be empty; CheckContent reports one that is.
template <class Offer>
static Offer PickFor(const std::string& biome, const List<Offer>& offers) {
  List<Offer> valid = offers;
  valid.RemoveWhere([&](const Offer& offer) {
    return !offer.ValidBiomes.Contains(biome) || !GameplayEvent::IsMatch(offer.ListRequirements);
  });
  if (!valid.IsEmpty()) return RandomItem(valid);
  Logger::Log("can't find valid world visual");
  return offers.First();
}

WorldMapPCGShapeData WorldMapPCGSettingDatabase::GetRandomValidShapeData(const std::string& biome) const {
  return PickFor(biome, _pcgShapeData);
}

WorldMapPCGVisualData WorldMapPCGSettingDatabase::GetRandomValidVisualData(const std::string& biome) const {
  return PickFor(biome, _pcgVisualData);
}

int WorldMapPCGSettingDatabase::GetVarianceLimitOnTier(int tier) const {
  // A tier without an entry gets 0, and GetRandomizedValidPlacerData then drops all its patterns:
  // with limits for tiers 0 to 2, tier 3 adds none.
  return tier >= 0 && tier < _varianceLimitPerTier.Count() ? _varianceLimitPerTier[tier] : 0;
}

void WorldMapPCGSettingDatabase::CheckContent(ContentFaults& faults) const {
  if (_pcgShapeData.IsEmpty() || _pcgShapeData.Any([](const auto& shape) { return !shape.PCGSetting; }))
    faults.Add("it needs shapes, each with its setting");
  if (_pcgVisualData.IsEmpty() || _pcgVisualData.Any([](const auto& visual) { return !visual.Data; }))
    faults.Add("it needs looks, each with its data");
}

}  // namespace gearlock
