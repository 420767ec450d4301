#include "game/presentation/screens/UIConfirmationController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/scenes/pause/PauseListItemController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

/// A guest has no pause screen, and so no other way out of a battle or off the map. Beside the question stands what the
/// host's screen lists.
class GuestLeaveOffer : public Component {
  ENGINE_CLASS(GuestLeaveOffer, Component)

  void Ask() {
    const bool isGuest = Role::IsConnected() && Role::IsClient();  // with the host gone, the menu is on its way
    if (!isGuest || UIConfirmationController::IsOpen() || Matchmaker::Instance->IsGameFinished()) return;
    ButtonChoiceVariable::Get()->ShowConfirmation(
        GameTextManager::GetText("pause-guest"),
        {{{}, GameTextManager::GetText("confirmation-no")},
         {{this, &Self::Leave}, GameTextManager::GetText("confirmation-yes")}},
        0);
    // While the host pauses on the map they are in sight already.
    if (!SceneManager::FindFirst<PauseListItemController>()) _shown = Copy(_belongings);
  }

  /// The end of a session leads to the menu.
  void Leave() {
    if (Role::IsConnected()) Matchmaker::Instance->CancelJoining();
  }

  void OnLateUpdate() override {
    if (_shown && !UIConfirmationController::IsOpen()) Destroy(_shown);
  }

  Ref<SceneObject> _belongings;  // a template
  Ref<SceneObject> _shown;
};

DESCRIBE(GuestLeaveOffer) {
  FIELDS(_belongings);
  REQUIRED(_belongings);
  OPERATIONS(Ask);
}

}  // namespace gearlock
