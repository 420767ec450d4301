#pragma once
#include "game/core/ui/BaseController.h"

namespace gearlock {

class GameEvent;

/// Owns the world map's model, view and tank, and decides how the map starts.
/// Unfinished: it lifts the curtain and clears the cells, but has no model, view or tank yet.
class WorldMapController : public BaseControllerScenebound {
  ENGINE_CLASS(WorldMapController, BaseControllerScenebound)

 public:
  static inline GameLocal<Ref<WorldMapController>> Instance;

  /// On every peer, when the host opens the curtain.
  void NetworkStartWorldMap();
  /// Clears the map of a session that has ended.
  void CleanmapObj();

 private:
  void OnWake() override;

  Ref<SceneObject> _multiplayerCurtain;  // covers the map until every peer has it
  Ref<GameEvent> _sceneStartEvent;
};

}  // namespace gearlock
