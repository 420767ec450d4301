#include "game/core/events/GameEvent.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/tutorial/zuEventMonitor.h"

namespace gearlock {

/// Takes the crew home from a battle that it gives up, and a guest from a battle or the map.
class BattleQuitController : public Component {
  ENGINE_CLASS(BattleQuitController, Component)

  void GiveUp() {
    if (Role::IsConnected())
      StartRoutine(CloseRoom());
    else
      _leaveEvent->Raise();
  }

  /// The end of a session leads everybody to the menu. The guests' share of the money has to reach them first.
  Routine CloseRoom() {
    co_await RealSeconds(0.3f);
    if (Role::IsConnected()) Matchmaker::Instance->CancelJoining();
  }

  /// A battle that is left early never tells its end.
  void OnDestroyed() override { zuEventMonitor::IsNowBattle = false; }

  Ref<GameEvent> _leaveEvent;  // without a session
};

DESCRIBE(BattleQuitController) {
  FIELDS(_leaveEvent);
  REQUIRED(_leaveEvent);
  OPERATIONS(GiveUp);
}

}  // namespace gearlock
