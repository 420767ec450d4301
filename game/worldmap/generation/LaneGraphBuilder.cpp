/*
 * Builds the road graph of a section in place, on a grid of columns and lanes. The default route
 * comes first: one node in each column is activated and joined to the next, the columns between
 * the ends are filled from the setting's counts, and the ends become start and boss. Branches are
 * then grown one at a time through inactive nodes until they meet a road again, and their contents
 * are planned against the route nodes they pass by. The route must exist before any branch,
 * because forks, homeward steps and bypassed contents are all read from it.
 */
#include "game/worldmap/generation/LaneGraphBuilder.h"

#include "game/core/util/RandomItem.h"
#include "game/worldmap/generation/BranchPlanner.h"
#include "game/worldmap/generation/WorldMapPCGSetting.h"

namespace gearlock {

using NodeType = WorldMapPCGNodeType;

// Removes what it returns, so repeated calls deal the items out in random order without repeats.
// The list must not be empty.
template <class T>
static T TakeAny(List<T>& items) {
  const int index = Random::Current().Range(0, items.Count());
  const T taken = items[index];
  items.RemoveAt(index);
  return taken;
}

int LaneGraphBuilder::DrawEndPointLane() const {
  const bool isRandom = Random::Current().Unit() < _setting.randomizeEndPointChance;
  return isRandom ? Random::Current().Range(0, _graph.laneCount) : _graph.laneCount / 2;
}

int LaneGraphBuilder::DrawNextLane(int lane) const {
  // The remaining 35 percent is shared by the neighbouring lanes. Of three lanes, the middle one
  // can turn to either side, while lane 0 turns to lane 1 with the whole 35 percent.
  constexpr int kPercentStraight = 65;
  List<int> neighbours;
  if (lane + 1 < _graph.laneCount) neighbours.Add(lane + 1);
  if (lane > 0) neighbours.Add(lane - 1);
  return Random::Current().Range(0, 100) < kPercentStraight || neighbours.IsEmpty() ? lane : RandomItem(neighbours);
}

void LaneGraphBuilder::EstablishDefaultRoute(std::optional<int> startLane) {
  const int lastColumn = _graph.width - 1;
  int lane = startLane ? Clamp(*startLane, 0, _graph.laneCount - 1) : DrawEndPointLane();
  for (int column = 0; column <= lastColumn; ++column) {
    // The last column draws its lane afresh, so the final step may span more than one lane, unlike
    // the steps before it.
    if (column > 0) lane = column == lastColumn ? DrawEndPointLane() : DrawNextLane(lane);
    for (int each = 0; each < _graph.laneCount; ++each) {
      WorldMapPCGNode& node = _graph.Node(column, each);
      // Writes both flags for every lane of the column, so exactly one node per column is left on
      // the route.
      node.isActive = node.isSaveRoute = each == lane;
    }
    if (column > 0) _graph.RouteNode(column - 1).ConnectWith(_graph.Node(column, lane));
  }
  FillDefaultRoute();

  _graph.endNode = &_graph.RouteNode(lastColumn);
  _graph.endNode->isEndSection = true;
  _graph.endNode->nodeType = NodeType::boss;
  _graph.startNode = &_graph.RouteNode(0);
  _graph.startNode->isStartSection = true;
  _graph.startNode->nodeType = NodeType::start;
}

void LaneGraphBuilder::FillDefaultRoute() {
  List<NodeType> pending(_setting.minimumEnemyEncountered, NodeType::enemyWeak);
  pending.AddRange(List<NodeType>(_setting.merchantOnDefaultRouteCount, NodeType::merchant));
  pending.AddRange(List<NodeType>(_setting.mechanicOnDefaultRouteCount, NodeType::mechanic));
  pending.AddRange(List<NodeType>(_setting.relicOnDefaultRouteCount, NodeType::relic));

  for (int column = 1; column < _graph.width - 1; ++column) {
    NodeType& content = _graph.RouteNode(column).nodeType;
    const bool followsEnemy = _graph.RouteNode(column - 1).nodeType == NodeType::enemyWeak;
    const int columnsLeft = _graph.width - 1 - column;
    // An enemy is placed at once unless the column before holds one. Otherwise the chance is
    // pending over columns left: 2 pending with 4 columns left gives 2 in 4, and 3 with 3 is
    // certain. So everything finds a place as long as there are enough columns, though two enemies
    // may then stand side by side.
    if (!followsEnemy && pending.Remove(NodeType::enemyWeak))
      content = NodeType::enemyWeak;
    else if (Random::Current().Range(0, columnsLeft) < pending.Count())
      content = TakeAny(pending);
  }
}

// Branches

void LaneGraphBuilder::GrowBranches() {
  int count = 0;
  // Each pass either counts a branch or marks its fork as failed, and failed forks are not drawn
  // again, so the loop ends. A fork that succeeded may be drawn again while it still has an open
  // neighbour.
  for (WorldMapPCGNode* fork = _graph.startNode; fork && count < _setting.idealBranchCountFromSafe;
       fork = GetRandomSafeNodeWithBranchingPotential()) {
    if (CreateBranchingPathFrom(*fork))
      ++count;
    else
      fork->isBranchingFailed = true;
  }
}

WorldMapPCGNode* LaneGraphBuilder::GetRandomSafeNodeWithBranchingPotential() {
  List<WorldMapPCGNode*> forks;
  for (int column = 0; column < _graph.width - 2; ++column) {
    WorldMapPCGNode& node = _graph.RouteNode(column);
    if (!node.isBranchingFailed && !GetPotentialBranchingInnactiveNode(node).IsEmpty()) forks.Add(&node);
  }
  return forks.IsEmpty() ? nullptr : RandomItem(forks);
}

List<WorldMapPCGNode*> LaneGraphBuilder::GetPotentialBranchingInnactiveNode(const WorldMapPCGNode& from) {
  List<WorldMapPCGNode*> open;
  // The boss column is never offered as open; a branch gets there only by its homeward step.
  if (from.xPos + 1 >= _graph.width - 1) return open;
  for (int lane = std::max(from.yPos - 1, 0); lane <= std::min(from.yPos + 1, _graph.laneCount - 1); ++lane) {
    WorldMapPCGNode& next = _graph.Node(from.xPos + 1, lane);
    if (!next.isActive && !IsPathBlocked(from, lane)) open.Add(&next);
  }
  return open;
}

bool LaneGraphBuilder::IsPathBlocked(const WorldMapPCGNode& from, int toLane) {
  // Going from lane 1 to lane 2 is blocked when lane 2 of this column is already joined to lane 1
  // of the next, as the two roads would form an X. A straight step cannot cross anything.
  return toLane != from.yPos && _graph.Node(from.xPos, toLane).IsConnectedWith(_graph.Node(from.xPos + 1, from.yPos));
}

List<WorldMapPCGNode*> LaneGraphBuilder::WalkBranch(WorldMapPCGNode& fork) {
  List<WorldMapPCGNode*> path;
  for (WorldMapPCGNode* at = &fork; at->xPos + 1 < _graph.width; at = path.Last()) {
    // The curve is asked for the length the branch would reach, starting at 1 for the first step.
    const bool goesOn = Random::Current().Unit() < _setting.branchLengthChance.Evaluate(path.Count() + 1.0f);
    if (const List<WorldMapPCGNode*> open = GetPotentialBranchingInnactiveNode(*at); goesOn && !open.IsEmpty()) {
      path.Add(RandomItem(open));
      continue;
    }
    const int column = at->xPos + 1;
    // Moves at most one lane towards the route: from lane 0 with the route in lane 2, it goes to
    // lane 1. If that step is blocked, the blocking road already ends in the node straight ahead,
    // so stopping there still joins a road.
    const int homeward = Clamp(_graph.RouteNode(column).yPos, at->yPos - 1, at->yPos + 1);
    const bool isBlocked = IsPathBlocked(*at, homeward);
    path.Add(&_graph.Node(column, isBlocked ? at->yPos : homeward));
    if (isBlocked || path.Last()->isSaveRoute) break;
  }
  return path;
}

bool LaneGraphBuilder::CreateBranchingPathFrom(WorldMapPCGNode& fork) {
  constexpr int kLongestMinimum = 10;
  // Counts the leading lengths whose chance is certain. If lengths 1 and 2 are certain and 3 is
  // not, the minimum is 2, and the path needs three nodes because its last one is the rejoining
  // node. A shorter path is refused before the graph is touched.
  int minimum = 0;
  while (minimum < kLongestMinimum && _setting.branchLengthChance.Evaluate(minimum + 1.0f) >= 1) ++minimum;
  List<WorldMapPCGNode*> path = WalkBranch(fork);
  if (path.Count() <= minimum) return false;

  WorldMapPCGNode* previous = &fork;
  for (WorldMapPCGNode* node : path) {
    node->isActive = true;
    std::exchange(previous, node)->ConnectWith(*node);
  }

  path.RemoveAt(path.Count() - 1);  // where it rejoins, it holds nothing of its own
  List<NodeType> bypassed;
  for (const WorldMapPCGNode* node : path) bypassed.Add(_graph.RouteNode(node->xPos).nodeType);
  List<WorldMapNodeBranchInfo> plan = BranchPlanner::Plan(_setting, fork.nodeType, bypassed);
  for (WorldMapPCGNode* node : path) {
    // Slots are dealt in random order, so their place in the plan does not decide their column.
    // Nodes beyond the end of the plan keep the type they had.
    if (plan.IsEmpty()) break;
    const WorldMapNodeBranchInfo slot = TakeAny(plan);
    node->nodeType = slot.type;
    node->difficultyAddition = slot.nodeDifficultyAddition;
    node->rewardValueAddition = slot.nodeRewardAddition;
  }
  return true;
}

}  // namespace gearlock
