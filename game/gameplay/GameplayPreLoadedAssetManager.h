#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Loads effects and fills the pool of projectiles before the battle needs them.
class GameplayPreLoadedAssetManager : public Component {
  ENGINE_CLASS(GameplayPreLoadedAssetManager, Component)

 private:
  void OnEnabled() override;
  Routine FillPool();

  List<std::string> _preloadedVFXSpawnerData;
  int _initialItemResourceViewPooled = 12;
};

}  // namespace gearlock
