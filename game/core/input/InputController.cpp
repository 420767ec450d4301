#include "game/core/input/InputController.h"

#include "engine/input/Input.h"
#include "game/core/input/InputData.h"

namespace gearlock {

InputController::InputController(int playerID) : _playerID(playerID), _inputData(InputData::Get()) {}

InputPlayer* InputController::player() const { return Input::Current().GetPlayer(_playerID); }

float InputController::GetInputAxis(int actionId) const { return CanRead() ? player()->GetAxis(actionId) : 0; }
bool InputController::GetInputButtonDown(int actionId) const { return CanRead() && player()->GetButtonDown(actionId); }
bool InputController::GetInputButtonByEnum(int actionId) const { return CanRead() && player()->GetButton(actionId); }

bool InputController::TakePress(InputButtons button) const {
  return CanRead() && player()->TakePress(ActionOf(button));
}

bool InputController::IsUsingVirtualController() const {
  const Controller* last = player() ? player()->LastActiveController() : nullptr;
  return last && last->HardwareTypeId() == virtualControllerGuid;
}

int InputController::ActionOf(InputButtons button) const {
  return _inputData ? _inputData->GetInputIntByEnum(button) : -1;
}

bool InputController::CanRead() const { return _inputData && player(); }

}  // namespace gearlock
