#include "game/worldmap/view/WorldMapController.h"

#include "engine/data/ForeignNumber.h"
#include "engine/object/Describe.h"
#include "engine/object/Log.h"
#include "game/battle/view/TankController.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/Completion.h"
#include "game/core/util/GlobalFunction.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/GameObjectVariable.h"
#include "game/data/registry/PauseExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/widgets/UIPauseBlocker.h"
#include "game/replication/WorldMapTankBehaviorRPC.h"
#include "game/rewards/faction/UIFactionController.h"
#include "game/rewards/result/RunEndRelay.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/story/cutscene/CutsceneRelay.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"
#include "game/worldmap/generation/WorldMapGenerator.h"
#include "game/worldmap/input/WorldMapInputDirectionView.h"
#include "game/worldmap/model/WorldMapCellModel.h"
#include "game/worldmap/model/WorldMapECellType.h"
#include "game/worldmap/model/WorldMapEventModel.h"
#include "game/worldmap/model/WorldMapExtension.h"
#include "game/worldmap/view/WorldMapView.h"
#include "game/worldmap/view/WorldSoundController.h"

namespace gearlock {

DESCRIBE(WorldMapController) {
  FIELDS(_generator, _initModel, _view, _allyTank, _instantStart, _sceneStartEvent, _newGameEvent, _continueWorldEvent,
         _firstStopEvent, _onPathBranch, _inputDoneEvent, _popDirectionEvent, _sceneCreatedEvent, _multiplayerCurtain);
  REQUIRED(_generator, _view, _allyTank);
  OPERATIONS(Discard, ContinueWorld, ContinueEventAnimation, ReceiveInput, ReachEnd, EndGame, Ending);
}

static constexpr float kWatchdogSeconds = 2.5f;

static List<WorldDirection> Eastwards() {
  return {WorldDirection::NorthEast, WorldDirection::East, WorldDirection::SouthEast};
}

Ref<UIFactionController> WorldMapController::FactionController() const { return FindBelow<UIFactionController>(true); }

// Starting and resuming

void WorldMapController::OnWake() {
  if (!GetObject().Parent()) {
    SceneManager::KeepAcrossLoads(GetObject());
    Instance = this;
  }
  _isGuests = Role::IsClient();
  _arrows = GetObject().FindAllBelow<WorldMapInputDirectionView>(true);  // while the map is small
  _pauseBlocker = GetObject().Add<UIPauseBlocker>();
  _pauseBlocker->SetEnabled(false);
  RaiseIfSet(_sceneCreatedEvent, GetSceneName(), GetSceneController());
  WorldMapExtension::GetWorldTankVariable()->SetValue(&_allyTank->GetObject());
  _generator->OnSectionCreated += {_initModel.Get(), &WorldMapModel::AddGeneratedSection};
}

void WorldMapController::OnEnabled() {
  // A frame later: all that listens below has been enabled by then.
  StartRoutine(GlobalFunction::WaitAFrame({this, &Self::Begin}));
  if (_multiplayerCurtain) _multiplayerCurtain->SetActive(Role::IsConnected());
}

void WorldMapController::Begin() {
  if (Role::IsClient()) return FollowLate();
  const bool isResumed = _generator->HasGenerated();
  if (Role::IsHost()) return OpenCurtainWhenAllAreReady(isResumed);

  if (!isResumed) SetGenerated();
  RaiseIfSet(_sceneStartEvent);
  if (isResumed) {
    FirstResumeAction();
    RaiseIfSet(_continueWorldEvent);
  } else {
    StartRoutine(IEStartingAnimationEvent());
  }
}

/// The host waits for a slow client only so long.
void WorldMapController::FollowLate() {
  const Ref<NetworkSceneTransition> transition = NetworkSceneTransition::Instance;
  const bool isCurtained = _multiplayerCurtain && _multiplayerCurtain->IsActiveSelf();
  if (!isCurtained || !transition || !transition->IsMapOpen()) return;
  if (const auto relay = WorldMapTankBehaviorRPC::OnClient()) SetAllyTankPosFromRPC(relay->TankGoal());
  _hasMissedStart = !_isUnderWay;
  NetworkStartWorldMap();
}

void WorldMapController::SetGenerated() {
  _journeyEnd = _madeFirstStop = false;
  _initModel->Init();
  _generator->NewMap();
  _view->Init(nullptr);
  _view->Init(_initModel);
  _allyTank->SetPosition(_initModel->GetTankTranformPosition());
}

void WorldMapController::OpenCurtainWhenAllAreReady(bool isResumed) {
  if (!isResumed) SetGenerated();
  const Ref<NetworkSceneTransition> transition = NetworkSceneTransition::Instance;
  if (!transition) return;
  transition->RPC_SetMapHasGenerated(isResumed);
  if (isResumed) transition->RPC_BattleToWorldMap();
  transition->StartOpenWorldMapCurtain({this, [this, transition] {
                                          // Only now do the clients have a map to hear this.
                                          SendSection();
                                          if (const auto relay = WorldMapTankBehaviorRPC::OnHost())
                                            relay->RPC_SetTankPos(_initModel->GetTankTranformPosition());
                                          transition->RPC_OpenWorldMapCurtain();
                                        }});
}

void WorldMapController::SendSection() const {
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost())
    relay->RPC_SetSection(_initModel->GenerateTimes(), VariableGetter::GetCurrentBiomeID()->Value(),
                          VariableGetter::GetNextBiome()->Value());
}

