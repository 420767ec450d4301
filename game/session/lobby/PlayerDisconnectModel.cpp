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

void PlayerDisconnectModel::LookAtHands() {
  _inHands.clear();
  for (const InputPlayer* player : Players()) {
    const Controller* const used = player->LastActiveController();
    _inHands[player] = used == Input::Current().Mouse() ? Input::Current().Keyboard() : used;
  }
}

bool PlayerDisconnectModel::IsInHands(const Controller& controller) const {
  return std::ranges::any_of(_inHands, [&](const auto& hands) { return hands.second == &controller; });
}

void PlayerDisconnectModel::GiveNew(Controller& gamepad) {
  const Input& input = Input::Current();
  if (!input.SystemPlayer()->Has(&gamepad)) return;
  const bool isLobby = input.hearsFreeGamepads && _disconnectedPlayerID.IsEmpty();
  const bool isAlone = Players().Count() == 1;
  for (InputPlayer* player : Players())
    if (isLobby ? player->HasEmptyHands() : isAlone) return player->AddController(&gamepad);
}

bool PlayerDisconnectModel::ReleaseControl(const InputPlayer& player, const Controller& lost) {
  const Input& input = Input::Current();
  constexpr double kCable = 10, kAway = 300;  // seconds
  _inHands.erase(&player);
  // It was them who tried it, and no friend who is away.
  const bool hasAnother =
      _tried && _tried != &lost && _triedAt > std::max(lost.LastActive(), Time::UnscaledNow() - kCable);
  if (hasAnother) {
    input.HolderOf(_tried)->RemoveController(_tried);
    _disconnectedPlayerID.Clear();
  }
  _tried = nullptr;
  // In a break everybody rests, and whoever leaves the menus to a friend is still there.
  const bool isForgotten = input.Keyboard()->LastActive() < lost.LastActive() - kAway;
  std::erase_if(_inHands, [&](const auto& hands) { return isForgotten && hands.second == input.Keyboard(); });
  return hasAnother;
}

void PlayerDisconnectModel::AssignPlayerNewControl(Controller& pressed) {
  constexpr double kSurprise = 0.7;  // seconds in which whoever tries something presses on, whatever the notice asks
  if (_disconnectedPlayerID.IsEmpty() || (_tried && Time::UnscaledNow() < _triedAt + kSurprise)) return;
  const Input& input = Input::Current();
  InputPlayer* player = input.HolderOf(&pressed);
  const Controller* const used = _inHands[player];
  // Whoever has made do with the keyboard goes back to their own gamepad.
  const bool isSpare = &pressed == input.Keyboard() || (used && used->Type() == ControllerType::Joystick);
  if (player == input.SystemPlayer() || (used != &pressed && isSpare))
    player = input.GetPlayer(_disconnectedPlayerID.First());
  player->AddController(&pressed);
  _inHands[player] = &pressed;
  RemoveDisconnectedPlayer(player->Id());
}

// Asking.

bool PlayerDisconnectModel::AskForAll(bool (InputPlayer::*lacksOne)() const) {
  for (const InputPlayer* player : Players())
    if ((player->*lacksOne)()) AddDisconnectedPlayer(player->Id());
  return !_disconnectedPlayerID.IsEmpty();
}

bool PlayerDisconnectModel::AskForThoseWithNothing() { return AskForAll(&InputPlayer::HasEmptyHands); }

bool PlayerDisconnectModel::AskWhoTries() {
  Controller* const tried = FindTried();
  if (!tried) return false;
  AskForThoseWithNothing();
  if (!AskForAll(&InputPlayer::MissesGamepad)) return false;
  _tried = tried;
  _triedAt = Time::UnscaledNow();
  return true;
}

/// What is nobody's, and yet somebody beside friends who play presses a button on it.
Controller* PlayerDisconnectModel::FindTried() const {
  const Input& input = Input::Current();
  if (!input.IgnoresFreeGamepads()) return nullptr;
  const InputPlayer& nobody = *input.SystemPlayer();
  for (Controller* gamepad : nobody.Controllers(ControllerType::Joystick))
    if (gamepad->WasAnyPressed()) return gamepad;
  if (nobody.LastActiveController() != input.Keyboard()) return nullptr;
  // Other keys answer menus whoever holds the keyboard, or are touched in passing.
  return nobody.GetButtonDown("Attack") || nobody.GetButtonDown("Grab") ? input.Keyboard() : nullptr;
}

}  // namespace gearlock
