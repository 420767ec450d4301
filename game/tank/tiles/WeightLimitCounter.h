#pragma once
#include "engine/net/NetworkBehaviour.h"
#include "game/core/Core.h"

namespace gearlock {

/// The panel that shows the load on the weight-limit tiles. One a scene.
/// Unfinished: it only tells that it is there, and counts nothing yet.
class WeightLimitCounter : public NetworkBehaviour {
  ENGINE_CLASS(WeightLimitCounter, NetworkBehaviour)

 public:
  static inline GameLocal<Ref<WeightLimitCounter>> Instance;

 private:
  void OnWake() override { Instance = this; }
  void OnEnabled() override { Instance = this; }
};

}  // namespace gearlock
