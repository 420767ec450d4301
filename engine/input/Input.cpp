#include "engine/input/Input.h"

#include <filesystem>
#include <fstream>

#include "engine/asset/Assets.h"
#include "engine/input/SdlEvents.h"
#include "engine/input/VirtualGamepad.h"
#include "engine/object/Log.h"
#include "engine/render/RenderSystem.h"
#include "engine/render/Window.h"
#include "engine/scene/Game.h"
#include "engine/scene/Time.h"

namespace engine {
namespace {

constexpr int kFirstButton = 6;  // a gamepad's axes come first

/// What tells two gamepads of one model apart: a serial number, else the port they hang on, else nothing.
std::string UnitOf(SDL_GameController* device) {
  if (const char* serial = SDL_GameControllerGetSerial(device); serial && *serial)
    return std::string("serial:") + serial;
  const char* path = SDL_GameControllerPath(device);
  if (!path) return {};
  // SDL's path is numbered anew at each plugging in; Linux knows more of the device behind it.
  const auto folder = std::filesystem::path("/sys/class/input") / std::filesystem::path(path).filename() / "device";
  for (const char* name : {"uniq", "phys"}) {
    std::ifstream file(folder / name);
    std::string text;
    if (std::getline(file, text) && !text.empty()) return (name[0] == 'u' ? "serial:" : "port:") + text;
  }
  return {};
}

/// An error ends the one notice alone.
template <class Call>
void Tell(const Controller& about, Call&& call) {
  try {
    call();
  } catch (const std::exception& error) {
    LogError(fmt::format("Error in a notice about {}: {}", about.Name(), error.what()));
  }
}

/// SDL reports the first finger once more, as a mouse.
bool IsEchoOfAFinger(const SDL_Event& event) {
  if (event.type == SDL_MOUSEMOTION) return event.motion.which == SDL_TOUCH_MOUSEID;
  return (event.type == SDL_MOUSEBUTTONDOWN || event.type == SDL_MOUSEBUTTONUP) &&
         event.button.which == SDL_TOUCH_MOUSEID;
}

}  // namespace

struct Input::Devices {
  SdlEvents::Subscription events;
  struct Notice {
    Chain<void(const ControllerNotice&)>* chain;
    ControllerNotice notice;
  };
  std::vector<Notice> notices;
  bool hasChanged = true;

