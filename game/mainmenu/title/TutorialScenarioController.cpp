#include "engine/object/Describe.h"
#include "game/core/AssetPath.h"
#include "game/core/Core.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/TutorialExtension.h"

namespace gearlock {

/// Starts the first battle of the opening tutorial.
class TutorialScenarioController : public Component {
  ENGINE_CLASS(TutorialScenarioController, Component)

 public:
  void BeginTutorial() {
    const std::string name = TutorialExtension::GetFirstTutorialName() + "1";
    TutorialExtension::GetPlayingTutorialVariable()->SetValue(name);
    if (const Ref<TutorialData> tutorial = TutorialExtension::GetTutorial(name)) {
      tutorial->ApplyEnemy();
      tutorial->ApplyStage();
    }
    BeginBattleEvent()->Raise();
  }

 private:
  ASSET(GameEvent, BeginBattleEvent, "EventTrigger/Main Menu/Trigger_MainMenu_Battle");

  void OnStart() override { TutorialExtension::GetPlayingTutorialVariable()->SetValue(""); }
};
DESCRIBE(TutorialScenarioController) { OPERATIONS(BeginTutorial); }

}  // namespace gearlock
