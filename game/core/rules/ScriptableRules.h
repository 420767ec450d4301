#pragma once
#include "game/core/rules/GameplayEventRequirements.h"

namespace gearlock {

/// One group of requirements as an asset.
class ScriptableRules : public DataAsset {
  ENGINE_CLASS(ScriptableRules, DataAsset)

 public:
  const RequirementGroup& Requirements() const { return _requirements; }

 private:
  RequirementGroup _requirements;
};

/// Fires one of two events at its start, by whether its rule passes.
class ActionByRules : public Component {
  ENGINE_CLASS(ActionByRules, Component)

  void OnStart() override;

  Ref<ScriptableRules> _onStartRule;
  WiredEvent<> _onStartSuccess, _onStartFailed;
};

/// A mark for scene objects.
class GameplayEventRequirementsDrawer : public Component {
  ENGINE_CLASS(GameplayEventRequirementsDrawer, Component)
};

}  // namespace gearlock
