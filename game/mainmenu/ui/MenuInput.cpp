#include "game/mainmenu/ui/MenuInput.h"

#include "engine/input/Input.h"
#include "engine/input/InputPlayer.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/story/cutscene/CutsceneExtension.h"

namespace gearlock {

static const InputPlayer* FreeControllers() {
  const bool isHeldBack =
      PauseExtension::GetIsControllerDisconnectedVariable()->Value() || CutsceneExtension::HasControls();
  return isHeldBack ? nullptr : Input::Current().SystemPlayer();
}

bool MenuInput::IsDown(InputButtons button) {
  if (VariableGetter::GetActivePlayerDataSet()->IsAnyButtonDown(button)) return true;
  return FreeControllers() && FreeControllers()->GetButtonDown(NameOf(button));
}

int MenuInput::Direction(InputButtons axis, float threshold) {
  const Ref<PlayerDataSet> players = VariableGetter::GetActivePlayerDataSet();
  const float free = FreeControllers() ? FreeControllers()->GetAxis(NameOf(axis)) : 0;
  if (free >= threshold || players->GetAxisValue(axis, {threshold, 1})) return 1;
  if (free <= -threshold || players->GetAxisValue(axis, {-1, -threshold})) return -1;
  return 0;
}

}  // namespace gearlock
