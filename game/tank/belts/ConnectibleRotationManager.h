#pragma once
#include "game/tank/belts/ConnectibleDirection.h"

namespace gearlock {

struct ConnectibleDirectionTuple {
  Ref<ConnectibleDirection> initialDirection, updatedDirection;
  ENGINE_STRUCT(ConnectibleDirectionTuple, initialDirection, updatedDirection)
};

/// Maps directions to turned ones.
class ConnectibleRotationManager : public Component {
  ENGINE_CLASS(ConnectibleRotationManager, Component)

 public:
  static inline GameLocal<Ref<ConnectibleRotationManager>> instance;

  /// The direction itself when it has no entry.
  Ref<ConnectibleDirection> GetRotatedDirection(Ref<ConnectibleDirection> direction) const;

 private:
  void OnWake() override;

  List<ConnectibleDirectionTuple> connectibleDirectionMap;
};

}  // namespace gearlock
