#include "game/core/events/GameEvent.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/story/text/GameTextManager.h"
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

  /// A guest has no pause screen, and so no other way out.
  void OfferGuestToLeave() {
    if (!Role::IsClient() || Time::FrameCount() <= _lastQuestionFrame + 1) return;
    ButtonChoiceVariable::Get()->ShowConfirmation(
        GameTextManager::GetText("pause-guest"),
        {{{}, GameTextManager::GetText("confirmation-no")},
         {{this, &Self::GiveUp}, GameTextManager::GetText("confirmation-yes")}},
        0);
  }

  void OnLateUpdate() override {
    if (UIConfirmationController::IsOpen()) _lastQuestionFrame = Time::FrameCount();
  }

  /// A battle that is left early never tells its end.
  void OnDestroyed() override { zuEventMonitor::IsNowBattle = false; }

  Ref<GameEvent> _leaveEvent;  // without a session

  int _lastQuestionFrame = 0;  // Escape cancels the question, and must not ask it again
};

DESCRIBE(BattleQuitController) {
  FIELDS(_leaveEvent);
  REQUIRED(_leaveEvent);
  OPERATIONS(GiveUp, OfferGuestToLeave);
}

}  // namespace gearlock
