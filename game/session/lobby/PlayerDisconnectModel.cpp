#include "game/session/lobby/PlayerDisconnectModel.h"

#include "engine/input/Input.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"

namespace gearlock {

List<Ref<PlayerDataVariable>> PlayerDisconnectModel::AllActivePlayerData() {
  return VariableGetter::GetActivePlayerDataSet()->items;
}

/// At this device.
static List<InputPlayer*> Players() {
  List<InputPlayer*> players;
  for (const Ref<PlayerDataVariable>& data : PlayerDisconnectModel::AllActivePlayerData())
    if (data->Player() && data->Player()->IsPlaying()) players.Add(data->Player());
  return players;
}

void PlayerDisconnectModel::AddDisconnectedPlayer(int playerID) {
  if (!_disconnectedPlayerID.Contains(playerID)) _disconnectedPlayerID.Add(playerID);
  SetDirty();
}

void PlayerDisconnectModel::RemoveDisconnectedPlayer(int playerID) {
  _disconnectedPlayerID.Remove(playerID);
  SetDirty();
}

void PlayerDisconnectModel::RemoveDisconnectedPlayer() {
  if (!_disconnectedPlayerID.IsEmpty()) RemoveDisconnectedPlayer(_disconnectedPlayerID.First());
}

// Hands.

/// Whoever puts a cable in presses on with another gamepad. Beside friends they are asked as the old one goes off.
constexpr float kCable = 3;  // seconds

void PlayerDisconnectModel::LookAtHands() {
  const Input& input = Input::Current();
  const List<InputPlayer*> players = Players();
  _isLobby = input.hearsFreeGamepads;
  _inHands.clear();
  for (const InputPlayer* player : players) {
    const Controller* used = player->LastActiveController();
    if (players.Count() == 1) {
      // Whoever is alone may press anything.
      const Controller* const free = input.SystemPlayer()->LastActiveController();
      if (free && (!used || free->LastActive() > used->LastActive())) used = free;
    } else if (used && used == _new) {
      // Pressed in turn with another one of theirs, a new gamepad is a friend's, or a cable's.
      for (const Controller* other : player->Controllers(ControllerType::Joystick))
        if (other != _new && other->LastActive() > std::max<double>(_newSince, _new->LastActive() - kCable))
          used = other;
      if (used == _new && Time::UnscaledNow() > _newSince + kCable) _new = nullptr;
    }
    _inHands[player] = used == input.Mouse() ? input.Keyboard() : used;
  }
}

bool PlayerDisconnectModel::IsInHands(const Controller& controller) const {
  return std::ranges::any_of(_inHands, [&](const auto& hands) { return hands.second == &controller; });
}

void PlayerDisconnectModel::GiveNew(Controller& gamepad) {
  const Input& input = Input::Current();
  _new = &gamepad;
  _newSince = Time::UnscaledNow();
  if (!input.SystemPlayer()->Has(&gamepad)) return;
  const bool isLobby = input.hearsFreeGamepads && _disconnectedPlayerID.IsEmpty();
  const bool isAlone = Players().Count() == 1;
  for (InputPlayer* player : Players())
    if (isLobby ? player->HasEmptyHands() && !player->MissesGamepad() : isAlone) return player->AddController(&gamepad);
}

bool PlayerDisconnectModel::IsFree(const Controller& controller) const {
  const Input& input = Input::Current();
  const InputPlayer* const holder = input.HolderOf(&controller);
  if (holder == input.SystemPlayer()) return true;
  if (&controller == input.Keyboard()) return !IsInHands(controller);
  // Whoever has made do with the keyboard goes back to their own gamepad.
  const auto isUsed = [&](const Controller* other) { return other != &controller && IsInHands(*other); };
  return holder->Controllers(ControllerType::Joystick).Any(isUsed);
}

void PlayerDisconnectModel::AssignPlayerNewControl(Controller& pressed) {
  if (_disconnectedPlayerID.IsEmpty()) return;
  const Input& input = Input::Current();
  InputPlayer* const player =
      IsFree(pressed) ? input.GetPlayer(_disconnectedPlayerID.First()) : input.HolderOf(&pressed);
  player->AddController(&pressed);
  _inHands[player] = &pressed;
  RemoveDisconnectedPlayer(player->Id());
}

bool PlayerDisconnectModel::IsNobodyLeft() const {
  const auto hasNothing = [](const InputPlayer* player) { return player->Controllers().IsEmpty(); };
  return !_isLobby && _disconnectedPlayerID.Count() == 1 && std::ranges::all_of(Players(), hasNothing);
}

// Asking.

bool PlayerDisconnectModel::AskForAll(bool (InputPlayer::*lacksOne)() const) {
  for (const InputPlayer* player : Players())
    if ((player->*lacksOne)()) AddDisconnectedPlayer(player->Id());
  return !_disconnectedPlayerID.IsEmpty();
}

bool PlayerDisconnectModel::AskForThoseWithNothing() { return AskForAll(&InputPlayer::HasEmptyHands); }

bool PlayerDisconnectModel::AskWhoTries() {
  if (!DoesAnybodyTry()) return false;
  AskForThoseWithNothing();
  return AskForAll(&InputPlayer::MissesGamepad);  // in turn
}

/// Somebody beside friends who play presses a button on what is in nobody's hands.
bool PlayerDisconnectModel::DoesAnybodyTry() const {
  const Input& input = Input::Current();
  if (!input.IgnoresFreeGamepads()) return false;
  const auto isTried = [&](const Controller* gamepad) { return gamepad->WasAnyPressed() && IsFree(*gamepad); };
  if (Time::UnscaledNow() > _newSince + kCable && input.Controllers(ControllerType::Joystick).Any(isTried)) return true;
  // Other keys answer menus whoever holds the keyboard, or are touched in passing.
  const InputPlayer& holder = *input.HolderOf(input.Keyboard());
  const bool isPressed = holder.GetButtonDown("Attack") || holder.GetButtonDown("Grab");
  return isPressed && holder.LastActiveController() == input.Keyboard() && IsFree(*input.Keyboard());
}

}  // namespace gearlock
