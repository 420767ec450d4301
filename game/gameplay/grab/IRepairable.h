#pragma once

namespace gearlock {

/// A hazard, damaged spot or broken portal beside a ChannelableComponent.
class IRepairable {
 public:
  virtual ~IRepairable() = default;
  /// On the host, when a peer has seen the repair through. Several peers may report the same repair.
  virtual void FinishRepair() = 0;
};

}  // namespace gearlock
