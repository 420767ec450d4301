/*
 * Gives the battle a single manager, copies its helper managers into the scene and carries the
 * result through to the end. A result is stored, the start event raised, and after a configured
 * delay GameOver raises the end event and calls off the enemies. One flag shuts out later results,
 * another lets the end run once. The instant shortcuts raise events and store no result
 * themselves.
 */
#include "game/gameplay/GameplayManager.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "game/battle/camera/CameraManager.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/TutorialData.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/gameplay/items/ItemDispenserController.h"
#include "game/stage/GameChapter.h"
#include "game/stage/GameStageManager.h"
#include "game/stage/rooms/PortalManager.h"
#include "game/tank/environment/TankEnvironmentObject.h"
#include "game/tank/scrap/ProjectileBlueprintController.h"
#include "game/tank/tiles/ConveyorChargingStationManager.h"

namespace gearlock {

DESCRIBE(GameplayManager) {
  FIELDS(portalManager, cameraManager, constant, currentChapter, compStageMngr, compProjectileBlueprintManager,
         compItemDispenserManager, compGridPositionmanager, compTankEnvironmentMngr, compChargeStationMngr, _gameResult,
         gameFinishAnimationDuration);
  REQUIRED(cameraManager, _gameResult, gameFinishAnimationDuration);
  FIELDS(eventStartGameOver, eventEndGameOver, eventSceneGameplayExit, _eventGameplayLoaded, _eventRestart,
         _eventTankAllyDestroyed, _eventTankEnemyDestroyed);
  OPERATIONS(Win, Lose, StartGameOver, TriggerGameOver, GameOver, InstantRestart, InstantWin, InstantLose,
             ToggleQuestUI);
}

Ref<GameplayManager> GameplayManager::Instance() {
  // The scene is searched again as long as the cached reference is empty.
  if (!_instance) _instance = SceneManager::FindFirst<GameplayManager>();
  return *_instance;
}

void GameplayManager::OnWake() {
  // A surplus manager leaves before the copying below, so it adds no second set of helpers.
  if (Instance() != this) return Destroy(&GetObject());
  for (const Ref<Component>& manager :
       List<Ref<Component>>{compStageMngr, compProjectileBlueprintManager, compGridPositionmanager,
                            compTankEnvironmentMngr, compChargeStationMngr})
    if (manager) Copy(manager, {.parent = &GetObject()});
}

void GameplayManager::OnStart() {
  if (SceneManager::ActiveName().find("GameplayLab") != std::string::npos) cameraManager->SetupTargetGroup();
  RaiseIfSet(_eventGameplayLoaded);
}

// Unscaled time runs on while the game is slowed or paused, so materials that read this value keep
// moving.
void GameplayManager::OnUpdate() { Material::SetGlobalFloat("_VantorTime", Time::UnscaledNow()); }

void GameplayManager::Decide(bool isWon) {
  if (std::exchange(_isDecided, true)) return;
  // Stored before the start event goes out, so that its listeners can already read the result.
  _gameResult->SetValue(isWon);
  StartGameOver();
}

void GameplayManager::StartGameOver() {
  TriggerGameOver();
  // Two calls queue GameOver twice; its flag lets the first one through.
  CallLater(gameFinishAnimationDuration->Value(), {this, &Self::GameOver});
}

void GameplayManager::TriggerGameOver() { RaiseIfSet(eventStartGameOver); }

void GameplayManager::GameOver() {
  if (std::exchange(isGameOver, true)) return;
  eventEndGameOver->Raise();
  EnemyBehaviourManager::DeactivateAllEnemiesAggro();
}

void GameplayManager::InstantRestart() { RaiseIfSet(_eventRestart); }

void GameplayManager::InstantWin() {
  const std::string playing = TutorialExtension::GetPlayingTutorial();
  const Ref<TutorialData> tutorial = playing.empty() ? nullptr : TutorialExtension::GetTutorial(playing);
  // A tutorial with a successor ends by its own trigger. The last tutorial, or none at all, counts
  // as a destroyed enemy tank.
  RaiseIfSet(tutorial && !tutorial->NextTutorial().empty() ? TutorialExtension::GetFirstTutorialEndTrigger()
                                                           : _eventTankEnemyDestroyed);
}

void GameplayManager::InstantLose() {
  if (!TutorialExtension::IsInFirstTutorial()) RaiseIfSet(_eventTankAllyDestroyed);
}

}  // namespace gearlock
