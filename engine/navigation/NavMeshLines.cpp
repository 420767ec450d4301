/*
 * Draws the sides of the mesh's polygons as lines, and does so again when the mesh's version has
 * changed.
 */
#include "engine/navigation/NavMeshLines.h"

#include "engine/navigation/NavTiles.h"
#include "engine/navigation/NavigationSystem.h"
#include "engine/object/Describe.h"

namespace engine {

DESCRIBE(NavMeshLines) {}

void NavMeshLines::OnLateUpdate() {
  NavigationSystem& navigation = NavigationSystem::Current();
  // Fetched before the versions are compared, because this call brings the mesh up to date and
  // raises the version.
  const NavTiles& tiles = navigation.Tiles();
  if (std::exchange(_shownVersion, navigation.Version()) == navigation.Version()) return;
  lines.Clear();
  for (const auto& [from, to] : tiles.Sides()) lines.Add({from, to});
}

}  // namespace engine
