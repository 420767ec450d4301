#pragma once
#include <optional>

#include "game/worldmap/generation/WorldMapPCGData.h"

namespace gearlock {

class WorldMapPCGSetting;

/// Grows the lane graph of a section: the default route from start to boss, then the branches that leave and rejoin it.
class LaneGraphBuilder {
 public:
  LaneGraphBuilder(const WorldMapPCGSetting& setting, WorldMapPCGData& graph) : _setting(setting), _graph(graph) {}

  void EstablishDefaultRoute(std::optional<int> startLane);
  void GrowBranches();

 private:
  int DrawEndPointLane() const;
  int DrawNextLane(int lane) const;
  void FillDefaultRoute();

  /// Null when there is none.
  WorldMapPCGNode* GetRandomSafeNodeWithBranchingPotential();
  List<WorldMapPCGNode*> GetPotentialBranchingInnactiveNode(const WorldMapPCGNode& from);
  /// The step into the next column would cross a road.
  bool IsPathBlocked(const WorldMapPCGNode& from, int toLane);
  /// Up to the node at which it rejoins.
  List<WorldMapPCGNode*> WalkBranch(WorldMapPCGNode& fork);
  bool CreateBranchingPathFrom(WorldMapPCGNode& fork);

  const WorldMapPCGSetting& _setting;
  WorldMapPCGData& _graph;
};

}  // namespace gearlock
