#pragma once
#include "game/core/Core.h"

namespace gearlock {

class BaseControllerScenebound;

/// A controller whose scene persists: going there activates the controller's object instead of loading anything.
class ISceneController {
 public:
  virtual ~ISceneController() = default;
  virtual std::string GetSceneName() = 0;
  virtual Ref<BaseControllerScenebound> GetSceneController() = 0;
};

}  // namespace gearlock
