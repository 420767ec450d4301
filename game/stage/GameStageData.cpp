#include "game/stage/GameStageData.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "engine/render/ScreenEffects.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/stage/GameStage.h"

namespace gearlock {

DESCRIBE(GameStageTileType) { FIELDS(isColliding, stackableTypes); }
DESCRIBE(GameStageTag) { FIELDS(StageDifficulty, Heroes, Obstacle, Biome); }

DESCRIBE(GameStageData) {
  FIELDS(size, stageObjects, stageNPCs, tileInformations, weatherEffect, roomClearMandatory);
  FIELDS(ambientLight, postProcessingProfile, cameraOrthographicSize, bottomLeftCameraBoundary, topRightCameraBoundary);
  OPERATIONS(ClearNullStageObject);
}

void GameStageData::ClearNullStageObject() {
  stageObjects.RemoveWhere([](const StageObject& object) { return !object._template; });
}

// Whoever moves a fixture has to move its letter on the map and its blocked cell too.
void GameStageData::CheckContent(ContentFaults& faults) const {
  struct Cell {
    char letter;
    bool isBlocked = false, isTaken = false;
  };
  const Ref<GameStage> stage = GameStage::LoadGameStage(Name());
  const List<std::string> map = stage ? stage->DrawnMap() : List<std::string>();
  const auto isShort = [this](const std::string& row) { return row.size() <= 2 * static_cast<size_t>(size.x); };
  if (!map.IsEmpty() && (map.Count() != size.y || map.Any(isShort)))
    return faults.Add(fmt::format("its map needs {} rows of a number and {} letters", size.y, size.x));
  for (const std::string& row : map) {
    const int y = std::stoi(row);
    List<Cell> cells;
    for (int x = 0; x < size.x; ++x) cells.Add({row.at(row.size() - 2 * (size.x - x) + 1)});
    for (const TileInformation& tile : tileInformations)
      if (tile.pos.y == y) (tile.type->isColliding ? cells[tile.pos.x].isBlocked : cells[tile.pos.x].isTaken) = true;
    for (const SceneObject* thing : stage->GetObject().ChildObjects())
      for (int x = 0; x < size.x; ++x)
        if (thing->LocalPosition() == ItemGridPositionManager::GetWorldPositionByGrid({x, y})) cells[x].isTaken = true;

    for (int x = 0; x < size.x; ++x) {
      const auto [letter, isBlocked, isTaken] = cells[x];
      // What fills several cells stands in one of them.
      const auto goesOnAt = [&](int other) {
        return std::isalpha(letter) && other >= 0 && other < size.x && cells[other].letter == letter &&
               cells[other].isTaken;
      };
      const std::string cell = fmt::format("cell [{}, {}], '{}' on the map, ", x, y, letter);
      if (letter == '.' && isTaken) faults.Add(cell + "holds something");
      if (letter != '.' && !isTaken && !goesOnAt(x - 1) && !goesOnAt(x + 1)) faults.Add(cell + "is empty");
      if (isBlocked != (std::isupper(letter) || letter == '#'))
        faults.Add(cell + (isBlocked ? "is blocked here" : "is not blocked here"));
    }
  }
}

}  // namespace gearlock
