#pragma once
#include <optional>

#include "game/data/definitions/MissionBiome.h"
#include "game/worldmap/decoration/HexPattern.h"
#include "game/worldmap/generation/WorldMapPCGData.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"

namespace gearlock {

class DecorationPlacerData;
class WorldMapCellModel;
class WorldMapCellVariable;
class WorldMapGridPatchData;
class WorldMapPCGTerrainSetting;

/// Builds one section: its lane graph, then roads and event candidates in the cells, then terrain and decorations.
class WorldMapPCGenerator : public Component {
  ENGINE_CLASS(WorldMapPCGenerator, Component)

 public:
  /// Chooses the settings for what follows.
  void SetBiome(const std::string& biome, std::optional<WorldMapPCGCustomSetting> custom = std::nullopt);
  /// The route starts in the lane in which `previous` ended.
  Shared<WorldMapPCGData> GenerateMap(int width, int lanes, const Shared<WorldMapPCGData>& previous = nullptr);

  bool IsAllowProjectileDrop() const { return !_custom || !_custom->DisableProjectileDrop; }
  bool IsAllowModDrop() const { return !_custom || !_custom->DisableMODDrop; }
  bool IsAllowMachineDrop() const { return !_custom || _custom->EnableMachineDrop; }

  // Offsets and ends of roads are flat coordinates.
  Vector2 DataNodePosToFlatCoord(int column, int lane, Vector2 offset) const;
  float SectionStartExtraRoad() const { return _shape->cellNodeStartX; }
  Vector2Int GetStartNodeHexCoordinate(const WorldMapPCGData& graph) const;
  void ApplyCellsWithPCG(WorldMapCellVariable& cells, Vector2 offset, WorldMapPCGData& graph,
                         const Shared<MissionBiome>& section) const;
  /// Changes rows first, then runs straight.
  void ApplyCellWithRoad(WorldMapCellVariable& cells, Vector2 start, Vector2 end) const;
  /// Cells west of `minFlatX` keep what they have.
  void ApplyCellWithBackground(WorldMapCellVariable& cells, float minFlatX) const;

  /// Without a patch nothing happens.
  static void ApplyCellWithGridPatch(WorldMapCellVariable& cells, const Ref<WorldMapGridPatchData>& patch,
                                     Vector2Int anchor);
  static List<HexPatternScanElement> GetNearbyPatternScan(WorldMapCellVariable& cells, Vector2Int middle);
  /// With `force` it also takes cells that another pattern has.
  static void ApplyPatternAtCoordinate(WorldMapCellVariable& cells, const HexPattern& pattern, Vector2Int anchor,
                                       bool force);

 private:
  using Placements = Map<std::string, List<Vector2Int>>;

  void AddCandidates(WorldMapCellVariable& cells, WorldMapCellModel& cell, const WorldMapPCGNode& node) const;
  void AddGiftForLonePlayer(WorldMapCellVariable& cells) const;
  /// None when chance leaves the cell bare.
  Shared<DecorationPlacerData> DrawPlacer(WorldMapCellVariable& cells, Vector2Int hex, Placements& placed) const;

  Ref<WorldMapPCGSetting> _shape;
  Ref<WorldMapPCGTerrainSetting> _terrain;
  std::optional<WorldMapPCGCustomSetting> _custom;
  List<Shared<DecorationPlacerData>> _placers;  // all are valid in the biome
};

}  // namespace gearlock
