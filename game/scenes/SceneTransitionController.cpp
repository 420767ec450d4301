/*
 * Routes scene changes to the fader, versus and tutorial views, and hands each of them the same
 * registry of scenes that persist. The first instance survives loads, and a later one destroys
 * itself on wake. When the session is lost, a routine fades home, covers the screen for a while
 * and clears up the network objects. Until the role stops counting as connected, plain fades asked
 * for by others are dropped, so that they cannot compete with that routine.
 */
#include "game/scenes/SceneTransitionController.h"

#include "engine/data/Text.h"
#include "engine/net/NetworkRunner.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/ISceneController.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/TransitionExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/presentation/transitions/FaderTransitionView.h"
#include "game/rewards/treasure/UITreasureController.h"
#include "game/scenes/TutorialFaderTransitionView.h"
#include "game/scenes/VersusTransitionView.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/Matchmaker.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"
#include "game/stage/StageDataVariable.h"
#include "game/story/cutscene/CutscenePlayer.h"
#include "game/worldmap/view/WorldmapAssetManager.h"

namespace gearlock {

DESCRIBE(SceneTransitionController) {
  FIELDS(_faderView, _versusView, _tutorialFaderView, _stageVariable, _allyTankData, _enemyTankData,
         _networkHandlerPrefab, multiplayerBlackCoverCanvas);
  OPERATIONS(FadeTransitionByName, FadeNext, FadeTransitionByModel, VersusTransitionByName, VersusTransitionByModel,
             TutorialTransitionByName, FadeRestart, VersusRestart, BattleFadeOut, FromMainMenuToWorldmap,
             ChangeSceneMainMenuToWorldMap, NetworkOpenVersusView, SetTransitionIsFalse, OnLoadGCDone, AddNewScene,
             LoadSceneAdditive, LoadSceneAdditiveAsync, SpawnSceneTransitionNetworkHandler,
             DestroyTransitionNetworkHandler, EnableMultiplayerHostDisconnectCover, NetworkedDisconnectedFromServer);
}

void SceneTransitionController::OnWake() {
  // Comes first so that a second copy neither replaces Instance nor initialises the views again.
  if (Instance) return Destroy(this);
  Instance = this;
  SceneManager::KeepAcrossLoads(GetObject());

  // Not at start: other components may ask for a transition in theirs.
  if (!_faderView) _faderView = *FaderTransitionView::FaderInstance;
  // Third choice, after the assigned field and the fader that already exists: a copy parented to
  // this object, so that it survives scene loads together with it.
  ASSET(FaderTransitionView, Template, "/Scene/Prefab_SceneFader_View");
  if (!_faderView) _faderView = Copy(Template(), {.parent = &GetObject()});
  _faderView->Init(Make<SceneTransitionModel>());
  if (_tutorialFaderView) _tutorialFaderView->Init(Make<SceneTransitionModel>());
  if (_versusView) _versusView->Init(Make<VersusTransitionModel>(_stageVariable, _allyTankData, _enemyTankData));
}

// Registers the controllers of scenes that are loaded already, so that a later additive request
// for one of these scenes is skipped.
void SceneTransitionController::OnStart() {
  for (const auto& controller : SceneManager::FindAll<BaseControllerScenebound>())
    if (auto scene = controller.As<ISceneController>()) AddNewScene(scene->GetSceneName(), scene->GetSceneController());
}

// A fade asked for while a lost session is being left is dropped, not queued.
void SceneTransitionController::FadeTransitionByName(const std::string& sceneName) {
  if (!IsLeavingSession()) _faderView->TransitionTo(_createdScene, sceneName);
}

void SceneTransitionController::FadeNext(std::string sceneName) { StartRoutine(FadeWhenFree(std::move(sceneName))); }

// The name is held by value because the routine outlives the call that started it. The
// lost-session check is made when the fader becomes free, not when the fade was asked for.
Routine SceneTransitionController::FadeWhenFree(std::string sceneName) {
  co_await While([this] { return _faderView->IsOnTransition(); });
  FadeTransitionByName(sceneName);
}

void SceneTransitionController::FadeTransitionByModel() {
  if (!IsLeavingSession()) _faderView->TransitionByModel(_createdScene);
}

void SceneTransitionController::VersusTransitionByName(const std::string& sceneName) {
  _versusView->TransitionTo(_createdScene, sceneName);
}

void SceneTransitionController::VersusTransitionByModel() { _versusView->TransitionByModel(_createdScene); }

void SceneTransitionController::TutorialTransitionByName(const std::string& sceneName) {
  _tutorialFaderView->TransitionTo(_createdScene, sceneName);
}

void SceneTransitionController::FadeRestart() { _faderView->TransitionTo(_createdScene, SceneManager::ActiveName()); }

void SceneTransitionController::VersusRestart() { VersusTransitionByName(SceneManager::ActiveName()); }

// An empty scene target means a plain fade to targetScene, whatever the load type says. Otherwise
// targetScene is ignored and the type picks the view.
void SceneTransitionController::BattleFadeOut(const std::string& targetScene) {
  if (TransitionExtension::GetSceneLoadTargetVariable()->Value().empty()) return FadeTransitionByName(targetScene);
  switch (static_cast<GearlockTransitionType>(TransitionExtension::GetSceneLoadTypeVariable()->Value())) {
    case GearlockTransitionType::NormalFade:
      return FadeTransitionByModel();
    case GearlockTransitionType::Versus:
      return VersusTransitionByModel();
    case GearlockTransitionType::TutorialFade:
      return _tutorialFaderView->TransitionByModel(_createdScene);
  }
}

void SceneTransitionController::FromMainMenuToWorldmap() {
  if (!Role::IsConnected()) return ChangeSceneMainMenuToWorldMap();
  LogInfo(FormatPattern("Is Server: {0}", Role::IsHostOrOffline()));
  // Only a connected peer gets this far, so the test stands for the host here. Without a
  // NetworkSceneTransition instance nothing starts.
  if (Role::IsHostOrOffline() && NetworkSceneTransition::Instance) NetworkSceneTransition::Instance->StartToWorldMap();
}

// Drops the preloaded cutscenes and cached map prefabs before the fade begins. The callback given
// to the fade preloads the mission's map assets and then raises the trigger, in that order; a
// client does neither.
void SceneTransitionController::ChangeSceneMainMenuToWorldMap() {
  CutscenePlayer::ClearAllPreloadedCutsceneData();
  WorldmapAssetManager::ClearChacedPrefabResource();
  _faderView->TransitionTo(_createdScene, "WorldMapScene", {}, [] {
    if (Role::IsClient()) return;
    MissionData::Current().PreloadMissionWorldmapAssets();
    VariableGetter::GetMissionPreloadTrigger()->Raise();
  });
}

void SceneTransitionController::NetworkOpenVersusView() { _versusView->NetworkOpenVersus(); }

void SceneTransitionController::SetTransitionIsFalse() { _versusView->SetTransitionIsFalse(); }

// Tells all three views, since nothing here records which one is in the middle of a transition.
// Views that are unset are passed over.
void SceneTransitionController::OnLoadGCDone() {
  for (const auto& view : List<Ref<SceneTransitionView>>{_faderView, _versusView, _tutorialFaderView})
    if (view) view->GCCollected();
}

void SceneTransitionController::AddNewScene(const std::string& sceneName, Ref<BaseControllerScenebound> controller) {
  _createdScene->Add(sceneName, controller);
}

// Asks the registry, not the scene manager: a scene counts once it has been registered, for
// instance through AddNewScene.
bool SceneTransitionController::IsSceneExist(const std::string& sceneName) const {
  return static_cast<bool>(_createdScene->Find(sceneName));
}

void SceneTransitionController::LoadSceneAdditive(const std::string& sceneName) {
  if (!IsSceneExist(sceneName)) SceneManager::Load(sceneName, true);
}

void SceneTransitionController::LoadSceneAdditiveAsync(const std::string& sceneName) {
  if (!IsSceneExist(sceneName)) SceneManager::LoadAsync(sceneName, true);
}

void SceneTransitionController::SpawnSceneTransitionNetworkHandler() {
  if (!Role::IsHost() || !_networkHandlerPrefab) return;
  const Ref<NetworkRunner> runner = Matchmaker::Instance->Runner();
  if (runner->Spawn(_networkHandlerPrefab, {}, {}, runner->LocalPlayer()))
    LogInfo("[Host] spawn network transition handler");
  else
    LogWarning("[Host] failed to spawn network transition handler: Failed");
}

// Acts on whichever handler and runner are current at the time of the call. LeaveLostSession
// therefore calls it only if no new session has begun.
void SceneTransitionController::DestroyTransitionNetworkHandler() {
  if (!Role::IsHost() || !NetworkSceneTransition::Instance) return;
  if (const Ref<NetworkObject> handler = NetworkSceneTransition::Instance->Network())
    Matchmaker::Instance->Runner()->Despawn(handler);
}

void SceneTransitionController::EnableMultiplayerHostDisconnectCover(bool isShown) {
  if (multiplayerBlackCoverCanvas) multiplayerBlackCoverCanvas->SetActive(isShown);
}

// The coins are kept at once, before the routine's first wait. The treasure controller hears of
// the disconnection only later, about 1.5 seconds after the fade home has begun.
void SceneTransitionController::NetworkedDisconnectedFromServer(const std::string& fallbackScene) {
  if (!Matchmaker::Instance || Matchmaker::Instance->IsGameFinished()) return;
  if (UITreasureController::Instance) UITreasureController::Instance->KeepCoinsOfLostSession();
  _disconnectedCoroutine.Stop();  // it may still run for an earlier session
  _disconnectedCoroutine = StartRoutine(LeaveLostSession(fallbackScene));
}

// Both conditions count: once the role is no longer connected, fades pass again even though the
// routine may still be waiting.
bool SceneTransitionController::IsLeavingSession() const {
  return Role::IsConnected() && _disconnectedCoroutine.IsRunning();
}

// Counted from the start of the fade home, the cover appears at about 0.5 seconds, the network
// objects are cleared at 1.5, and the cover goes at 2.5.
Routine SceneTransitionController::LeaveLostSession(std::string fallbackScene) {
  // The menu answers keys before this routine has ended.
  const auto hasStartedAnew = [lost = Matchmaker::Instance->Runner()] {
    const Ref<Matchmaker> keeper = Matchmaker::Instance;
    return keeper && (keeper->IsCreatingRoom() || (keeper->Runner() && keeper->Runner() != lost));
  };
  // A transition that is under way would swallow the way home, or load its own scene after it.
  if (_versusView) _versusView->Halt();
  co_await While([this] { return _faderView->IsOnTransition(); });
  // Calls the view directly, because FadeTransitionByName would refuse while this routine runs and
  // the role is still connected.
  _faderView->TransitionTo(_createdScene, fallbackScene);
  co_await Seconds(0.5f);

  EnableMultiplayerHostDisconnectCover(true);
  co_await Seconds(1);

  if (!hasStartedAnew()) DestroyTransitionNetworkHandler();
  if (UITreasureController::Instance) UITreasureController::Instance->DisconnectedFromNetwork();
  if (_versusView) _versusView->Release();
  co_await Seconds(1);

  LogInfo("[NETWORK] Game is disconnected, return to main menu");
  EnableMultiplayerHostDisconnectCover(false);
  // Asked afresh, because a room may have been opened during the last second, and the reset would
  // overwrite its status.
  if (Matchmaker::Instance && !hasStartedAnew())
    Matchmaker::Instance->SetCurrentRoomStatus(Matchmaker::RoomCreationStatus::None);
}

}  // namespace gearlock
