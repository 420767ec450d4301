#include "game/data/definitions/WorldMapSectionDatabase.h"

#include "game/data/registry/VariableGetter.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapCellVariable.h"

namespace gearlock {

DESCRIBE(WorldMapSectionDatabase) { FIELDS(_datas); }

Ref<WorldMapSectionDatabase> WorldMapSectionDatabase::Get() { return VariableGetter::GetSectionDatabase(); }

Shared<WorldMapSectionData> WorldMapSectionDatabase::Add(std::string name, std::string biome) {
  const Shared<WorldMapCellModel> start = VariableGetter::GetWorldMapData()->GetCellData(0, 0, true);
  start->SetType(WorldMapECellType::Road);
  start->IsStartPoint = true;
  const auto section = Make<WorldMapSectionData>(std::move(name), std::move(biome));
  section->Grids().Add(start);
  return section;
}

}  // namespace gearlock
