#include "game/data/definitions/ButtonChoiceVariable.h"
#include "game/presentation/screens/UIConfirmationController.h"
#include "game/presentation/text/GameTextManager.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"

namespace gearlock {

/// A guest has no pause screen, and so no other way out of a battle or off the map.
class GuestLeaveOffer : public Component {
  ENGINE_CLASS(GuestLeaveOffer, Component)

  // The question goes with the battle that it is about.
  void OnDisabled() override { UIConfirmationController::ForceClose(); }

  void Ask() {
    if (CanLeave() && !UIConfirmationController::IsOpen())
      ButtonChoiceVariable::Get()->Ask(
          {.Text = GameTextManager::GetText("pause-guest"), .OnYes = {this, &Self::Leave}});
  }

  bool CanLeave() const {
    return IsActiveAndEnabled() && Role::IsConnected() && !Role::IsHost() && !Matchmaker::Instance->IsGameFinished();
  }

  /// The host may have ended the session while the question was open.
  void Leave() {
    if (CanLeave()) Matchmaker::Instance->CancelJoining();
  }
};

DESCRIBE(GuestLeaveOffer) { OPERATIONS(Ask); }

}  // namespace gearlock
