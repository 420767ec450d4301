#pragma once
#include "game/core/events/ISceneController.h"
#include "game/core/ui/BaseController.h"
#include "game/worldmap/model/HexCoordinates.h"
#include "game/worldmap/model/WorldMapModel.h"
#include "game/worldmap/model/WorldMapPathFinder.h"

namespace gearlock {

class GameEvent;
class GameEventInt;
class GameEventSceneCreated;
class TankController;
class UIFactionController;
class UIPauseBlocker;
class WorldMapEventModel;
class WorldMapGenerator;
class WorldMapInputDirectionView;
class WorldMapView;

/// Leads a journey over the world map: starts or resumes it, drives the tank from event to fork, and ends it. It lasts
/// for the whole run, and is inactive while a battle is shown. Clients only repeat what the host has decided.
///
/// Content has to continue the world exactly once after the new-game event, and once after each event but a battle.
class WorldMapController : public BaseControllerScenebound, public ISceneController {
  ENGINE_CLASS(WorldMapController, BaseControllerScenebound)

 public:
  static inline GameLocal<Ref<WorldMapController>> Instance;

  std::string GetSceneName() override { return "WorldMapScene"; }
  Ref<BaseControllerScenebound> GetSceneController() override { return this; }
  Ref<UIFactionController> FactionController() const;

  /// The map was opened by a guest.
  bool IsGuests() const { return _isGuests; }
  /// On a guest for whom the host has not waited any longer.
  bool HasMissedStart() const { return _hasMissedStart; }
  /// On every peer, when the host opens the curtain.
  void NetworkStartWorldMap();
  /// Clears the map of a session that has ended.
  void CleanmapObj();
  /// When the run is over: the next one loads the scene anew.
  void Discard();
  /// The run is given up: nothing more happens on the road. False when it is over already.
  bool Halt();

  // Turns.
  void ContinueWorld();
  /// After an event, or after its animation.
  void ContinueEventAnimation();
  void MoveWorldPlayerTank(WorldDirection defaultDirection);
  /// Ignored unless a fork offers that direction now.
  void ReceiveInput(int direction);
  bool IsWaitingForDirection() const { return _waitResponse; }
  void ExecuteAllNeedEventAnimation(Callback<void()> onFinished) { StartRoutine(IEEventAnimation(onFinished)); }
  // Watchdogs, which push on a journey that has stood still for a while. Nothing starts them.
  Routine CheckStuckMove();
  Routine CheckStuckMoveEnd();

  // The end. It comes once, however often it is asked for.
  void ReachEnd();
  void EndGame();
  void Ending() { EndGame(); }
  void EndGameAction();

  // For the relay.
  static void FollowSection(int number, const std::string& biome, const std::string& nextBiome);
  /// The session has seen its run to the end.
  static void FinishRoom();
  void SetAllyTankPosFromRPC(Vector3 position);
  void SetMoveTankFromRPC(List<Vector3> points, Vector3 start);
  void SetFigetingAnimFromRPC();

 private:
  void OnWake() override;
  void OnEnabled() override;
  void Begin();
  void FollowLate();
  void OpenCurtainWhenAllAreReady(bool isResumed);
  void SendSection() const;
  void SetGenerated();
  Routine IEStartingAnimationEvent();
  void FirstResumeAction();

  void TankStopped(Shared<WorldMapEventModel> event);
  Routine Arrive(Shared<WorldMapEventModel> event);
  void OfferDirections();
  Routine IEEventAnimation(Callback<void()> onFinished);
  /// After a boss. True when that ends the journey.
  bool ReachFinalSectionEnd();
  void EndForClients() const;

  Ref<WorldMapGenerator> _generator;
  Shared<WorldMapModel> _initModel = Make<WorldMapModel>();
  Ref<WorldMapView> _view;
  Ref<TankController> _allyTank;
  bool _instantStart = false;  // without the entry animation
  Ref<GameEvent> _sceneStartEvent, _newGameEvent, _continueWorldEvent;
  Ref<GameEvent> _firstStopEvent, _onPathBranch, _inputDoneEvent;
  Ref<GameEventInt> _popDirectionEvent;
  Ref<GameEventSceneCreated> _sceneCreatedEvent;
  Ref<SceneObject> _multiplayerCurtain;  // covers the map until every peer has it

  Ref<UIPauseBlocker> _pauseBlocker;  // while a won battle is settled, and from the last one on
  WorldMapPathFinder _pathFinder;
  bool _isGuests = false;
  bool _isUnderWay = false, _hasMissedStart = false;
  bool _journeyEnd = false;
  bool _waitResponse = false;   // for a direction
  bool _waitEvent = false;      // for an event's animation
  bool _madeFirstStop = false;  // in this section
  bool _hasContinued = false;   // since the watchdog looked
  int _moveTries = 0;           // in a row that found no road
  List<Ref<WorldMapInputDirectionView>> _arrows;
};

}  // namespace gearlock
