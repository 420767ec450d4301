#pragma once
#include "game/core/Core.h"

namespace gearlock {

ENGINE_ENUM(VFXSpawnerDataType, spawn, killOne, killAll);

/// An order to a VFXSpawner. Held as `Shared<VFXSpawnerData>`.
class VFXSpawnerData : public Record {
  ENGINE_CLASS(VFXSpawnerData, Record)

 public:
  VFXSpawnerData() = default;
  VFXSpawnerData(const VFXSpawnerData& original);

  std::string ID;                     // of the spawners that an order to all reaches
  std::string VFXResourcePath;        // of the effect's template
  std::string TargetTransformParent;  // name of the object at or below the spawner to hang it on
  Vector3 TargetLocalPosition;
  Vector3 TargetScale{1, 1, 1};
  VFXSpawnerDataType SpawnDataType = VFXSpawnerDataType::spawn;
};

}  // namespace gearlock