  static void Handle(Input& input, const SDL_Event& event);
  static Controller* Gamepad(Input& input, SDL_JoystickID instance);
  static void PointAt(Input& input, const Vector2& place, uint32_t windowId);
  static void HandleFinger(Input& input, const SDL_TouchFingerEvent& event);
  static void MoveMouse(Input& input, const Finger& finger);
};

ENGINE_SYSTEM_NODE(Input, 10)

Input::Input() : _devices(std::make_unique<Devices>()) {}

Input::~Input() {
  for (const auto& controller : _controllers)
    if (controller->_device) SDL_GameControllerClose(static_cast<SDL_GameController*>(controller->_device));
}

Input& Input::Current() { return Game::Current().Get<Input>(); }

void Input::OnGameStarted() {
  SdlEvents::Start(SDL_INIT_EVENTS | SDL_INIT_GAMECONTROLLER);
  _devices->events = SdlEvents::Subscription([this](const SDL_Event& event) { Devices::Handle(*this, event); });
  const std::string file = Game::Current().Assets().Index().FileAt("input/Controls.json");
  Configure(file.empty() ? InputSetup() : InputSetup::Read(Json::ParseFile(file)));
}

void Input::Configure(InputSetup setup) {
  for (const auto& controller : _controllers)
    if (controller->_device) SDL_GameControllerClose(static_cast<SDL_GameController*>(controller->_device));
  _devices->notices.clear();
  _devices->hasChanged = true;
  _players.clear();
  _controllers.clear();
  _hasTouch = false;

  _setup = std::move(setup);
  _keyboard = Add(ControllerType::Keyboard, "Keyboard", "keyboard", {});
  _mouse = Add(ControllerType::Mouse, "Mouse", "mouse", InputSetup::MouseElements());
  _system.reset(new InputPlayer(*this, -1));
  for (int id = 0; id < _setup.playerCount; ++id) _players.emplace_back(new InputPlayer(*this, id));

  // The first player can begin at once. The system player shares these, so that its prompts can be answered.
  for (Controller* controller : {_keyboard, _mouse}) {
    _system->_held.Add(controller);
    _system->CreateMaps(controller);
    for (const auto& player : _players) player->CreateMaps(controller);
    _players[0]->_held.Add(controller);
  }
  AddCustomControllers(false);
}

Controller* Input::Add(ControllerType type, std::string name, std::string hardwareTypeId,
                       const std::vector<Controller::Element>& elements) {
  _controllers.emplace_back(new Controller(type, std::move(name), std::move(hardwareTypeId), elements));
  return _controllers.back().get();
}

void Input::AddCustomControllers(bool hasTouch) {
  for (const auto& custom : _setup.customControllers) {
    if (custom.needsTouch != hasTouch) continue;
    Controller* controller = Add(ControllerType::Custom, custom.name, custom.hardwareTypeId, custom.elements);
    Hand(*_players[0], controller, true);
    _devices->notices.push_back({&OnControllerConnected, {controller, _players[0].get()}});
  }
}

// ---- What the devices do ----

static Vector2 InPicture(const Vector2& windowPoint) {
  const Window* window = RenderSystem::Current().GetWindow();
  return window ? window->WindowToPicture(windowPoint) : windowPoint;
}

Controller* Input::Devices::Gamepad(Input& input, SDL_JoystickID instance) {
  for (const auto& controller : input._controllers)
    if (controller->_connected && controller->_instance == instance) return controller.get();
  return nullptr;
}

void Input::Devices::Handle(Input& input, const SDL_Event& event) {
  if (IsEchoOfAFinger(event)) return;
  switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      if (!event.key.repeat) input._keyboard->SetElement(event.key.keysym.scancode, event.type == SDL_KEYDOWN ? 1 : 0);
      break;
    case SDL_KEYMAPCHANGED:
      ++input._keyboardLayout;
      break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
      constexpr int order[] = {-1, 0, 2, 1, 3, 4};  // SDL counts left, middle, right
      if (event.button.button < std::size(order))
        input._mouse->SetElement(order[event.button.button], event.type == SDL_MOUSEBUTTONDOWN ? 1 : 0);
      PointAt(input, Vector2Int(event.button.x, event.button.y), event.button.windowID);
      break;
    }
    case SDL_MOUSEMOTION:
      PointAt(input, Vector2Int(event.motion.x, event.motion.y), event.motion.windowID);
      break;
    case SDL_MOUSEWHEEL:
      input._liveWheel += event.wheel.preciseY;
      input._mouse->SetElement(input._mouse->FindElement("wheel"), event.wheel.preciseY);
      break;
    case SDL_CONTROLLERAXISMOTION:
      if (Controller* gamepad = Gamepad(input, event.caxis.which)) {
        const float value = std::max(-1.0f, static_cast<float>(event.caxis.value) / 32767);
        const bool isUpDown =
            event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
        gamepad->SetElement(event.caxis.axis, isUpDown ? -value : value);  // upwards is positive here
      }
      break;
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP:
      if (Controller* gamepad = Gamepad(input, event.cbutton.which))
        gamepad->SetElement(kFirstButton + event.cbutton.button, event.type == SDL_CONTROLLERBUTTONDOWN ? 1 : 0);
      break;
    case SDL_CONTROLLERDEVICEADDED:
      input._devices->hasChanged = true;
      break;
    case SDL_CONTROLLERDEVICEREMOVED:
      input._devices->hasChanged = true;  // it may have taken along the notice of another that came at the same time
      input.PullOut(event.cdevice.which);
      break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
      HandleFinger(input, event.tfinger);
      break;
    default:
      break;
  }
}

