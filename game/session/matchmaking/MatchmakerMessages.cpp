// The session's messages: what is sent, who may send it, and what it does where it arrives.
#include "engine/data/EngineForm.h"
#include "engine/data/ForeignNumber.h"
#include "engine/data/Text.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/GameplayPlayerCharacterManager.h"
#include "game/session/Role.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"
#include "game/session/lobby/PlayerJoinMgr.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/spawn/BatchedPrefabNetworkInstantiatorManager.h"
#include "game/worldmap/model/MapEventInitiator.h"

namespace gearlock {

enum class Matchmaker::Message : int {
  Mission = 1,
  Tank,
  CharacterChange,
  Selected,
  EnemyTank,
  Stage,
  SpawnPlayer,
  GameplayReady,
  PlayerColor,
  Batch,
  FirstMapEvents = 11,
  LastMapEvents = 15,
  VersusBackground,
};

namespace {

constexpr size_t kLongestText = 1024, kLongestMission = 65'536;  // bytes; the first for all other texts

template <class... Values>
std::string Joined(std::string_view separator, const Values&... values) {
  return Join({fmt::format("{}", values)...}, separator);
}

bool ReadField(const std::string& field, std::string& value) {
  value = field;
  return true;
}

bool ReadField(const std::string& field, int& value) {
  const std::optional<int> number = ParseInt(field);
  value = CutForeignNumber(number.value_or(0));
  return number.has_value();
}

bool ReadField(const std::string& field, float& value) {
  const std::optional<float> number = ParseFloat(field);
  value = number.value_or(0);
  return number && std::isfinite(value);
}

/// False unless the text holds exactly these fields.
template <class... Values>
bool ReadFields(std::string_view text, std::string_view separator, Values&... values) {
  const std::vector<std::string> fields = Split(text, separator);
  size_t next = 0;
  return fields.size() == sizeof...(values) && (ReadField(fields[next++], values) && ...);
}

}  // namespace

// Sending.

void Matchmaker::Send(Message message, std::span<const uint8_t> bytes) {
  if (!_runner) return;
  for (PlayerRef player : _runner->ActivePlayers())
    if (player != _runner->LocalPlayer() || message == Message::GameplayReady)
      _runner->SendData(player, {static_cast<int>(message)}, bytes);
}

void Matchmaker::Send(Message message, std::string_view text) {
  Send(message, std::span(reinterpret_cast<const uint8_t*>(text.data()), text.size()));
}

void Matchmaker::BroadcastMissionData() {
  const Ref<MissionSingle> selected = MainMenuEventExtension::GetSelectedMission();
  if (!Role::IsHost() || !selected || !selected->Mission) return;
  _MissionData = selected->Mission;
  Send(Message::Mission, EngineForm::Write(*_MissionData));
}

void Matchmaker::BroadcastTankData() {
  if (Role::IsHost()) Send(Message::Tank, Joined("#", TankIdx, TankId));
}

void Matchmaker::BroadcastCharacterChange(int id, int childIndex, int focus_id) {
  Send(Message::CharacterChange, Joined("#", id, childIndex, focus_id));
}

void Matchmaker::BroadcastSelectedData(int ChildIndex) { Send(Message::Selected, std::to_string(ChildIndex)); }

void Matchmaker::BroadcastEnemyTankData(const std::string& enemy_name, int AI_Index, int difficultyAddition,
                                        bool isFightingBoss, int isDropProjectile, int isDropMod, bool isDropMachine) {
  if (!Role::IsHost()) return;
  Send(Message::EnemyTank, Joined("#", enemy_name, AI_Index, difficultyAddition, int{isFightingBoss}, isDropProjectile,
                                  isDropMod, int{isDropMachine}));
}

void Matchmaker::BroadcastStageData(const std::string& ArenaName) {
  if (!Role::IsHost()) return;
  ArenaName_ = ArenaName;
  Send(Message::Stage, ArenaName_);
}

void Matchmaker::BroadcastSpawnPlayerData(int player_id, int _id, const std::string& _mixerId,
                                          const std::string& _usedCharacter, bool _isUsingMixer, Color _playerColor,
                                          int player_num) {
  Send(Message::SpawnPlayer, GameplayPlayerCharacterManager::SetPlayerDataVariable(
                                 player_id, _id, _mixerId, _usedCharacter, _isUsingMixer, _playerColor, player_num));
}

void Matchmaker::BroadcastGameplaySceneReady(PlayerRef source) {
  Send(Message::GameplayReady, std::to_string(source.id));
}

void Matchmaker::BroadcastPlayerColor(PlayerRef targetPlayer, Color color) {
  if (!Role::IsHost()) return;
  UpdatePlayerColor(targetPlayer, color);
  Send(Message::PlayerColor, Joined("|", targetPlayer.id, color.r, color.g, color.b, color.a));
}

void Matchmaker::BroadcastNetworkPrefabBatchSpawnData(std::span<const uint8_t> dataToSend,
                                                      const std::string& databaseName) {
  if (Role::IsHost())
    Send(Message::Batch, BatchedDataWrapper{databaseName, {dataToSend.begin(), dataToSend.end()}}.ToBinary());
}

void Matchmaker::BroadcastNetworkMapEventData(std::span<const uint8_t> dataToSend, int code) {
  if (Role::IsHost()) Send(Message{code}, dataToSend);
}

void Matchmaker::BroadcastVersusBackground(const std::string& data) {
  if (Role::IsHost()) Send(Message::VersusBackground, data);
}

// Receiving.

void Matchmaker::OnReliableData(Ref<NetworkRunner> runner, PlayerRef sender, const DataKey& key,
                                std::span<const uint8_t> data) {
  using enum Message;
  const Message message{key.a};
  if (runner != _runner || message < Mission || message > VersusBackground) return;
  const bool isForAnyone =
      message == CharacterChange || message == Selected || message == SpawnPlayer || message == GameplayReady;
  const bool isFromHost = sender == runner->ActivePlayers()[0];
  if (!(isForAnyone || isFromHost) || !Receive(message, sender, data))
    LogWarning(fmt::format("[Multiplayer] Message {} from player {} was dropped", key.a, sender.id));
}

bool Matchmaker::Receive(Message message, PlayerRef sender, std::span<const uint8_t> bytes) {
  if (message == Message::Batch) return SetDataBulkNetworkObjectSpawned(bytes);
  if (message >= Message::FirstMapEvents && message <= Message::LastMapEvents) {
    if (MapEventInitiator::Instance)
      MapEventInitiator::Instance->DeserializeEventData(bytes, static_cast<int>(message));
    return true;
  }
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  if (message == Message::Mission) return SetDataMission(text);
  return text.size() <= kLongestText && IsUtf8(text) && ReceiveText(message, sender, std::string(text));
}

bool Matchmaker::ReceiveText(Message message, PlayerRef sender, const std::string& text) {
  switch (message) {
    case Message::Tank:
      return SetDataTank(text);
    case Message::CharacterChange:
      return SetDataCharacterChange(sender, text);
    case Message::Selected:
      return SetDataSelected(text);
    case Message::EnemyTank:
      return SetDataEnemyTank(text);
    case Message::Stage:
      SetDataArenaName(text);
      return true;
    case Message::SpawnPlayer:
      return SetSpawnPlayerName(sender, text);
    case Message::GameplayReady:
      return SetDataPlayerReady(sender, text);
    case Message::PlayerColor:
      return SetDataPlayerColorCode(text);
    case Message::VersusBackground:
      SetDataVersusBgName(text);
      return true;
    default:
      return false;
  }
}

/// Writes into a copy: the record may still be that of a mission which this device once sent as a host.
bool Matchmaker::SetDataMission(std::string_view json) {
  const Shared<MissionData> mission = Make<MissionData>();
  EngineForm::Overwrite(*mission, EngineForm::Write(*_MissionData));
  if (json.size() > kLongestMission || !EngineForm::Overwrite(*mission, json)) return false;
  mission->TakeAuthoredUnlocks();
  _MissionData = mission;
  VariableGetter::GetCurrentMission()->SetMissionData(mission);
  VariableGetter::GetCurrentHero()->ActiveHeroVariable = mission->Hero();
  return true;
}

bool Matchmaker::SetDataTank(const std::string& data) {
  int index = 0;
  std::string tankId;
  if (!ReadFields(data, "#", index, tankId) || index < 0) return false;
  _selectTankCorout.Stop();
  _selectTankCorout = StartRoutine(SelectTankCorout(std::to_string(index), tankId));
  return true;
}

Routine Matchmaker::SelectTankCorout(std::string tankIndex, std::string tankId) {
  co_await Until([] { return static_cast<bool>(JoinPlayerNetworkController::instance); });
  TankId = tankId;
  if (PlayerJoinMgr::Instance) PlayerJoinMgr::Instance->ToSelectionChar(tankIndex);
}

bool Matchmaker::SetDataCharacterChange(PlayerRef sender, const std::string& data) {
  int id = 0, card = 0, hero = 0;
  if (!ReadFields(data, "#", id, card, hero) || id != sender.id || card < 0 || card >= MAX_PLAYER || hero < -1)
    return false;
  if (JoinPlayerNetworkController::instance)
    JoinPlayerNetworkController::instance->SetDataCharacterChange(id, card, hero);
  return true;
}

bool Matchmaker::SetDataSelected(const std::string& data) {
  int card = 0;
  if (!ReadField(data, card) || card < 0 || card >= MAX_PLAYER) return false;
  if (JoinPlayerNetworkController::instance) JoinPlayerNetworkController::instance->GetSelectedOkData(data);
  return true;
}

bool Matchmaker::SetDataEnemyTank(const std::string& data) {
  std::string name;
  int ai = 0, difficulty = 0, boss = 0, projectiles = 0, mods = 0, machine = 0;
  if (!ReadFields(data, "#", name, ai, difficulty, boss, projectiles, mods, machine) || !TankVariable::Get(name))
    return false;
  const Ref<TankData> slot = _enemyTankData ? _enemyTankData : TankData::GetEnemyTank();
  if (ai < 0)
    slot->SetTank(name);
  else
    slot->SetTank(name, ai);
  BattleStateVariable::Get()->SetEncounterEnemy(difficulty, boss == 1, projectiles, mods, machine == 1);
  return true;
}

bool Matchmaker::SetSpawnPlayerName(PlayerRef sender, const std::string& data) {
  std::string player, color;
  int networkId = 0;
  if (!ReadFields(data, "|", player, color, networkId) || networkId != sender.id) return false;
  PlayerData_ = data;
  if (GameplayPlayerCharacterManager_) GameplayPlayerCharacterManager_->NetworkSpawn(data, sender.id);
  return true;
}

bool Matchmaker::SetDataPlayerReady(PlayerRef sender, const std::string& data) {
  if (ParseInt(data) != sender.id) return false;
  RaiseIfSet(_playerDataReceivedEvent);
  if (GameplayPlayerCharacterManager_) GameplayPlayerCharacterManager_->CountPlayerReady(sender.id);
  return true;
}

bool Matchmaker::SetDataPlayerColorCode(const std::string& receivedMessage) {
  int id = 0;
  Color color;
  if (!ReadFields(receivedMessage, "|", id, color.r, color.g, color.b, color.a)) return false;
  for (PlayerRef player : _runner->ActivePlayers()) {
    if (player.id != id) continue;
    _playerColorDict.Set(player, color);
    UpdatePlayerColor(player, color);
  }
  return true;
}

bool Matchmaker::SetDataBulkNetworkObjectSpawned(std::span<const uint8_t> receivedData) {
  std::optional<BatchedDataWrapper> wrapper = BatchedDataWrapper::FromBinary(receivedData);
  if (!wrapper) return false;
  if (const auto manager = BatchedPrefabNetworkInstantiatorManager::Serving(wrapper->databaseName))
    manager->SetClientsBatchedData(std::move(wrapper->data));
  return true;
}

void Matchmaker::SetDataVersusBgName(const std::string& data) {
  _versus_bg_name = data;
  RaiseIfSet(_worldBattleStartEvent);
}

}  // namespace gearlock
