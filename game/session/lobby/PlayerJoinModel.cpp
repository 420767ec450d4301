#include "game/session/lobby/PlayerJoinModel.h"

#include "engine/input/Input.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/session/Role.h"

namespace gearlock {

static PlayerDataSet& Seated() { return *VariableGetter::GetActivePlayerDataSet(); }

PlayerJoinModel::PlayerJoinModel(int maxPlayer) : _maxPlayer(maxPlayer) {}

InputPlayer& PlayerJoinModel::SystemPlayer() { return *Input::Current().SystemPlayer(); }

InputPlayer& PlayerJoinModel::GetPlayer(int index) {
  InputPlayer* player = Input::Current().GetPlayer(index);
  if (!player) throw std::runtime_error(fmt::format("this device has no player {}", index));
  return *player;
}

Ref<PlayerDataVariable> PlayerJoinModel::GetPlayerData(int index) { return VariableGetter::GetPlayerData(index + 1); }

bool PlayerJoinModel::IsPlayerJoined(int index) { return GetPlayer(index).IsPlaying(); }

int PlayerJoinModel::PlayerCount() { return Seated().ActivePlayerCount(); }

// Seats.

void PlayerJoinModel::AddPlayer(int index) {
  if (!Seated().IsExist(index + 1)) UnsetCharacter(index);
  AddPlayer_multi(index);
}

void PlayerJoinModel::AddPlayer_multi(int index) {
  Logger::Log(fmt::format("Add Player {}", index));
  if (Seated().IsExist(index + 1)) return;
  Seated().Add(GetPlayerData(index));
  SetDirty();
}

void PlayerJoinModel::QuitPlayer(int index) {
  Seated().Remove(GetPlayerData(index));
  SetDirty();
}

void PlayerJoinModel::QuitAll() {
  Seated().Clean();
  for (int index = 0; index < _maxPlayer; ++index) ReleaseControl(index);
  SetDirty();
}

// Heroes.

const List<std::string>& PlayerJoinModel::AvailableCharacter() const {
  return CharacterExtension::GetUnlockedCharacter()->UnlockedData;
}

List<std::string> PlayerJoinModel::UsedCharacters() const {
  List<std::string> used;
  for (const Ref<PlayerDataVariable>& player : Seated().items)
    if (!player->usedCharacter().empty()) used.Add(player->usedCharacter());
  return used;
}

std::string PlayerJoinModel::CharacterOf(int playerIndex) const {
  return IsPlayerJoined(playerIndex) ? GetPlayerData(playerIndex)->usedCharacter() : "";
}

void PlayerJoinModel::SetCharacter(int playerIndex, const std::string& character) {
  GetPlayerData(playerIndex)->SetUsedCharacter(character);
}

bool PlayerJoinModel::IsCharacterAvailable(int playerIndex, const std::string& characterID) const {
  return CharacterOf(playerIndex) == characterID || !UsedCharacters().Contains(characterID);
}

// Controllers.

void PlayerJoinModel::SetPlayerController(int playerIndex, Controller* controller) {
  GetPlayer(playerIndex).AddController(controller);
}

void PlayerJoinModel::SetPlayerKeyboard(int playerIndex) {
  SetPlayerController(playerIndex, Input::Current().Keyboard());
  SetPlayerController(playerIndex, Input::Current().Mouse());
}

void PlayerJoinModel::GiveAllControllersTo(int playerIndex) {
  for (Controller* controller : Input::Current().Controllers()) SetPlayerController(playerIndex, controller);
}

void PlayerJoinModel::ReleaseControl(int playerIndex) { GetPlayer(playerIndex).RemoveAllControllers(); }

bool PlayerJoinModel::HasEmptyHands(const InputPlayer& player) {
  return !player.Has(ControllerType::Joystick) && !player.Has(ControllerType::Keyboard);
}

void PlayerJoinModel::AddListenerOnControlDisconnected() {
  RemoveListenerOnControlDisconnected();
  Input::Current().OnControllerConnected += {this, &PlayerJoinModel::OnControllerConnected};
}

void PlayerJoinModel::RemoveListenerOnControlDisconnected() {
  Input::Current().OnControllerConnected -= {this, &PlayerJoinModel::OnControllerConnected};
}

/// A new gamepad is for a player who has nothing to play with, else for a friend who wants to join. In a session the
/// other seats are other devices'.
void PlayerJoinModel::OnControllerConnected(const ControllerNotice& notice) {
  if (notice.controller->Type() != ControllerType::Joystick) return;
  if (Role::IsConnected()) return SetPlayerController(0, notice.controller);
  SystemPlayer().AddController(notice.controller);
  for (int index = 0; index < _maxPlayer; ++index)
    if (IsPlayerJoined(index) && HasEmptyHands(GetPlayer(index))) return SetPlayerController(index, notice.controller);
}

}  // namespace gearlock
