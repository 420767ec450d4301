#pragma once
#include "game/core/Core.h"

namespace gearlock {

class ItemResourceData;

/// One projectile kind.
class ItemResDataVar : public DataAsset {
  ENGINE_CLASS(ItemResDataVar, DataAsset)

 public:
  Ref<ItemResourceData> Value;
};

}  // namespace gearlock