void WorldMapController::NetworkStartWorldMap() {
  if (!Role::IsConnected()) return;
  const bool isResumed = !NetworkSceneTransition::Instance || NetworkSceneTransition::Instance->MapHasGenerated;
  _generator->EnabledNetworkMap();
  if (_multiplayerCurtain) _multiplayerCurtain->SetActive(false);
  RaiseIfSet(_sceneStartEvent);
  const bool isFirst = !std::exchange(_isUnderWay, true);
  if (isResumed) {
    // Whoever has missed the first battles still needs the tank, and what it brings.
    _hasMissedStart |= isFirst;
    if (isFirst) RaiseIfSet(_newGameEvent);
    RaiseIfSet(_continueWorldEvent);
    FirstResumeAction();
  } else {
    StartRoutine(IEStartingAnimationEvent());
  }
}

Routine WorldMapController::IEStartingAnimationEvent() {
  co_await NextFrame();
  RaiseIfSet(_newGameEvent);
  if (_instantStart) ContinueWorld();
}

void WorldMapController::FirstResumeAction() {
  if (Role::IsClient()) return;
  const Shared<WorldMapEventModel> last = *WorldMapEventModel::LastWorldMapEventExecuted;
  if (!last) return ContinueWorld();
  _pauseBlocker->SetEnabled(true);
  const bool wasBoss = last.As<WorldMapEnemyEventModel>() && _initModel->IsFoughtBoss();
  last->EventCompleted({this, [this, wasBoss] {
                          if (_journeyEnd) return;
                          // The last boss wins the mission, which can't be given up on the way to its item.
                          _pauseBlocker->SetEnabled(wasBoss && _initModel->IsFinalSection());
                          if (!wasBoss || !ReachFinalSectionEnd()) ContinueWorld();
                        }});
}

bool WorldMapController::Halt() {
  if (std::exchange(_waitResponse, false)) RaiseIfSet(_inputDoneEvent);
  return !std::exchange(_journeyEnd, true);
}

void WorldMapController::CleanmapObj() {
  Halt();
  _generator->CleanMap();
  _view->Clean();
}

void WorldMapController::Discard() {
  WorldMapDecorationManager::Clear();
  WorldMapEventModel::LastWorldMapEventExecuted = Shared<WorldMapEventModel>();
  Destroy(&GetObject());
}

