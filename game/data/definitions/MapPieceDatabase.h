/*
 * Holds the biomes as a tree: the database owns the biomes by value, and each biome owns its
 * pieces. Callers reach the shared asset through Get and receive pointers into these lists from
 * the look-ups.
 */
#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct MapPieceData {
  std::string PieceID, PieceName, Description, ImageName;
  ENGINE_STRUCT(MapPieceData, PieceID, PieceName, Description, ImageName)

  const std::string& GetName() const { return PieceName; }
};

struct BiomeData {
  std::string BiomeID, BiomeName, BiomeDesc;
  List<MapPieceData> MapPieces;
  ENGINE_STRUCT(BiomeData, BiomeID, BiomeName, BiomeDesc, MapPieces)

  const std::string& GetName() const { return BiomeName; }
};

/// The biomes, and the map pieces that open each. Look-ups give the first match, or null.
class MapPieceDatabase : public DataAsset {
  ENGINE_CLASS(MapPieceDatabase, DataAsset)

 public:
  static Ref<MapPieceDatabase> Get();
  // Works on the shared asset, unlike the look-ups, which search the instance they are called on.
  static List<std::string> GetGameBiomes();

  const List<BiomeData>& Biomes() const { return _biomes; }
  const BiomeData* GetMapData(const std::string& mapID) const;
  // Sets both pointers or neither: the piece, and the biome that contains it.
  void GetMapPieceData(const std::string& pieceID, const BiomeData*& biomeData, const MapPieceData*& pieceData) const;

 private:
  void CheckContent(ContentFaults& faults) const override;

  List<BiomeData> _biomes;
};

}  // namespace gearlock
