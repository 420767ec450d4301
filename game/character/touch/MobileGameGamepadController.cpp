/*
 * Chooses the layout of the on-screen gamepad from the requests of enabled components. Requesters
 * sign on with the one shared controller when enabled and off when disabled. The requests are kept
 * in order, so the first decides, and the default mode stands in when there are none. Each change
 * to the list chooses again.
 */
#include "game/character/touch/MobileGameGamepadController.h"

#include "game/core/util/Singleton.h"

namespace gearlock {

using Gamepad = MobileGameGamepadController;

DESCRIBE(MobileGameGamepadModeRequester) { FIELDS(_modeRequested, _priority); }

void MobileGameGamepadModeRequester::OnEnabled() {
  if (Gamepad::Instance) Gamepad::Instance->RegisterRequester(this);
}

void MobileGameGamepadModeRequester::OnDisabled() {
  if (Gamepad::Instance && !Gamepad::Instance->IsBeingDestroyed()) Gamepad::Instance->UnregisterRequester(this);
}

DESCRIBE(MobileGameGamepadController) {
  FIELDS(_managedObjects, _modes, _defaultMode);
  OPERATIONS(ChangeMode);
}

void Gamepad::OnWake() { ClaimInstance(Instance, this); }

void Gamepad::RegisterRequester(Ref<MobileGameGamepadModeRequester> requester) {
  if (_modeRequests.Contains(requester)) return;
  // With priorities 5, 3, 1 in the list, a new 3 goes to place 1, ahead of the older 3. A new 0
  // finds no place and goes to the end.
  const int place =
      _modeRequests.FindIndex([&](const auto& other) { return other->Priority() <= requester->Priority(); });
  _modeRequests.Insert(place < 0 ? _modeRequests.Count() : place, requester);
  FollowRequests();
}

void Gamepad::UnregisterRequester(Ref<MobileGameGamepadModeRequester> requester) {
  // Requesters that no longer exist are cleared out as well, and the layout is chosen again only
  // if something was removed.
  if (_modeRequests.RemoveWhere([&](const auto& other) { return !other || other == requester; }) > 0) FollowRequests();
}

void Gamepad::FollowRequests() {
  ChangeMode(_modeRequests.IsEmpty() ? _defaultMode : _modeRequests.First()->ModeRequested());
}

const Gamepad::ControllerMode* Gamepad::GetMode(const std::string& name) const {
  const int index = _modes.FindIndex([&](const ControllerMode& mode) { return mode._name == name; });
  return index < 0 ? nullptr : &_modes[index];
}

void Gamepad::ChangeMode(const std::string& target) {
  LogInfo("change mode to " + target);
  const ControllerMode* mode = GetMode(target);
  // An unknown name returns before the exchange, so _currentMode still names the layout on show.
  if (!mode || std::exchange(_currentMode, target) == target) return;
  // What both layouts have stays as it is, and so keeps the thumb that is on it.
  for (const Ref<SceneObject>& control : _managedObjects)
    if (!mode->_enabledObjects.Contains(control)) control->SetActive(false);
  for (const Ref<SceneObject>& control : mode->_enabledObjects) control->SetActive(true);
}

}  // namespace gearlock
