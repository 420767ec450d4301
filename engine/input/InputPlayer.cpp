#include "engine/input/InputPlayer.h"

#include "engine/input/Input.h"
#include "engine/object/Scratch.h"

namespace engine {
namespace {

constexpr float kHeld = 0.5f;

/// Keys pull against each other, of sticks and triggers the strongest counts.
struct Pull {
  float keys = 0, axis = 0;

  void Add(const ElementMap& map, bool isAxis, float value) {
    if (map.invert) value = -value;
    if (map.axisRange == AxisRange::Negative) value = -value;
    if (map.axisRange != AxisRange::Full || !isAxis) {
      value = std::max(value, 0.0f);
      if (map.axisContribution == Pole::Negative) value = -value;
    }
    if (!isAxis)
      keys += value;
    else if (std::abs(value) > std::abs(axis))
      axis = value;
  }
  float Sum() const {
    const float pressed = std::clamp(keys, -1.0f, 1.0f);
    return std::abs(axis) > std::abs(pressed) ? axis : pressed;
  }
};

}  // namespace

const InputPlayer::ActionState& InputPlayer::State(int actionId) const {
  static const ActionState none;
  const auto& actions = _input._setup.actions;
  for (size_t i = 0; i < actions.size(); ++i)
    if (actions[i].id == actionId) return i < _actions.size() ? _actions[i] : none;
  return none;
}

float InputPlayer::GetAxis(int actionId) const { return State(actionId).now; }
bool InputPlayer::GetButton(int actionId) const { return State(actionId).held && !State(actionId).isTaken; }
bool InputPlayer::GetButtonDown(int actionId) const { return State(actionId).down && !State(actionId).isTaken; }
float InputPlayer::GetAxis(std::string_view action) const { return GetAxis(_input._setup.ActionId(action)); }
bool InputPlayer::GetButton(std::string_view action) const { return GetButton(_input._setup.ActionId(action)); }
bool InputPlayer::GetButtonDown(std::string_view action) const { return GetButtonDown(_input._setup.ActionId(action)); }

bool InputPlayer::TakePress(int actionId) {
  if (!GetButtonDown(actionId)) return false;
  for (ActionState& action : _actions) action.isTaken |= action.down;
  return true;
}
bool InputPlayer::TakePress(std::string_view action) { return TakePress(_input._setup.ActionId(action)); }

void InputPlayer::Sample() {
  const auto& actions = _input._setup.actions;
  _actions.resize(actions.size());
  for (ActionState& action : _actions) action.down = false;
  Scratch<Pull> all;
  all.resize(actions.size());
  const bool ignoresGamepads = this == _input.SystemPlayer() && _input.IgnoresFreeGamepads();
  for (const Controller* controller : _held) {
    if (!controller->IsConnected()) continue;
    if (ignoresGamepads && controller->Type() == ControllerType::Joystick) continue;
    Scratch<std::pair<Pull, Pull>> pulls;  // now and a frame ago
    pulls.resize(actions.size());
    for (const auto& map : _maps) {
      if (!map->enabled || map->GetController() != controller) continue;
      for (const ElementMap& element : map->ElementMaps()) {
        const int id = element.elementIdentifierId;
        const float now = controller->Value(id), before = controller->PreviousValue(id);
        if (now == 0 && before == 0) continue;
        for (size_t i = 0; i < actions.size(); ++i) {
          if (actions[i].id != element.actionId) continue;
          all[i].Add(element, controller->IsAxis(id), now);
          pulls[i].first.Add(element, controller->IsAxis(id), now);
          // A key let go and pressed again within a frame counts as a new press.
          pulls[i].second.Add(element, controller->IsAxis(id), controller->WasPressed(id) ? 0 : before);
        }
      }
    }
    // Both frames go through today's maps: a key that is held while its meaning changes is not a new press.
    // What is held on another controller, or lies on it, keeps none of this one's presses from counting.
    for (size_t i = 0; i < actions.size(); ++i)
      _actions[i].down |= pulls[i].first.Sum() >= kHeld && pulls[i].second.Sum() < kHeld;
  }
  for (size_t i = 0; i < actions.size(); ++i) {
    _actions[i].now = all[i].Sum();
    _actions[i].held = _actions[i].now >= kHeld;
    _actions[i].down &= _actions[i].held;
    _actions[i].isTaken &= _actions[i].held && !_actions[i].down;
  }
}

List<Controller*> InputPlayer::Controllers() const {
  List<Controller*> plugged;
  for (Controller* controller : _held)
    if (controller->IsConnected()) plugged.Add(controller);
  return plugged;
}

List<Controller*> InputPlayer::Controllers(ControllerType type) const {
  List<Controller*> found = Controllers();
  found.RemoveWhere([&](const Controller* controller) { return controller->Type() != type; });
  return found;
}

bool InputPlayer::Has(ControllerType type) const {
  return _held.Any([&](const Controller* held) { return held->IsConnected() && held->Type() == type; });
}

bool InputPlayer::MissesGamepad() const {
  const auto isGamepad = [](const Controller* held) { return held->Type() == ControllerType::Joystick; };
  return _held.Any(isGamepad) && !Has(ControllerType::Joystick);
}

void InputPlayer::AddController(Controller* controller, bool takeFromOthers) {
  if (controller) _input.Hand(*this, controller, takeFromOthers);
}

void InputPlayer::RemoveController(Controller* controller) {
  if (_held.Remove(controller) && !_input.HolderOf(controller)) _input.Hand(*_input._system, controller, false);
}

void InputPlayer::RemoveAllControllers() {
  for (Controller* controller : List<Controller*>(_held)) RemoveController(controller);
}

Controller* InputPlayer::LastActiveController() const {
  Controller* last = nullptr;
  for (Controller* controller : _held)
    if (controller->IsConnected() && controller->_lastActive >= 0 &&
        (!last || controller->_lastActive > last->_lastActive))
      last = controller;
  return last;
}

List<ControllerMap*> InputPlayer::Maps() const {
  List<ControllerMap*> maps;
  for (const auto& map : _maps) maps.Add(map.get());
  return maps;
}

void InputPlayer::SetAllMapsEnabled(bool enabled) {
  for (const auto& map : _maps) map->enabled = enabled;
}

void InputPlayer::SetMapsEnabled(bool enabled, std::string_view category) {
  const int id = _input._setup.CategoryId(category);
  for (const auto& map : _maps)
    if (map->CategoryId() == id) map->enabled = enabled;
}

void InputPlayer::CreateMaps(Controller* controller) {
  for (const auto& map : _maps)
    if (map->GetController() == controller) return;
  for (size_t category = 0; category < _input._setup.categories.size(); ++category) {
    _maps.push_back(std::make_unique<ControllerMap>(controller, static_cast<int>(category)));
    _maps.back()->enabled = _maps[category]->enabled;  // as the player's first controller has it
  }
  ResetMaps(controller);
}

void InputPlayer::ResetMaps(Controller* controller) {
  for (const auto& map : _maps) {
    if (controller && map->GetController() != controller) continue;
    for (const ElementMap& old : List<ElementMap>(map->ElementMaps())) map->Delete(old.id);
    for (const ElementMap& element : _input._setup.DefaultMaps(*map->GetController(), map->CategoryId()))
      map->ReplaceOrCreate(element);
  }
}

void InputPlayer::SetVibration(int motor, float level, float duration) {
  if (motor < 0 || motor > 1) return;
  constexpr float kLongest = 60;  // seconds; SDL ends it soon after
  // Not-a-number becomes 0 as well.
  const auto within = [](float value, float most) { return value > 0 ? std::min(value, most) : 0; };
  for (Controller* gamepad : _held) {
    if (gamepad->Type() != ControllerType::Joystick || !gamepad->IsConnected()) continue;
    gamepad->_motors[motor] = {within(level, 1), _input._now + within(duration, kLongest)};
    _input.Vibrate(*gamepad);
  }
}

}  // namespace engine
