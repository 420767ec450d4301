#include "game/core/events/GameEvent.h"
#include "game/data/registry/zuEventMonitor.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/scenes/pause/PauseListItemController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

/// A guest has no pause screen, and so no other way to the settings, out of a battle or off the map. Beside the
/// question stands what the host's screen lists.
class GuestLeaveOffer : public Component {
  ENGINE_CLASS(GuestLeaveOffer, Component)

  void Ask() {
    if (!CanLeave() || UIConfirmationController::IsOpen() || zuEventMonitor::IsUISetting) return;
    List<ChoiceData> answers{{{}, GameTextManager::GetText("confirmation-no")},
                             {{this, &Self::Leave}, GameTextManager::GetText("confirmation-yes")}};
    if (_settingRequestTrigger)
      answers.Add({{this, [this] { _settingRequestTrigger->Raise(); }}, GameTextManager::GetText("setting-title")});
    ButtonChoiceVariable::Get()->ShowConfirmation(GameTextManager::GetText("pause-guest"), answers, 0, 0,
                                                  {this, [this] { return IsActiveAndEnabled() && CanLeave(); }});
    // While the host pauses on the map they are in sight already.
    if (_belongings && !SceneManager::FindFirst<PauseListItemController>()) _shown = Copy(_belongings);
  }

  static bool CanLeave() { return Role::IsConnected() && !Role::IsHost() && !Matchmaker::Instance->IsGameFinished(); }

  /// The end of a session leads to the menu.
  void Leave() {
    if (Role::IsConnected()) Matchmaker::Instance->CancelJoining();
  }

  void OnLateUpdate() override {
    if (_shown && !UIConfirmationController::IsOpen()) Destroy(_shown);
  }

  // Where the run is on:
  Ref<GameEvent> _settingRequestTrigger;
  Ref<SceneObject> _belongings;  // a template

  Ref<SceneObject> _shown;
};

DESCRIBE(GuestLeaveOffer) {
  FIELDS(_settingRequestTrigger, _belongings);
  OPERATIONS(Ask);
}

}  // namespace gearlock
