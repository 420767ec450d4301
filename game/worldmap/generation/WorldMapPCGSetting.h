#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace engine {
class ContentFaults;
}  // namespace engine

namespace gearlock {

class WorldMapGridPatchData;

/// The shape of a generated section: a default route through columns and lanes, and harder, richer branches beside it.
class WorldMapPCGSetting : public DataAsset {
  ENGINE_CLASS(WorldMapPCGSetting, DataAsset)

 public:
  float ExpectedMinutePlayTime() const { return static_cast<float>(minimumEnemyEncountered) * 3.3f; }
  void CheckContent(ContentFaults& faults) const override;

  // The default route.
  float randomizeEndPointChance = 0;  // else it starts and ends in the middle lane
  int minimumEnemyEncountered = 0;    // besides the boss
  int merchantOnDefaultRouteCount = 0, mechanicOnDefaultRouteCount = 0, relicOnDefaultRouteCount = 0;
  Curve relicSpawnChance;  // above 0 at 1: who plays alone finds a gift at the start

  // The branches.
  int idealBranchCountFromSafe = 3;
  Curve branchLengthChance;    // by a branch's length, that it gets so long
  Curve hardEnemySpawnChance;  // by count, that a branch may hold so many
  // Beyond what the part of the route that it passes by is worth.
  int difficultyAdditionForBranchFromSafe = 1, rewardAdditionForBranchFromSafe = 1;
  // Weights of its rewards; 0 forbids one.
  float merchantChanceOnBranch = 0.3f, mechanicChanceOnBranch = 0.3f, relicChancOnBranch = 0.4f,
        coinChanceOnBranch = 0.4f;

  // Where the nodes lie, in cells.
  Vector2Int mapSize{8, 3};  // columns and lanes; counts only where a mission names this setting
  int cellNodeLaneDistance = 4;
  float cellNodeXDistance = 3;
  float cellNodeStartX = 2;    // the road before the first column
  int cellNodeStartLane = -4;  // the row of lane 0
  Ref<WorldMapGridPatchData> mechanicGridPatch;
};

}  // namespace gearlock
