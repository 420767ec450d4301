#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/worldmap/model/HexCoordinates.h"
#include "game/worldmap/model/WorldMapECellType.h"

namespace gearlock {

struct CellEventDetail {
  List<std::string> EventProbalityNames;  // one of them is drawn
  int EventDifficultyAddition = 0;
  int EventRewardValueAddition = 0;
  ENGINE_STRUCT(CellEventDetail, EventProbalityNames, EventDifficultyAddition, EventRewardValueAddition)
};

/// One cell of the world map.
class WorldMapCellModel : public ChangeableBaseModel {
  ENGINE_CLASS(WorldMapCellModel, ChangeableBaseModel)

 public:
  WorldMapCellModel() = default;
  WorldMapCellModel(HexCoordinates coordinate, WorldMapECellType type) : Coordinate(coordinate), GridType(type) {}

  /// Without its height and the additions of its event.
  Shared<WorldMapCellModel> Copy() const;
  void SetType(WorldMapECellType type);

  HexCoordinates Coordinate;
  WorldMapECellType GridType = WorldMapECellType::Empty;
  std::string TileSpriteOverride, DecorationPrefab;
  int Height = 0;
  CellEventDetail EventDetail;
  bool IsStartPoint = false;
  bool IsEdge = false;  // in the section's last column
};

}  // namespace gearlock