// Turns

void WorldMapController::ContinueWorld() {
  if (Role::IsClient()) return;
  _hasContinued = true;
  if (_journeyEnd) return;
  if (_pathFinder.CheckPositionIsBranching(*_initModel, _initModel->GetTankCellPosition(), Eastwards()))
    return TankStopped(nullptr);
  MoveWorldPlayerTank(WorldDirection::East);
}

void WorldMapController::ContinueEventAnimation() {
  if (!std::exchange(_waitEvent, false)) ContinueWorld();
}

void WorldMapController::MoveWorldPlayerTank(WorldDirection defaultDirection) {
  List<WorldDirection> priority = Eastwards();
  priority.Remove(defaultDirection);
  priority.Insert(0, defaultDirection);
  const PathResult path = _pathFinder.PathMovement(*_initModel, _initModel->GetTankCellPosition(), priority);
  if (path.Paths.IsEmpty()) {
    // An enemy on the very next cell is no dead end.
    if (!path.Events && ++_moveTries > 1) return ReachEnd();
    return TankStopped(path.Events);
  }

  _moveTries = 0;
  WorldMapExtension::GetWorldTankMove()->Raise(true);
  List<Vector3> points;
  for (const Shared<WorldMapCellModel>& cell : path.Paths) points.Add(cell->GetTransformPosition());
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->SendMove(points, _allyTank->Position());
  const HexCoordinates goal = path.Paths.Last()->Coordinate;
  _initModel->UpdateTankPosition(goal.x, goal.Y(), goal.z);
  _allyTank->MoveTank(points, 0.5f, {this, [this, event = path.Events] { StartRoutine(Arrive(event)); }});
}

Routine WorldMapController::Arrive(Shared<WorldMapEventModel> event) {
  // A session's time runs on while its host pauses, but no shop or battle may open behind that screen.
  while (PauseExtension::GetPauseVariable()->Value()) co_await NextFrame();
  TankStopped(event);
}

void WorldMapController::TankStopped(Shared<WorldMapEventModel> event) {
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost()) relay->RPC_AllyFigetingAnim();
  const Shared<WorldMapCellModel> cell = _initModel->TankCell();
  if (!cell) Logger::Log("Can't find current cell");
  VariableGetter::GetCurrentWorldMapTileType()->SetValue(
      static_cast<int>(cell ? cell->GridType : WorldMapECellType::Road));
  if (_journeyEnd) return;
  if (event) return event->Execute();

  WorldMapExtension::GetWorldTankMove()->Raise(false);
  if (_pathFinder.LastResult.BranchDirection.IsEmpty())
    ContinueWorld();
  else
    OfferDirections();
}

void WorldMapController::OfferDirections() {
  _waitResponse = true;
  const List<WorldDirection> ways = _pathFinder.LastResult.BranchDirection;
  for (const Ref<WorldMapInputDirectionView>& arrow : _arrows)
    if (arrow) arrow->IsPathExist = ways.Contains(arrow->Direction());
  for (const WorldDirection way : ways) RaiseIfSet(_popDirectionEvent, static_cast<int>(way));
  if (!std::exchange(_madeFirstStop, true)) RaiseIfSet(_firstStopEvent);
  RaiseIfSet(_onPathBranch);
}

void WorldMapController::ReceiveInput(int direction) {
  const auto way = static_cast<WorldDirection>(direction);
  if (!_waitResponse || !_pathFinder.LastResult.BranchDirection.Contains(way)) return;
  _waitResponse = false;
  MoveWorldPlayerTank(way);
  RaiseIfSet(_inputDoneEvent);
}

Routine WorldMapController::IEEventAnimation(Callback<void()> onFinished) {
  const List<Shared<WorldMapEventModel>> events = _initModel->GetAllNeedAnimated();
  co_await Seconds(1);
  for (const Shared<WorldMapEventModel>& event : events) {
    _waitEvent = true;
    event->Animate();
    co_await While([this] { return _waitEvent; });
    Completion completed;
    event->EventCompleted(completed.Report());
    co_await completed;
  }
  onFinished();
}

