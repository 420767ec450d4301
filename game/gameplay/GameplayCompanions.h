#pragma once
#include "game/core/Core.h"

namespace gearlock {

// Small components that stand beside the GameplayManager.

/// Starts the scene in which stages are tried out.
class GameplayLabManager : public Component {
  ENGINE_CLASS(GameplayLabManager, Component)

 private:
  void OnStart() override;
};

/// Loads effects and fills the pool of projectiles before the battle needs them.
class GameplayPreLoadedAssetManager : public Component {
  ENGINE_CLASS(GameplayPreLoadedAssetManager, Component)

 private:
  void OnEnabled() override;
  Routine FillPool();

  List<std::string> _preloadedVFXSpawnerData;
  int _initialItemResourceViewPooled = 12;
};

/// Switches the camera beside it on in stages.
class CameraActivate : public Component {
  ENGINE_CLASS(CameraActivate, Component)

 private:
  void OnEnabled() override { StartRoutine(Activate()); }
  Routine Activate();
};

}  // namespace gearlock
