/*
 * Describes a shape's fields to the engine and reports shapes whose roads could not be laid from
 * node to node.
 */
#include "game/worldmap/generation/WorldMapPCGSetting.h"

#include "engine/object/ContentFaults.h"
#include "engine/object/Describe.h"
#include "game/data/definitions/WorldMapSectionData.h"
#include "game/worldmap/generation/WorldMapPCGVisual.h"

namespace gearlock {

DESCRIBE(WorldMapPCGSetting) {
  FIELDS(randomizeEndPointChance, minimumEnemyEncountered, merchantOnDefaultRouteCount, mechanicOnDefaultRouteCount,
         relicOnDefaultRouteCount, relicSpawnChance);
  FIELDS(idealBranchCountFromSafe, branchLengthChance, hardEnemySpawnChance, difficultyAdditionForBranchFromSafe,
         rewardAdditionForBranchFromSafe, merchantChanceOnBranch, mechanicChanceOnBranch, relicChancOnBranch,
         coinChanceOnBranch);
  FIELDS(mapSize, cellNodeLaneDistance, cellNodeXDistance, cellNodeStartX, cellNodeStartLane, mechanicGridPatch);
}

void WorldMapPCGSetting::CheckContent(ContentFaults& faults) const {
  if (mapSize.x < 2 || mapSize.y < 1) faults.Add("a section needs two columns and a lane");
  // An even number of rows shifts a road by whole columns, so that it meets the next node's cell:
  // 4 rows give 2, but 3 would give 1.5.
  if (cellNodeLaneDistance < 2 || cellNodeLaneDistance % 2 != 0)
    faults.Add("lanes have to lie an even number of rows apart");
  // ApplyCellWithRoad moves half a column per row: with lanes 4 rows apart a change takes 2
  // columns, and one more makes 3, the default distance.
  if (cellNodeXDistance < static_cast<float>(cellNodeLaneDistance) / 2 + 1)
    faults.Add("the columns are too close for a road to change lanes");
  if (mapSize.y > 3 || (mapSize.y == 3 && randomizeEndPointChance > 0))
    faults.Add("a road two lanes from the boss could end without reaching it");
}

}  // namespace gearlock
