#pragma once
#include "game/core/Core.h"

namespace gearlock {

class PipeAssembler;
class ProjectileScrapController;

/// A floor tile that reacts to what rests on it. Belts and scrap find it by a ray from above, so it needs a collider.
class TileEffector : public Component {
  ENGINE_CLASS(TileEffector, Component)

 public:
  virtual void OnConveyorEnter(Ref<PipeAssembler> enteringConveyor) {}
  virtual void OnConveyorExit(Ref<PipeAssembler> exitingConveyor) {}
  virtual void OnScrapEnter(Ref<ProjectileScrapController> enteringScrap) {}
  virtual void OnScrapExit(Ref<ProjectileScrapController> exitingScrap) {}

  /// Those under something that rests at a position.
  static List<Ref<TileEffector>> Below(const Vector3& position);

 protected:
  /// For belts that the stage has laid on the tile, and that therefore never landed.
  void WelcomeRestingBelts() const;
};

}  // namespace gearlock
