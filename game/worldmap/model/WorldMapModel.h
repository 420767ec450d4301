#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"

namespace gearlock {

class MissionSingle;
class WorldMapCellModel;
class WorldMapEventModel;

/// The map as a journey sees it: its cells, the tank's place on it, and the section that has been reached.
class WorldMapModel : public IBaseModel {
  ENGINE_CLASS(WorldMapModel, IBaseModel)

 public:
  void Init();

  WorldMapCellVariable& Cells() const;
  Ref<MissionSingle> MainMission() const;
  /// How many sections there are so far.
  int GenerateTimes() const;
  void AddGeneratedSection();
  bool IsFinalSection() const;
  /// In the battle that has just ended.
  bool IsFoughtBoss() const;
  List<Shared<WorldMapEventModel>> GetAllNeedAnimated() const;

  // The tank's cell, in cube coordinates. While it drives, that is where it will stop.
  void UpdateTankPosition(int x, int y, int z);
  Vector3Int GetTankCellPosition() const;
  /// None when the map has no cell there.
  Shared<WorldMapCellModel> TankCell() const;
  Vector3 GetTankTranformPosition() const;

 private:
  bool _changeStartSection = false;
  int _startSection = 0;
};

}  // namespace gearlock
