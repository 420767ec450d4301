#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Marks a cell on which nothing should come down.
class StageInvalidLandingPos : public Component {
  ENGINE_CLASS(StageInvalidLandingPos, Component)

 public:
  static const List<Ref<StageInvalidLandingPos>>& ActiveInvalidLandingPos() { return *_activeInvalidLandingPos; }

 private:
  void OnEnabled() override;
  void OnDisabled() override;

  static inline GameLocal<List<Ref<StageInvalidLandingPos>>> _activeInvalidLandingPos;
};

/// A place on the stage that a modifier may fill with an object of its own.
class StagePrefabReplacer : public Component {
  ENGINE_CLASS(StagePrefabReplacer, Component)

 public:
  bool isInteractionPossible = false;
  Vector2Int prefabSize;  // in cells
  int priority = 0;       // among places of one size

 private:
  void OnEnabled() override;
  void OnDisabled() override;
};

}  // namespace gearlock
