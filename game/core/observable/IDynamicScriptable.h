#pragma once

namespace gearlock {

/// A data asset with run-time state that a scene's start-up clears when it begins and when it ends.
class IDynamicScriptable {
 public:
  virtual ~IDynamicScriptable() = default;
  virtual void Clear() = 0;
};

}  // namespace gearlock
