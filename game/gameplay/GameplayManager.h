#pragma once
#include "game/core/Core.h"

namespace gearlock {

class BoolVariable;
class CameraManager;
class ConveyorChargingStationManager;
class FloatVariable;
class GameChapter;
class GameEvent;
class GameStageManager;
class GlobalConstant;
class ItemDispenserController;
class ItemGridPositionManager;
class PortalManager;
class ProjectileBlueprintController;
class SuperArmor;
class TankEnvironmentObjectManager;

/// Root of the battle inside the tank: makes the scene's managers and runs the game-over sequence.
class GameplayManager : public Component {
  ENGINE_CLASS(GameplayManager, Component)

 public:
  /// None outside the gameplay scene.
  static Ref<GameplayManager> Instance();

  // The first result counts.
  void Win() { Decide(true); }
  void Lose() { Decide(false); }
  void StartGameOver();
  /// Announces the start of the sequence without ending it.
  void TriggerGameOver();
  void GameOver();

  // For buttons and debugging.
  void InstantRestart();
  void InstantWin();
  void InstantLose();

  /// Story commands call it; a battle has no quest display.
  void ToggleQuestUI(bool isActive) {}

  Ref<PortalManager> portalManager;
  Ref<CameraManager> cameraManager;
  Ref<GlobalConstant> constant;
  Ref<GameChapter> currentChapter;
  bool isGameOver = false;
  List<Ref<SuperArmor>> appliedSuperArmors;
  List<Callback<void()>> customGameOverConditions;

 private:
  void OnWake() override;
  void OnStart() override;
  void OnUpdate() override;
  void Decide(bool isWon);

  static inline GameLocal<Ref<GameplayManager>> _instance;

  Ref<GameStageManager> compStageMngr;
  Ref<ProjectileBlueprintController> compProjectileBlueprintManager;
  Ref<ItemDispenserController> compItemDispenserManager;  // never instantiated
  Ref<ItemGridPositionManager> compGridPositionmanager;
  Ref<TankEnvironmentObjectManager> compTankEnvironmentMngr;
  Ref<ConveyorChargingStationManager> compChargeStationMngr;

  Ref<BoolVariable> _gameResult;  // true: won
  Ref<FloatVariable> gameFinishAnimationDuration;
  Ref<GameEvent> eventStartGameOver;
  Ref<GameEvent> eventEndGameOver;
  Ref<GameEvent> eventSceneGameplayExit;
  Ref<GameEvent> _eventGameplayLoaded;
  Ref<GameEvent> _eventRestart;
  Ref<GameEvent> _eventTankAllyDestroyed;
  Ref<GameEvent> _eventTankEnemyDestroyed;

  bool _isDecided = false;
};

}  // namespace gearlock
