#include "engine/input/Input.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/scenes/SceneTransitionController.h"
#include "game/scenes/startup/InitiatorFunction.h"

namespace gearlock {

/// Lets the game begin with a scene that is usually reached through the loading scene and the menu, by making up for
/// them. It has the immediate form alone.
class DirectStartInitiator : public InitiatorFunction {
  ENGINE_CLASS(DirectStartInitiator, InitiatorFunction)

  void Execute(Ref<GameInitiator> initiator) override {
    if (!SceneTransitionController::Instance)
      for (const Ref<InitiatorFunction>& step : _loadingSteps) step->Execute(initiator);
    if (VariableGetter::GetActivePlayerDataSet()->items.IsEmpty()) SeatPlayers();
  }

  /// The keyboard is the first player, and every gamepad another.
  static void SeatPlayers() {
    const Input& input = Input::Current();
    Seat({input.Keyboard(), input.Mouse()});
    for (Controller* gamepad : input.SystemPlayer()->Controllers(ControllerType::Joystick)) Seat({gamepad});
  }

  static void Seat(const List<Controller*>& controllers) {
    PlayerDataSet& seated = *VariableGetter::GetActivePlayerDataSet();
    const Ref<PlayerDataVariable> player = VariableGetter::GetPlayerData(seated.ActivePlayerCount() + 1);
    if (!player) return;
    for (Controller* controller : controllers) player->Player()->AddController(controller);
    seated.Add(player);
  }

  List<Ref<InitiatorFunction>> _loadingSteps;
};

DESCRIBE(DirectStartInitiator) { FIELDS(_loadingSteps); }

}  // namespace gearlock
