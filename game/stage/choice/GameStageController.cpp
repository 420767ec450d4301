#include "game/stage/choice/GameStageController.h"

#include "engine/net/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/session/Role.h"
#include "game/stage/GameStage.h"
#include "game/stage/GameStageData.h"
#include "game/stage/StageDataVariable.h"

namespace gearlock {

DESCRIBE(StageNameNetwork) { REPLICATED(ArenaName); }

void StageNameNetwork::SentArenaName(const std::string& name) {
  _chosen = name;
  if (HasStateAuthority()) ArenaName = NetworkText<64>(name);
}

DESCRIBE(GameStageController) {
  FIELDS(_stageVar, _relay, _stageCreatedEvent, _stageNameText);
  REQUIRED(_stageVar, _relay);
  OPERATIONS(GenerateStage, SetFalseObject);
}

void GameStageController::GenerateStage() {
  if (Role::IsClient())
    StartRoutine(WaitingArenaName());
  else
    SetGenerateStage();
}

void GameStageController::SetGenerateStage() {
  if (_view) return;
  if (!_stageVar->LockArena) _stageVar->NextStage();
  const Ref<GameStageData> chosen = _stageVar->CurrentGameStageData();
  Build(chosen ? chosen->Name() : GameStage::kFallBack);
  LogInfo("ArenaName: " + nextArenaName);
  _relay->SentArenaName(nextArenaName);
  if (const auto journey = WorldMapTankBehaviorRPC::OnHost()) journey->SentArenaName(nextArenaName);
}

Routine GameStageController::WaitingArenaName() {
  const auto hostsChoice = [this] { return _relay ? _relay->HostsChoice() : std::string(); };
  co_await Until([=] { return !hostsChoice().empty() || !Role::IsClient(); });
  if (_view) co_return;

  if (!_stageVar->LockArena) _stageVar->NextStage();  // keeps its own counts going
  Build(hostsChoice());
  LogInfo("[Client] ArenaName: " + nextArenaName);
}

void GameStageController::Build(const std::string& stageName) {
  nextArenaName = stageName;
  if (!GameStage::LoadGameStage(stageName)) {
    LogWarning("Stage Not Found : " + stageName);
    nextArenaName = GameStage::kFallBack;
  }
  _view = GameStage::Build(GameStage::LoadGameStage(nextArenaName), &GetObject());
  _stageVar->LockArena = false;
  if (_stageNameText) _stageNameText->SetActive(false);
  StartRoutine(WaitToRaiseStageCreated());
}

Routine GameStageController::WaitToRaiseStageCreated() {
  co_await NextFrame();
  RaiseIfSet(_stageCreatedEvent);
}

void GameStageController::SetFalseObject() {
  if (_view) _view->DespawnNetworkObjectSpawnedList();
  SetActive(false);
}

}  // namespace gearlock
