#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

/// Owns the world map's model, view and tank, and decides how the map starts.
class WorldMapController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapController, BaseControllerScenebound)

 public:
  static inline GameLocal<Ref<WorldMapController>> Instance;

  /// On every peer, when the host opens the curtain.
  void NetworkStartWorldMap();
  /// Clears the generated map and its view.
  void CleanmapObj();

 private:
  void OnWake() override;
};

}  // namespace gearlock
