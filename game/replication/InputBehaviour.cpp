/*
 * Samples the controller once a frame and hands the latest sample to the network session when it
 * asks for input. OnStart waits for the first button press; that press creates the controller and
 * makes isReady true, after which OnUpdate keeps the sample fresh. Before that the session gets a
 * default sample.
 */
#include "game/replication/InputBehaviour.h"

#include "engine/input/Input.h"
#include "engine/net/NetworkRunner.h"
#include "game/core/input/InputController.h"

namespace gearlock {

DESCRIBE(InputBehaviour) {}

namespace {
void LogTinted(const std::string& line) { LogInfo("<color=#ff8080>" + line + "</color>"); }
}  // namespace

InputBehaviour::InputBehaviour() = default;
InputBehaviour::~InputBehaviour() = default;

void InputBehaviour::OnStart() {
  Instance = this;
  LogTinted("Listening for button press...");
  setupHandle = Input::Current().OnNextPress({this, [this](Controller*) { OnFirstPress(); }});
}

void InputBehaviour::OnFirstPress() {
  LogTinted("Got keyboard input.");
  _inputController = Make<InputController>(0);
  // Taken at once, so the press that woke this up need not wait for the next update.
  Sample();
}

void InputBehaviour::OnUpdate() {
  if (isReady()) Sample();
}

void InputBehaviour::Sample() {
  const InputController& input = *_inputController;
  _sample = {.Grab = input.GetInputButtonDownByEnum(InputButtons::Action),
             .Held = input.GetInputButtonByEnum(InputButtons::Action),
             .Throw = input.GetInputButtonDownByEnum(InputButtons::Throw),
             .Rotate = input.GetInputButtonDownByEnum(InputButtons::RotateLeft),
             .Attack = input.GetInputButtonDownByEnum(InputButtons::Attack),
             .horizontal_move = input.GetInputAxisByEnum(InputButtons::Horizontal),
             .vertical_move = input.GetInputAxisByEnum(InputButtons::Vertical)};
}

void InputBehaviour::OnInput(Ref<NetworkRunner>, NetworkInput& input) { input.Set(_sample); }

void InputBehaviour::OnDestroyed() {
  // Zero means OnStart never registered the callback, so there is nothing to cancel.
  if (setupHandle != 0) Input::Current().CancelNextPress(setupHandle);
}

}  // namespace gearlock
