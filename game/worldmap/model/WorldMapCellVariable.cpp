#include "game/worldmap/model/WorldMapCellVariable.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(WorldMapCellVariable) { OPERATIONS(Clear); }

Shared<WorldMapCellModel> WorldMapCellVariable::GetCellData(int x, int z, bool isInstantiateDummyIfNull) {
  if (isInstantiateDummyIfNull && !_worldHexDict.Contains({x, z}))
    _worldHexDict.Add({x, z}, Make<WorldMapCellModel>(HexCoordinates{x, z}, WorldMapECellType::Empty));
  return _worldHexDict.Get({x, z});
}

}  // namespace gearlock
