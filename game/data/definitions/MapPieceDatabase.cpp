/*
 * Finds biomes and map pieces by id with linear searches over the authored list, and lists the ids
 * of all biomes. The content check expects a text for the name of each biome and of each piece.
 */
#include "game/data/definitions/MapPieceDatabase.h"

#include "engine/object/ContentFaults.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

DESCRIBE(MapPieceDatabase) { FIELDS(_biomes); }

void MapPieceDatabase::CheckContent(ContentFaults& faults) const {
  for (const BiomeData& biome : _biomes) {
    faults.ExpectText(biome.BiomeName);
    for (const MapPieceData& piece : biome.MapPieces) faults.ExpectText(piece.PieceName);
  }
}

Ref<MapPieceDatabase> MapPieceDatabase::Get() { return VariableGetter::GetBiomeDatabase(); }

// Keeps the authored order, and includes biomes that the player has not unlocked; callers filter
// them.
List<std::string> MapPieceDatabase::GetGameBiomes() {
  List<std::string> ids;
  for (const BiomeData& biome : Get()->_biomes) ids.Add(biome.BiomeID);
  return ids;
}

const BiomeData* MapPieceDatabase::GetMapData(const std::string& mapID) const {
  const auto found = std::ranges::find(_biomes, mapID, &BiomeData::BiomeID);
  // Points into the list itself, so the result holds only while the list is unchanged.
  return found == _biomes.end() ? nullptr : &*found;
}

void MapPieceDatabase::GetMapPieceData(const std::string& pieceID, const BiomeData*& biomeData,
                                       const MapPieceData*& pieceData) const {
  // Cleared first, so that a miss leaves both null.
  biomeData = nullptr;
  pieceData = nullptr;
  for (const BiomeData& biome : _biomes)
    for (const MapPieceData& piece : biome.MapPieces) {
      if (piece.PieceID != pieceID) continue;
      biomeData = &biome;
      pieceData = &piece;
      // Ends both loops, so the first piece with this id wins.
      return;
    }
}

}  // namespace gearlock
