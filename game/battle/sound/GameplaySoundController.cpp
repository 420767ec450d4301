#include "game/battle/sound/GameplaySoundController.h"

#include "engine/audio/Audio.h"
#include "engine/data/Text.h"
#include "game/battle/status/BattleStateVariable.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/GameplayPlayerCharacterRPC.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(GameplaySoundController) {
  FIELDS(_bgmFormat, _bellAudioID, _nonBossTypeName, _bossTypeName, _normalStatusName, _losingStatusName,
         _winningStatusName);
  SOUND_IDS(_bellAudioID);
  OPERATIONS(Begin, SendAudioData);
}

void GameplaySoundController::Begin() {
  if (Role::IsClient()) return;
  for (const std::string& status : {_normalStatusName, _winningStatusName, _losingStatusName})
    Audio::Current().Preload(GetAudio(status));
  TankData::GetTankHealth(false)->SetOnValueChange({this, &Self::CheckHealth});
  TankData::GetTankHealth(true)->SetOnValueChange({this, &Self::CheckHealth});
  UpdateStatus(true);
  PlayNewAudio(true);
}

void GameplaySoundController::CheckHealth() {
  // After the end of one tank, shots that are still in the air may hit the other.
  const bool areBothAlive = TankData::GetTankHealth(false)->Value() > 0 && TankData::GetTankHealth(true)->Value() > 0;
  if (!_hasRingTheBell && areBothAlive && UpdateStatus(false)) PlayNewAudio(false);
}

/// True when it has changed.
bool GameplaySoundController::UpdateStatus(bool isFirst) {
  if (!_currentStatus.empty() && _currentStatus != _normalStatusName) return false;
  std::string status = _normalStatusName;
  if (IsHealthBellowThreshold(false))
    status = _losingStatusName;
  else if (!isFirst && IsHealthBellowThreshold(true))
    status = _winningStatusName;
  return std::exchange(_currentStatus, status) != status;
}

bool GameplaySoundController::IsHealthBellowThreshold(bool isEnemy) {
  const auto health = static_cast<float>(TankData::GetTankHealth(isEnemy)->Value());
  const auto most = static_cast<float>(TankData::GetTankMaxHealth(isEnemy)->Value());
  return most > 0 && GlobalConstant::instance()->tankLowHealthPercentage >= health / most;
}

void GameplaySoundController::PlayNewAudio(bool isFirst) {
  const std::string id = GetAudio(_currentStatus);
  PlayMusicFromRPC(id, true);
  Broadcast(id, true);
  if (isFirst) return;
  _hasRingTheBell = true;
  PlayMusicFromRPC(id, false);
  Broadcast(id, false);
}

std::string GameplaySoundController::GetAudio(const std::string& status) const {
  if (_bgmFormat.empty()) return "";
  const Ref<TankVariable> enemy = TankData::GetEnemyTank()->TankVariable();
  if (enemy && !enemy->TankBossBGMType().empty() && DeservesBossMusic())
    return FormatPattern(_bgmFormat, enemy->TankBossBGMType(), _bossTypeName, status);
  return FormatPattern(_bgmFormat, VariableGetter::GetCurrentBiomeID()->Value(), _nonBossTypeName, status);
}

bool GameplaySoundController::DeservesBossMusic() {
  const BattleStateVariable& encounter = *BattleStateVariable::Get();
  if (encounter.IsFightingHard()) return true;
  const Shared<MissionBiome> section =
      MissionData::Current().GetMissionSectionData(VariableGetter::GetCurrentSectionID()->Value() - 1);
  return encounter.IsFightingBoss() && !(section && section->IsIgnoreBossAIScaleUp());
}

void GameplaySoundController::SendAudioData() {
  if (const Shared<PlayingSound> music = Audio::Current().CurrentMusic()) Broadcast(music->Id(), true);
}

void GameplaySoundController::Broadcast(const std::string& id, bool isMusic) {
  const Ref<GameplayPlayerCharacterRPC> relay = *GameplayPlayerCharacterRPC::instance;
  if (relay && relay->HasStateAuthority()) relay->Rpc_BroadcastPlayMusic(id, isMusic);
}

void GameplaySoundController::PlayMusicFromRPC(const std::string& id, bool isMusic) {
  Audio& audio = Audio::Current();
  if (!isMusic) {
    audio.Play(_bellAudioID);
    return;
  }
  // The host repeats it each time that heroes come.
  if (const Shared<PlayingSound> playing = audio.CurrentMusic(); playing && playing->Id() == id) return;
  audio.StopMusic(0.25f);
  audio.PlayMusic(id);
}

}  // namespace gearlock