/// `place`: in the window's own units.
void Input::Devices::PointAt(Input& input, const Vector2& place, uint32_t windowId) {
  input._isMouseAFinger = false;
  Vector2Int size = RenderSystem::Current().ScreenSize();
  const Vector2 screen = size;
  if (SDL_Window* window = SDL_GetWindowFromID(windowId)) SDL_GetWindowSize(window, &size.x, &size.y);
  input._liveMousePosition =
      InPicture({place.x / std::max(size.x, 1) * screen.x, (1 - place.y / std::max(size.y, 1)) * screen.y});
}

void Input::Devices::HandleFinger(Input& input, const SDL_TouchFingerEvent& event) {
  const Vector2 screen = RenderSystem::Current().ScreenSize();
  const Vector2 position = InPicture({event.x * screen.x, (1 - event.y) * screen.y});
  if (event.type == SDL_FINGERDOWN) {
    Finger finger{event.touchId, event.fingerId, {}, position};
    while (std::any_of(input._fingers.begin(), input._fingers.end(),
                       [&](const Finger& other) { return other.touch.fingerId == finger.touch.fingerId; }))
      ++finger.touch.fingerId;
    finger.touch.position = position;
    finger.isMouse =
        std::all_of(input._fingers.begin(), input._fingers.end(), [](const Finger& other) { return other.isOver; });
    input._fingers.push_back(finger);
    MoveMouse(input, finger);
    return;
  }
  for (Finger& finger : input._fingers) {
    if (finger.device != event.touchId || finger.finger != event.fingerId || finger.isOver) continue;
    finger.live = position;
    finger.isOver = event.type == SDL_FINGERUP;
    MoveMouse(input, finger);
  }
}

void Input::Devices::MoveMouse(Input& input, const Finger& finger) {
  if (!finger.isMouse) return;
  input._isMouseAFinger = true;
  input._liveMousePosition = finger.live;
  input._mouse->SetElement(0, finger.isOver ? 0 : 1);
}

// ---- Gamepads come and go ----

void Input::FindGamepads() {
  // The numbers in SDL's notices shift when several devices change at once, so all are looked through.
  for (int index = 0; index < SDL_NumJoysticks(); ++index) {
    const SDL_JoystickID instance = SDL_JoystickGetDeviceInstanceID(index);
    if (instance >= 0 && SDL_IsGameController(index) && !Devices::Gamepad(*this, instance)) PlugIn(index, instance);
  }
}

/// The same gamepad from before. When it may be any of several, it is nobody's, and whoever has lost theirs still
/// misses it.
Controller* Input::FindKnown(const std::string& model, const std::string& unit) {
  List<Controller*> same, alike;
  for (const auto& known : _controllers) {
    if (known->_hardwareTypeId != model) continue;
    const bool isSame = !unit.empty() && known->_unit == unit;
    if (isSame && !known->_connected) same.Add(known.get());  // all those on one receiver may be
    // Also one in use, which has just got a cable.
    if (!isSame && !(unit.starts_with("serial:") && known->_unit.starts_with("serial:"))) alike.Add(known.get());
  }
  List<Controller*>& found = same.IsEmpty() ? alike : same;
  const bool isSure = found.Count() == 1;
  found.RemoveWhere([&](const Controller* known) { return known->_connected || !(isSure || _system->Has(known)); });
  return found.IsEmpty() ? nullptr : found.First();
}

