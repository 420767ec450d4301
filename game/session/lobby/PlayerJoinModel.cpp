#include "game/session/lobby/PlayerJoinModel.h"

#include "engine/input/Input.h"
#include "game/data/registry/CharacterExtension.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/PlayerDataVariable.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"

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

bool PlayerJoinModel::IsPlayerJoined(int index) { return Seated().IsExist(index + 1); }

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

}  // namespace gearlock