Routine WorldMapController::CheckStuckMove() {
  _hasContinued = false;
  co_await Seconds(kWatchdogSeconds);
  if (_hasContinued) co_return;
  if (const auto relay = WorldMapTankBehaviorRPC::OnHost<CutsceneRelay>()) relay->RPC_StopCutscene();
  _journeyEnd = false;
  if (!_hasContinued) ContinueWorld();  // the cutscene's end may have done it
}

Routine WorldMapController::CheckStuckMoveEnd() {
  co_await Seconds(kWatchdogSeconds);
  ContinueWorld();
}

// The end

bool WorldMapController::ReachFinalSectionEnd() {
  const MissionSingle& mission = *_initModel->MainMission();
  if (_initModel->GenerateTimes() < mission.GetMissionLenght()) {
    VariableGetter::GetSectionEndTrigger()->Raise();
    _generator->NewSection();
    _view->Init(_initModel);
    _madeFirstStop = false;
    SendSection();
    return false;
  }
  VariableGetter::GetMarkMissionFinishedTrigger()->Raise(true);
  if (mission.IsMissionHasItemToGet()) return false;
  ReachEnd();
  return true;
}

void WorldMapController::ReachEnd() { StartRoutine(GlobalFunction::WaitAFrame({this, &Self::EndGame})); }

void WorldMapController::EndGame() {
  if (Role::IsGuestOnRun() || _journeyEnd) return;
  EndForClients();
  EndGameAction();
}

void WorldMapController::EndForClients() const {
  const auto relay = WorldMapTankBehaviorRPC::OnHost<RunEndRelay>();
  if (!relay) return;
  const Ref<UITreasureController> treasure = UITreasureController::Instance;
  relay->SetRewardsDataNetworked(treasure ? treasure->Model()->WinBonus() : 0,
                                 {relay.Get(), &RunEndRelay::RPC_EndWorldMapGame});
}

void WorldMapController::EndGameAction() {
  if (std::exchange(_journeyEnd, true)) return;
  if (!Role::IsGuestOnRun()) _initModel->MainMission()->SetMissionSuccess();
  VariableGetter::GetWorldEndTrigger()->Raise();
}

// Clients

void WorldMapController::FollowSection(int number, const std::string& biome, const std::string& nextBiome) {
  VariableGetter::GetCurrentSectionID()->SetValue(CutForeignNumber(number));
  VariableGetter::GetCurrentBiomeID()->SetValue(biome);
  WorldMapExtension::GetCurrentBiomeVariable()->SetValue(biome);
  VariableGetter::GetNextBiome()->SetValue(nextBiome);
  if (const auto sound = SceneManager::FindFirst<WorldSoundController>()) sound->FollowHost();
}

void WorldMapController::FinishRoom() {
  // A client that is not on the map yet can't see the run to its end. The end of the session has to send it home, and
  // would not from a finished room.
  const bool isOnMap = Instance && Instance->IsActiveAndEnabled();
  if (Matchmaker::Instance && (isOnMap || !Role::IsClient()))
    Matchmaker::Instance->SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::GameFinished);
}

void WorldMapController::SetAllyTankPosFromRPC(Vector3 position) {
  if (!Role::IsConnected()) return;
  _allyTank->SetPosition(position);
  _allyTank->ReinitTank();
}

void WorldMapController::SetMoveTankFromRPC(List<Vector3> points, Vector3 start) {
  if (!Role::IsClient() || points.IsEmpty() || !IsActiveAndEnabled()) return;
  _allyTank->SetPosition(start);
  _allyTank->MoveTank(std::move(points), 0.5f);
}

void WorldMapController::SetFigetingAnimFromRPC() { _allyTank->PlayFidgetingAnimation(); }

}  // namespace gearlock
