#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A kind of item, told by its identity: scrap, belt pieces …
class GrabableType : public DataAsset {
  ENGINE_CLASS(GrabableType, DataAsset)
};

}  // namespace gearlock