void Input::PlugIn(int deviceIndex, int instance) {
  if (VirtualGamepad::IsInAnotherGame(instance)) return;
  SDL_GameController* device = SDL_GameControllerOpen(deviceIndex);
  if (!device) return;
  char model[33] = {};
  SDL_JoystickGetGUIDString(SDL_JoystickGetGUID(SDL_GameControllerGetJoystick(device)), model, sizeof model);
  const std::string unit = UnitOf(device);
  Controller* gamepad = FindKnown(model, unit);
  if (!gamepad) {
    const char* name = SDL_GameControllerName(device);
    gamepad = Add(ControllerType::Joystick, name ? name : "Gamepad", model, InputSetup::GamepadElements());
    _system->_held.Add(gamepad);
    _system->CreateMaps(gamepad);
  }
  gamepad->_device = device;
  gamepad->_instance = instance;
  gamepad->_unit = unit;
  gamepad->_connected = true;
  InputPlayer* const holder = HolderOf(gamepad);
  _devices->notices.push_back({&holder->OnControllerAdded, {gamepad, holder}});
  _devices->notices.push_back({&OnControllerConnected, {gamepad, holder}});
}

void Input::PullOut(int instance) {
  Controller* gamepad = Devices::Gamepad(*this, instance);
  if (!gamepad) return;
  SDL_GameControllerClose(static_cast<SDL_GameController*>(gamepad->_device));
  gamepad->_device = nullptr;
  gamepad->_instance = -1;
  gamepad->_connected = false;
  gamepad->Rest();
  _devices->notices.push_back({&OnControllerDisconnected, {gamepad, HolderOf(gamepad)}});
}

void Input::Hand(InputPlayer& player, Controller* controller, bool takeFromOthers) {
  if (takeFromOthers) {
    if (&player != _system.get()) _system->_held.Remove(controller);
    for (const auto& other : _players)
      if (other.get() != &player) other->_held.Remove(controller);
  }
  if (player._held.Contains(controller)) return;
  player._held.Add(controller);
  player.CreateMaps(controller);
  _devices->notices.push_back({&player.OnControllerAdded, {controller, &player}});
}

InputPlayer* Input::GetPlayer(int id) const { return id >= 0 && id < PlayerCount() ? _players[id].get() : nullptr; }

List<InputPlayer*> Input::Everybody() const {
  List<InputPlayer*> all;
  for (const auto& player : _players) all.Add(player.get());
  all.Add(_system.get());
  return all;
}

bool Input::IgnoresFreeGamepads() const {
  const auto playing = std::ranges::count_if(_players, [](const auto& player) { return player->_isPlaying; });
  return playing > 1 && !hearsFreeGamepads;
}

InputPlayer* Input::HolderOf(const Controller* controller) const {
  for (const auto& player : _players)
    if (player->Has(controller)) return player.get();
  return _system->Has(controller) ? _system.get() : nullptr;
}

List<Controller*> Input::Controllers() const {
  List<Controller*> plugged;
  for (const auto& controller : _controllers)
    if (controller->_connected) plugged.Add(controller.get());
  return plugged;
}

List<Controller*> Input::Controllers(ControllerType type) const {
  List<Controller*> found = Controllers();
  found.RemoveWhere([&](const Controller* controller) { return controller->Type() != type; });
  return found;
}

void Input::Vibrate(Controller& gamepad) {
  double end = 0;
  float levels[2] = {};
  for (int motor = 0; motor < 2; ++motor) {
    if (gamepad._motors[motor].end <= _now) continue;
    levels[motor] = gamepad._motors[motor].level;
    end = std::max(end, gamepad._motors[motor].end);
  }
  SDL_GameControllerRumble(static_cast<SDL_GameController*>(gamepad._device), static_cast<Uint16>(levels[0] * 0xFFFF),
                           static_cast<Uint16>(levels[1] * 0xFFFF),
                           static_cast<Uint32>(std::max(0.0, end - _now) * 1000));
}

// ---- One frame ----

/// Nobody holds a stick or button for so long without pressing another while other controllers are in use.
bool Input::IsForgotten(const Controller& controller) const {
  constexpr double kLongest = 30;  // seconds
  if (controller._type != ControllerType::Joystick || controller._isStirred) return false;
  return std::ranges::any_of(_controllers,
                             [&](const auto& other) { return other->_lastActive > controller._lastActive + kLongest; });
}

