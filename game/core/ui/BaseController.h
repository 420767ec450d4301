#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// Base of controllers that are no components. Held by Shared<T>.
class BaseController : public Record {};

/// Base of the controllers of scenes and screens; they may have replicated members and remote calls.
class BaseControllerScenebound : public NetworkBehaviour {
  ENGINE_CLASS(BaseControllerScenebound, NetworkBehaviour)
};

}  // namespace gearlock
