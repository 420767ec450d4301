#include "engine/input/Controller.h"

namespace engine {
namespace {
constexpr float kPressed = 0.5f;
constexpr float kDeadZone = 0.25f;  // share of a stick's way that worn sticks wander by themselves
}  // namespace

Controller::Controller(ControllerType type, std::string name, std::string hardwareTypeId, std::vector<Element> elements)
    : _type(type), _name(std::move(name)), _hardwareTypeId(std::move(hardwareTypeId)), _elements(std::move(elements)) {
  _states.resize(type == ControllerType::Keyboard ? static_cast<size_t>(KeyCode::Limit) : _elements.size());
}

std::string Controller::ElementName(int element) const {
  if (!Has(element)) return {};
  return _type == ControllerType::Keyboard ? KeyName(static_cast<KeyCode>(element)) : _elements[element].name;
}

bool Controller::IsAxis(int element) const {
  return Has(element) && _type != ControllerType::Keyboard && _elements[element].isAxis;
}

int Controller::FindElement(std::string_view name) const {
  if (_type == ControllerType::Keyboard) {
    const KeyCode key = KeyByName(name);
    return key == KeyCode::None ? -1 : static_cast<int>(key);
  }
  for (size_t i = 0; i < _elements.size(); ++i)
    if (_elements[i].name == name) return static_cast<int>(i);
  return -1;
}

bool Controller::WasAnyPressed() const {
  for (int element = 0; element < ElementCount(); ++element)
    if (!IsAxis(element) && WasPressed(element)) return true;
  return false;
}

void Controller::SetElement(int element, float value) {
  if (!Has(element) || !std::isfinite(value)) return;
  State& state = _states[element];
  value = std::clamp(value, -1.0f, 1.0f);
  if (std::abs(value) >= kPressed && std::abs(state.live) < kPressed) {
    state.tap = value;
    _isStirred = true;
  }
  state.live = value;
}

void Controller::Sample(bool isForgotten) {
  for (State& state : _states) {
    state.before = state.now;
    state.pressed = state.tap != 0;
    // A tap that began and ended since the last frame still shows for one frame.
    state.now = state.pressed && std::abs(state.live) < kPressed ? state.tap : state.live;
    state.tap = 0;
    state.isStuck = !state.pressed && (isForgotten || (state.isStuck && std::abs(state.live) >= kPressed));
    if (state.isStuck) state.now = 0;
  }
  if (_type == ControllerType::Mouse) _states[FindElement("wheel")].live = 0;  // a wheel has no place to rest at
  if (_type != ControllerType::Joystick) return;
  for (int x : {0, 2}) {  // both sticks
    State &h = _states[x], &v = _states[x + 1];
    const float length = std::sqrt(h.now * h.now + v.now * v.now);
    const float scale = length <= kDeadZone ? 0 : std::min(1.0f, (length - kDeadZone) / (1 - kDeadZone)) / length;
    h.now *= scale;
    v.now *= scale;
  }
}

void Controller::Rest() {
  for (State& state : _states) state.live = 0;
}

}  // namespace engine
