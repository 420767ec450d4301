/*
 * Lists the fields of an order for the engine and copies them one by one.
 */
#include "game/presentation/effects/VFXSpawnerData.h"

namespace gearlock {

DESCRIBE(VFXSpawnerData) {
  FIELDS(ID, VFXResourcePath, TargetTransformParent, TargetLocalPosition, TargetScale, SpawnDataType);
}

// The Record base starts afresh instead of being copied from the original. A new field has to be
// added here too, or copies lose it.
VFXSpawnerData::VFXSpawnerData(const VFXSpawnerData& original)
    : Record(),
      ID(original.ID),
      VFXResourcePath(original.VFXResourcePath),
      TargetTransformParent(original.TargetTransformParent),
      TargetLocalPosition(original.TargetLocalPosition),
      TargetScale(original.TargetScale),
      SpawnDataType(original.SpawnDataType) {}

}  // namespace gearlock
