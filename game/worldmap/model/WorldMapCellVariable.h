#pragma once
#include "game/core/observable/IDynamicScriptable.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapECellType.h"

namespace engine {
class Camera;
}  // namespace engine

namespace gearlock {

class MissionBiome;

using WorldMapCells = List<Shared<WorldMapCellModel>>;

/// The map of the current run. It outlasts the battles, and is never saved. Pairs are hex coordinates unless named
/// flat.
class WorldMapCellVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(WorldMapCellVariable, DataAsset)

 public:
  /// A missing cell is made as an empty one if asked for, else the answer is none.
  Shared<WorldMapCellModel> GetCellData(int x, int z, bool isInstantiateDummyIfNull);
  Shared<WorldMapCellModel> GetCellData(Vector2Int hex) { return GetCellData(hex.x, hex.y, true); }
  /// Also visits the cells that `visit` makes.
  void ForAllHexCells(const Callback<void(Shared<WorldMapCellModel>)>& visit);
  const WorldMapCells& WorldHexes() const { return _worldCells; }
  const Map<Vector2Int, Shared<WorldMapCellModel>>& WorldHexDict() const { return _worldHexDict; }

  void Init() { LastEdgeX = 0; }
  /// The map itself stays.
  void Clear() override { Generated = false; }
  void ClearWorldHexes();
  void ResetAllCell();
  /// Pastes copies of authored cells.
  void SetGrids(const WorldMapCells& cells, Vector2Int offset);
  void RemoveAllWorldGridPerType(WorldMapECellType type);
  /// Rows around the offset's, columns from it on; flat.
  void GenerateEmpty(Vector2Int size, Vector2Int offset);
  /// Flat, both corners included.
  void GenerateEmptyRange(Vector2Int min, Vector2Int max);
  void SetSpawnCoordinate(Vector2Int hex) { TankSpawnCoordinate = hex; }

  // What follows a section, east of its last road.
  /// (-1, -1) without a road.
  Vector2Int GetCurrentSectionEdgePosition() const;
  void AddIntersectionCells(const Shared<MissionBiome>& section);
  void AddItemMissionRoad();
  void AddEmptyEnd();
  Vector2Int LastRoadPosition() const { return _currentLastRoadPosition; }
  Shared<WorldMapCellModel> CurrentIntersectionStartGrid() const { return _currentIntersectionStartGrid; }
  Shared<WorldMapCellModel> CurrentIntersectionEndGrid() const { return _currentIntersectionEndGrid; }
  void AddStartBase();
  void CalculateSize(const WorldMapCells& cells);

  // The overview of the newest section.
  void SetZoomoutData(Vector2 offset, float size, Vector2 minFlat, Vector2 maxFlat);
  float GetZoomOutCameraOrthoSize() const;
  Vector3 GetZoomOutCameraPos(const Camera& camera, float distance) const;

  // For scripted actions. Each takes the place of the cell's decoration; an unknown name leaves it bare.
  Ref<SceneObject> SetDecorationOnRoadEndGrid(const std::string& templateName, Vector2Int pivot, Vector2Int offset,
                                              const std::string& startingAnimation = {},
                                              Callback<void(Ref<SceneObject>)> onCellDrawn = {});
  void SetTileEmptyOnRoadEndGrid(Vector2Int pivot, Vector2Int offset) { SetDecorationOnRoadEndGrid({}, pivot, offset); }
  void SetTankOnRoadEndGrid(const std::string& tankName, Vector2Int pivot, Vector2Int offset);
  void SetItemOnRoadEndGrid(const std::string& itemName, Vector2Int pivot, Vector2Int offset);
  void SetPatternOnRoadEndGrid(const std::string& patternName, Vector2Int pivot, Vector2Int offset, bool force);

  bool Generated = false;
  Vector2 CurrentSectionMinFlatCoord, CurrentSectionMaxFlatCoord;
  Vector2Int GridSize;        // columns of the newest section, and rows to draw
  Vector2Int OffsetPosition;  // of the cells pasted last
  int LastEdgeX = 0;          // the flat column at which the next section begins
  float ZoomoutOrtoSize = 0;
  Vector2 ZoomoutOffset;
  Vector3 ZoomoutMinWorldPos, ZoomoutMaxWorldPos;
  Vector2Int TankSpawnCoordinate;

 private:
  /// Columns of bare ground east of `from`, with `middle` in its row.
  void LayBand(Vector2Int from, int length, WorldMapECellType middle);
  void LayRoadAfter(Vector2Int edge, int length);

  WorldMapCells _worldCells;  // in the order of their making
  Map<Vector2Int, Shared<WorldMapCellModel>> _worldHexDict;
  Vector2Int _currentLastRoadPosition;
  Shared<WorldMapCellModel> _currentIntersectionStartGrid, _currentIntersectionEndGrid;
};

}  // namespace gearlock