void Input::SampleInput() {
  const double realTime = Time::RealNow();
  SdlEvents::Pump();
  if (std::exchange(_devices->hasChanged, false)) FindGamepads();
  if (!_hasTouch && (SDL_GetNumTouchDevices() > 0 || !_fingers.empty())) AddCustomControllers(_hasTouch = true);

  Controller* pressed = nullptr;
  for (const auto& controller : _controllers) {
    controller->Sample(IsForgotten(*controller));
    if (std::exchange(controller->_isStirred, false)) {
      if (controller.get() != _mouse || !_isMouseAFinger) controller->_lastActive = Time::Current().unscaledNow;
      if (!pressed) pressed = controller.get();
    }
    if (!controller->_connected) continue;
    for (Controller::Motor& motor : controller->_motors) {
      if (motor.end <= _now || motor.end > realTime) continue;
      _now = realTime;
      Vibrate(*controller);  // one motor rests, the other may go on
    }
  }
  _now = realTime;
  _hasMouseMoved = std::exchange(_mousePosition, _liveMousePosition) != _liveMousePosition;
  if (Game::Current().Settings().hasWindow) {
    // While others are in use, a resting pointer would only lie over the game.
    if ((_hasMouseMoved || pressed == _mouse) && !_isMouseAFinger)
      SDL_ShowCursor(SDL_ENABLE);
    else if (pressed)
      SDL_ShowCursor(SDL_DISABLE);
  }
  _wheel = std::exchange(_liveWheel, 0.0f);
  SampleTouches();
  for (const auto& player : _players) player->Sample();
  _system->Sample();

  for (const auto& [chain, notice] : std::exchange(_devices->notices, {}))
    Tell(*notice.controller, [&] { chain->Invoke(notice); });
  for (const int last = _lastWaiting; pressed && !_waiting.empty() && _waiting.front().handle <= last;) {
    const Waiting waiting = std::move(_waiting.front());
    _waiting.erase(_waiting.begin());
    Tell(*pressed, [&] { waiting.callback(pressed); });
  }
}

void Input::SampleTouches() {
  std::erase_if(_fingers, [](const Finger& finger) {
    return finger.touch.phase == TouchPhase::Ended || finger.touch.phase == TouchPhase::Canceled;
  });
  _touches.Clear();
  for (Finger& finger : _fingers) {
    Touch& touch = finger.touch;
    touch.deltaPosition = finger.live - touch.position;
    touch.position = finger.live;
    // A tap shorter than a frame begins in one frame and ends in the next.
    if (std::exchange(finger.isNew, false)) {
      touch.phase = TouchPhase::Began;
      touch.deltaPosition = {};
    } else if (finger.isOver) {
      touch.phase = TouchPhase::Ended;
    } else {
      touch.phase = touch.deltaPosition == Vector2() ? TouchPhase::Stationary : TouchPhase::Moved;
    }
    _touches.Add(touch);
    _lastTouch = Time::Current().unscaledNow;
  }
}

List<KeyCode> Input::KeysDown() const {
  List<KeyCode> keys;
  for (int key = 0; key < _keyboard->ElementCount(); ++key)
    if (_keyboard->WasPressed(key)) keys.Add(static_cast<KeyCode>(key));
  return keys;
}

bool Input::IsAnyHeld() const {
  for (const auto& controller : _controllers)
    for (int element = 0; element < controller->ElementCount(); ++element)
      if (!controller->IsAxis(element) && controller->Value(element) != 0) return true;
  return false;
}

bool Input::IsAnyDown() const {
  return std::ranges::any_of(_controllers, [](const auto& controller) { return controller->WasAnyPressed(); });
}

int Input::OnNextPress(Callback<void(Controller*)> callback) {
  _waiting.push_back({++_lastWaiting, std::move(callback)});
  return _lastWaiting;
}

void Input::CancelNextPress(int handle) {
  std::erase_if(_waiting, [&](const Waiting& waiting) { return waiting.handle == handle; });
}

}  // namespace engine
