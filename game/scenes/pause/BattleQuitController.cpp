#include "game/core/events/GameEvent.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/gameplay/GameplayManager.h"

namespace gearlock {

/// Loses the battle that a crew gives up, and ends a lesson without a defeat.
class BattleQuitController : public Component {
  ENGINE_CLASS(BattleQuitController, Component)

  void GiveUp() {
    if (TutorialExtension::IsInFirstTutorial())
      _leaveEvent->Raise();
    else
      GameplayManager::Instance()->InstantLose();
  }

  /// A battle that is left early never tells its end.
  void OnDestroyed() override { zuEventMonitor::IsNowBattle = false; }

  Ref<GameEvent> _leaveEvent;
};

DESCRIBE(BattleQuitController) {
  FIELDS(_leaveEvent);
  REQUIRED(_leaveEvent);
  OPERATIONS(GiveUp);
}

}  // namespace gearlock
