#pragma once

namespace gearlock {

/// A part of a stage that finds the objects it works with by itself.
class IReferenceHolder {
 public:
  virtual ~IReferenceHolder() = default;
  virtual void InstallReference() = 0;
};

}  // namespace gearlock
