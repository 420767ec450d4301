#pragma once
#include "engine/object/Struct.h"
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(VFXSpawnerDataType, spawn, killOne, killAll);

/// An order to a VFXSpawner.
struct VFXSpawnerData {
  std::string ID;                     // of the spawners that an order to all reaches
  std::string VFXResourcePath;        // of the effect's template
  std::string TargetTransformParent;  // name of the object at or below the spawner to hang it on
  Vector3 TargetLocalPosition;
  Vector3 TargetScale{1, 1, 1};
  VFXSpawnerDataType SpawnDataType = VFXSpawnerDataType::spawn;
  ENGINE_STRUCT(VFXSpawnerData, ID, VFXResourcePath, TargetTransformParent, TargetLocalPosition, TargetScale,
                SpawnDataType)
};

}  // namespace gearlock
