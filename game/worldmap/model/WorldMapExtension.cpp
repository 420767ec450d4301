/*
 * Reads the tank's scene object from its shared variable, so an unset variable gives no position
 * instead of a false one.
 */
#include "game/worldmap/model/WorldMapExtension.h"

#include "game/data/registry/GameObjectVariable.h"

namespace gearlock {

std::optional<Vector3> WorldMapExtension::TankPosition() {
  const Ref<SceneObject> tank = GetWorldTankVariable()->Value();
  if (!tank) return std::nullopt;
  return tank->Position();
}

}  // namespace gearlock
