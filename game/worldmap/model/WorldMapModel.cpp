/*
 * Answers questions about the journey from shared variables, so instances of the model see the
 * same cells, mission, section count and tank place. Init sets the section count,
 * AddGeneratedSection raises it, and IsFinalSection compares it with the mission's length. The
 * tank's place goes in as a coordinate and comes back as a cell or a world position.
 */
#include "game/worldmap/model/WorldMapModel.h"

#include "engine/object/Describe.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/VariableGetter.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapEventModel.h"

namespace gearlock {

DESCRIBE(WorldMapModel) { FIELDS(_changeStartSection, _startSection); }

// Overwrites the section count, so a call in the middle of a journey loses the progress.
// _startSection has no effect unless _changeStartSection is set.
void WorldMapModel::Init() { VariableGetter::GetCurrentSectionID()->SetValue(_changeStartSection ? _startSection : 0); }

WorldMapCellVariable& WorldMapModel::Cells() const { return *VariableGetter::GetWorldMapData(); }

Ref<MissionSingle> WorldMapModel::MainMission() const { return VariableGetter::GetCurrentMission(); }

int WorldMapModel::GenerateTimes() const { return VariableGetter::GetCurrentSectionID()->Value(); }

void WorldMapModel::AddGeneratedSection() { VariableGetter::GetCurrentSectionID()->SetValue(GenerateTimes() + 1); }

// With a mission length of 3, counts 0 to 2 give false and 3 gives true. A current mission must be
// set.
bool WorldMapModel::IsFinalSection() const { return MainMission()->GetMissionLenght() == GenerateTimes(); }

bool WorldMapModel::IsFoughtBoss() const { return BattleStateVariable::Get()->IsFightingBoss(); }

List<Shared<WorldMapEventModel>> WorldMapModel::GetAllNeedAnimated() const {
  List<Shared<WorldMapEventModel>> events;
  for (const Shared<WorldMapCellModel>& cell : Cells().WorldHexes())
    if (cell->CellEvent && cell->CellEvent->NeedAnimated()) events.Add(cell->CellEvent);
  return events;
}

void WorldMapModel::UpdateTankPosition(int x, int y, int z) { VariableGetter::GetTankPosition()->SetValue({x, y, z}); }

// Cube coordinates sum to zero, so y is worked out from x and z and the stored y is ignored: (2,
// 9, -5) comes back as (2, 3, -5).
Vector3Int WorldMapModel::GetTankCellPosition() const {
  const Vector3Int stored = VariableGetter::GetTankPosition()->Value();
  return {stored.x, -stored.x - stored.z, stored.z};
}

Shared<WorldMapCellModel> WorldMapModel::TankCell() const {
  const Vector3Int place = GetTankCellPosition();
  return Cells().GetCellData(place.x, place.z, false);
}

// Without a cell the result is a default vector, which looks like a real position; ask TankCell
// first where the difference matters.
Vector3 WorldMapModel::GetTankTranformPosition() const {
  const Shared<WorldMapCellModel> cell = TankCell();
  return cell ? cell->GetTransformPosition() : Vector3();
}

}  // namespace gearlock
