#pragma once
#include "game/core/Core.h"

namespace gearlock {

class WorldMapCellModel;

/// Cells that the generator stamps around an event; their places are relative to it.
class WorldMapGridPatchData : public DataAsset {
  ENGINE_CLASS(WorldMapGridPatchData, DataAsset)

 public:
  const List<Shared<WorldMapCellModel>>& Grids() const { return _grids; }

 private:
  List<Shared<WorldMapCellModel>> _grids;
};

/// A section of the world map that an author has drawn.
class WorldMapSectionData : public Record {
  ENGINE_CLASS(WorldMapSectionData, Record)

 public:
  WorldMapSectionData() = default;
  WorldMapSectionData(std::string name, std::string biome) : _mapName(std::move(name)), _biome(std::move(biome)) {}
  /// The copy has cells of its own.
  WorldMapSectionData(const WorldMapSectionData& source);
  WorldMapSectionData& operator=(const WorldMapSectionData&) = default;

  const std::string& MapName() const { return _mapName; }
  const std::string& Biome() const { return _biome; }
  bool Active() const { return _active; }
  bool IsProcedural() const { return _isProcedural; }
  List<Shared<WorldMapCellModel>>& Grids() { return _grids; }
  /// Whether its road leads from the start to the edge: else nobody can win there.
  bool HasEnd() const;
  void CheckContent(ContentFaults& faults) const override;
  Vector2 ZoomoutOffset() const { return _zoomoutOffset; }
  float ZoomoutOrtoSize() const { return _zoomoutOrtoSize; }

  void SetName(std::string name) { _mapName = std::move(name); }
  void SetBiome(std::string biome) { _biome = std::move(biome); }
  void SetActive(bool active) { _active = active; }
  void SetProcedural(bool isProcedural) { _isProcedural = isProcedural; }
  void SetOffset(Vector2 offset) { _zoomoutOffset = offset; }
  void SetOrtoSize(float size) { _zoomoutOrtoSize = size; }

 private:
  std::string _mapName, _biome;
  bool _active = true;
  bool _isProcedural = false;
  List<Shared<WorldMapCellModel>> _grids;
  Vector2 _zoomoutOffset;
  Vector2Int _maxTruePosition, _minTruePosition;
  float _zoomoutOrtoSize = 8;
};

class WorldmapSectionSingle : public DataAsset {
  ENGINE_CLASS(WorldmapSectionSingle, DataAsset)

 public:
  Shared<WorldMapSectionData> data = Make<WorldMapSectionData>();
};

}  // namespace gearlock
