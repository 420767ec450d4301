#pragma once
#include "game/core/Core.h"
#include "game/core/rules/GameplayEventRequirements.h"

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

/// Puts its own object in its place when the stage is built, if its requirements hold.
class StagePrefabCustomReplacer : public Component {
  ENGINE_CLASS(StagePrefabCustomReplacer, Component)

 public:
  bool IsValid() const;
  void Replace();

 private:
  void OnEnabled() override;

  Ref<SceneObject> targetPrefab;
  Vector2Int prefabSize;                   // in cells; the furniture there gives way
  List<ListRequirement> ListRequirements;  // any one, or none at all
};

}  // namespace gearlock
