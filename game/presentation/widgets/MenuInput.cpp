/*
 * Answers menus from two sources: the active set of players, and the system player that
 * FreeControllers gives out. The latter is withheld while a controller counts as disconnected or a
 * cutscene has the controls, and then the players' input alone decides. TakePress uses input up,
 * while Direction just reads it.
 */
#include "game/presentation/widgets/MenuInput.h"

#include "engine/input/Input.h"
#include "engine/input/InputPlayer.h"
#include "game/core/input/InputController.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/CutsceneExtension.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

static InputPlayer* FreeControllers() {
  const bool isHeldBack =
      PauseExtension::GetIsControllerDisconnectedVariable()->Value() || CutsceneExtension::HasControls();
  return isHeldBack ? nullptr : Input::Current().SystemPlayer();
}

bool MenuInput::TakePress(InputButtons button) {
  const bool isPlayers = VariableGetter::GetActivePlayerDataSet()->TakePress(button);
  // The players were asked first and the free controllers are asked regardless, so a press that
  // reached both isn't left over in one.
  return (FreeControllers() && FreeControllers()->TakePress(NameOf(button))) || isPlayers;
}

int MenuInput::Direction(InputButtons axis, float threshold) {
  const InputButtons other = axis == InputButtons::UIHorizontal ? InputButtons::UIVertical : InputButtons::UIHorizontal;
  const auto pointsTo = [&](int sign, float along, float across) {
    // With threshold 0.2, along -0.5 and across 0.3, sign 1 fails and sign -1 passes. An exact
    // diagonal passes for both axes.
    return sign * along >= threshold && sign * along >= std::abs(across);
  };
  // If two people push opposite ways, 1 wins because it is tried first on all sources.
  for (const int sign : {1, -1}) {
    const InputPlayer* free = FreeControllers();
    if (free && pointsTo(sign, free->GetAxis(NameOf(axis)), free->GetAxis(NameOf(other)))) return sign;
    if (VariableGetter::GetActivePlayerDataSet()->AskPlayers([&](const InputController& input) {
          return pointsTo(sign, input.GetInputAxisByEnum(axis), input.GetInputAxisByEnum(other));
        }))
      return sign;
  }
  return 0;
}

}  // namespace gearlock
