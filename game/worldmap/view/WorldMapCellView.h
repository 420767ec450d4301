#pragma once
#include "game/core/ui/BaseView.h"
#include "game/worldmap/model/WorldMapCellModel.h"

namespace gearlock {

/// Shows one cell as tiles from "World/Hexgrid".
class WorldMapCellView : public View<WorldMapCellModel> {
  ENGINE_CLASS(WorldMapCellView, BaseView)

 public:
  void Init(Shared<WorldMapCellModel> cell) { Bind(std::move(cell)); }
  void Invalidate() override;
  /// Without an override, one of the biome's own by chance.
  virtual std::string GetTileName(const WorldMapCellModel& cell) const;
  void Clean();
  Vector2Int GetVector2Coord() const { return Model() ? Model()->Coordinate.Vec2Coord() : Vector2Int(); }

  // For developers.
  void DebugModel();
  void DebugClearPrefab();

 private:
  void SetCellVisual(WorldMapCellModel& cell);

  Ref<SceneObject> _tile;
};

}  // namespace gearlock
