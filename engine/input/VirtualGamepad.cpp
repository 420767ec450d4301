/*
 * Attaches a virtual joystick to SDL and drives it, so that its input arrives the way a device's
 * does. The constructor attaches and opens it, SetButton and SetAxis change its state, and SDL
 * reports rumble through a callback that fills the values HeavyMotor and LightMotor return. A
 * table shared by all pads notes which game was current when each was made.
 */
#include "engine/input/VirtualGamepad.h"

#include <stdexcept>

#include "engine/input/SdlEvents.h"
#include "engine/scene/Game.h"

namespace engine {

// A pad made while no game is current gets no entry, and IsInAnotherGame then answers false for it
// everywhere.
static std::unordered_map<SDL_JoystickID, const Game*> gameOfPad;

// Lives on the heap because SDL holds its address as userdata for the rumble callback; moving a
// VirtualGamepad leaves that address as it is.
struct VirtualGamepad::Device {
  SDL_JoystickID instance = -1;
  SDL_Joystick* joystick = nullptr;
  int done = 0;  // what SDL takes for a motor that obeys
  float motors[2] = {};
};

VirtualGamepad::VirtualGamepad(const char* model) : _device(std::make_unique<Device>()) {
  // Without a window that has the focus SDL drops what gamepads say.
  SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
  SdlEvents::Start(SDL_INIT_GAMECONTROLLER);
  SDL_VirtualJoystickDesc description{};
  description.version = SDL_VIRTUAL_JOYSTICK_DESC_VERSION;
  description.type = SDL_JOYSTICK_TYPE_GAMECONTROLLER;
  description.naxes = SDL_CONTROLLER_AXIS_MAX;
  description.nbuttons = SDL_CONTROLLER_BUTTON_MAX;
  description.name = model;
  description.userdata = _device.get();
  description.Rumble = [](void* device, Uint16 heavy, Uint16 light) {
    static_cast<Device*>(device)->motors[0] = static_cast<float>(heavy) / 0xFFFF;
    static_cast<Device*>(device)->motors[1] = static_cast<float>(light) / 0xFFFF;
    return static_cast<Device*>(device)->done;
  };
  const int index = SDL_JoystickAttachVirtualEx(&description);
  if (index < 0) throw std::runtime_error(std::string("no virtual gamepad: ") + SDL_GetError());
  // A device index shifts as devices come and go, while the instance id stays, so the id is what
  // is kept.
  _device->instance = SDL_JoystickGetDeviceInstanceID(index);
  _device->joystick = SDL_JoystickOpen(index);
  // Where SDL 2 is a layer over SDL 3, it takes 0 for a failure, and would forget to stop the motor.
  if (SDL_JoystickRumble(_device->joystick, 1, 1, 0) != 0) _device->done = 1;
  // The trial rumble above ran through the callback and left 1/65535 in each motor; a new pad has
  // to read 0.
  std::ranges::fill(_device->motors, 0.0f);
  if (const Game* game = Game::CurrentOrNull()) gameOfPad[_device->instance] = game;
}

bool VirtualGamepad::IsInAnotherGame(int instance) {
  const auto found = gameOfPad.find(instance);
  return found != gameOfPad.end() && found->second != Game::CurrentOrNull();
}

VirtualGamepad::~VirtualGamepad() {
  // A moved-from pad has no device left to unplug.
  if (!_device) return;
  gameOfPad.erase(_device->instance);
  SDL_JoystickClose(_device->joystick);
  // Detaching wants the present index, which may differ from the one at attaching, so the id is
  // searched for.
  for (int index = 0; index < SDL_NumJoysticks(); ++index) {
    if (SDL_JoystickGetDeviceInstanceID(index) != _device->instance) continue;
    SDL_JoystickDetachVirtual(index);
    break;
  }
}

VirtualGamepad::VirtualGamepad(VirtualGamepad&&) noexcept = default;
VirtualGamepad& VirtualGamepad::operator=(VirtualGamepad&& other) noexcept {
  // The former device passes to `other` and stays plugged in until that is destroyed.
  std::swap(_device, other._device);
  return *this;
}

void VirtualGamepad::SetButton(std::string_view name, bool down) {
  const auto button = SDL_GameControllerGetButtonFromString(std::string(name).c_str());
  if (button == SDL_CONTROLLER_BUTTON_INVALID)
    throw std::runtime_error(fmt::format("a gamepad has no button \"{}\"", name));
  SDL_JoystickSetVirtualButton(_device->joystick, button, down);
}

void VirtualGamepad::SetAxis(std::string_view name, float value) {
  const auto axis = SDL_GameControllerGetAxisFromString(std::string(name).c_str());
  if (axis == SDL_CONTROLLER_AXIS_INVALID) throw std::runtime_error(fmt::format("a gamepad has no axis \"{}\"", name));
  // SDL counts downwards as positive, so 1 on "lefty" is sent as -32767.
  if (name.ends_with('y')) value = -value;
  // Stretches 0..1 to -1..1: 0.5, a trigger pulled halfway, becomes 0.
  if (name.ends_with("trigger")) value = value * 2 - 1;  // a trigger at rest stands at its lower end
  SDL_JoystickSetVirtualAxis(_device->joystick, axis, static_cast<Sint16>(std::clamp(value, -1.0f, 1.0f) * 32767));
}

float VirtualGamepad::HeavyMotor() const { return _device->motors[0]; }
float VirtualGamepad::LightMotor() const { return _device->motors[1]; }

}  // namespace engine
