#pragma once
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(WorldMapPCGNodeType, empty, start, mechanic, merchant, relic, chest, enemyWeak, enemyStrong, boss,
            actionSectionStart, actionIntersection, coin);

/// A place where a section's roads may meet and an event may stand.
struct WorldMapPCGNode {
  int xPos = 0, yPos = 0;  // column and lane
  bool isActive = true;
  bool isSaveRoute = false;  // on the default route
  bool isStartSection = false, isEndSection = false;
  bool isBranchingFailed = false;
  WorldMapPCGNodeType nodeType = WorldMapPCGNodeType::empty;
  int difficultyAddition = 0, rewardValueAddition = 0;
  List<WorldMapPCGNode*> connectedTo, connectedFrom;  // nodes of the same graph

  // For the scene MapGenerator to show. The generator leaves them 0.
  int lastChoiseDistance = 0, commitmentValue = 0, closestBranchDistance = 0, distanceFromSaveLane = 0;
  int enemyAccumulationMin = 0, enemyAccumulationMax = 0, possibleEnemyMin = 0, possibleEnemyMax = 0;
  int enemyInBranch = 0, possibleMechMax = 0;

  /// Only this node knows of the link.
  void ConnectWith(WorldMapPCGNode& target);
  bool IsConnectedWith(const WorldMapPCGNode& other) const;
};

/// The lane graph of one section. Links are held by their western node.
class WorldMapPCGData : public Record {
 public:
  WorldMapPCGData(int width, int laneCount);
  WorldMapPCGData(const WorldMapPCGData&) = delete;

  WorldMapPCGNode& Node(int column, int lane) { return _nodes[column * laneCount + lane]; }
  WorldMapPCGNode& RouteNode(int column);
  /// Column by column. No types stand for all.
  List<WorldMapPCGNode*> GetAllActiveNodes(const List<WorldMapPCGNodeType>& types = {});

  const int width, laneCount;
  WorldMapPCGNode *startNode = nullptr, *endNode = nullptr;

 private:
  List<WorldMapPCGNode> _nodes;
};

}  // namespace gearlock
