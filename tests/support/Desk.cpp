/*
 * Takes over the gamepads of one game's scripted players and remembers which keys are held, so
 * that LetGo can release everything, as it does once at the start.
 */
#include "tests/support/Desk.h"

#include "tests/support/Keys.h"

namespace gearlock {

Desk::Desk(Playthrough& road, int device) : _isOnlyGame(road.Session().Count() == 1) {
  for (ScriptedPlayer& player : road.Players(device)) _pads.emplace_back(std::move(player.Pad()));
  LetGo();
}

void Desk::SetKey(const std::string& name, bool isDown) {
  if (isDown)
    _heldKeys.insert(name);
  else
    _heldKeys.erase(name);
  // Text fields hear only the system's events, but those reach every game of the process.
  if (_isOnlyGame)
    InputScript((isDown ? "hold " : "release ") + name).Step();
  else
    SetKeyDown(KeyByName(name), isDown);
}

void Desk::LetGo() {
  // Goes over a copy, because SetKey erases each released key from _heldKeys, which would
  // invalidate the loop's iterator.
  for (const std::string& key : std::set(_heldKeys)) SetKey(key, false);
  for (std::optional<VirtualGamepad>& pad : _pads) {
    if (!pad) continue;
    for (const char* button : kButtons) pad->SetButton(button, false);
    for (const char* axis : kAxes) pad->SetAxis(axis, 0);
  }
}

}  // namespace gearlock
