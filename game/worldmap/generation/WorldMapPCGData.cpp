/*
 * Keeps a section's nodes in one flat list. Links are pointers into that list, so no node may be
 * added once the first link exists.
 */
#include "game/worldmap/generation/WorldMapPCGData.h"

namespace gearlock {

void WorldMapPCGNode::ConnectWith(WorldMapPCGNode& target) {
  // A target in the same column counts as one to the west.
  if (!IsConnectedWith(target)) (target.xPos > xPos ? connectedTo : connectedFrom).Add(&target);
}

bool WorldMapPCGNode::IsConnectedWith(const WorldMapPCGNode& other) const {
  return connectedTo.Contains(&other) || connectedFrom.Contains(&other);
}

WorldMapPCGData::WorldMapPCGData(int width, int laneCount) : width(width), laneCount(laneCount) {
  // Node() relies on this order: with 3 lanes, column 2 and lane 1 are at 2 * 3 + 1 = 7.
  for (int column = 0; column < width; ++column)
    for (int lane = 0; lane < laneCount; ++lane) _nodes.Add({.xPos = column, .yPos = lane});
}

WorldMapPCGNode& WorldMapPCGData::RouteNode(int column) {
  return _nodes[_nodes.FindIndex([&](const WorldMapPCGNode& node) { return node.xPos == column && node.isSaveRoute; })];
}

List<WorldMapPCGNode*> WorldMapPCGData::GetAllActiveNodes(const List<WorldMapPCGNodeType>& types) {
  List<WorldMapPCGNode*> found;
  for (WorldMapPCGNode& node : _nodes)
    if (node.isActive && (types.IsEmpty() || types.Contains(node.nodeType))) found.Add(&node);
  return found;
}

}  // namespace gearlock
