#pragma once
#include "game/core/rules/GameplayEventRequirements.h"
#include "game/data/definitions/TutorialData.h"

namespace gearlock {

class ScriptableRules;

// Tutorials that start when the thing that they explain is first aboard.
#define TUTORIAL(Name)                                          \
  class Name : public TutorialData {                            \
    ENGINE_CLASS(Name, TutorialData)                            \
                                                                \
   public:                                                      \
    bool CheckTutorial(Ref<TutorialController>) const override; \
  }
TUTORIAL(BrokenConveyorTutorialData);
TUTORIAL(HologramTutorialData);
TUTORIAL(PortalTutorialData);
TUTORIAL(TrampolineTutorialData);
TUTORIAL(UpgradeConveyorTutorialData);
TUTORIAL(WeightLimitTutorialData);
#undef TUTORIAL

/// Starts when its requirements pass.
class RuleBaseTutorialData : public TutorialData {
  ENGINE_CLASS(RuleBaseTutorialData, TutorialData)

 public:
  bool CheckTutorial(Ref<TutorialController>) const override;

 private:
  RequirementGroup _requirements;
  Ref<ScriptableRules> _ruleScriptable;  // in their place
};

}  // namespace gearlock
