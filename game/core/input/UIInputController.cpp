#include "game/core/input/UIInputController.h"

#include "game/core/observable/Variables.h"
#include "game/data/registry/PauseExtension.h"

namespace gearlock {

DESCRIBE(UIInputController) { REQUIRES(InputModule); }

void UIInputController::OnEnabled() {
  _inputModule = Find<InputModule>();
  _inputModule->SetAllowsPointer(true);
  Follow(PauseExtension::GetIsControllerDisconnectedVariable()->OnValueChange(), {this, &Self::OnConnectionChanged});
}

void UIInputController::OnConnectionChanged() {
  _inputModule->SetEnabled(!PauseExtension::GetIsControllerDisconnectedVariable()->Value());
}

}  // namespace gearlock
