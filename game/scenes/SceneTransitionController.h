#pragma once
#include "game/core/ui/BaseController.h"
#include "game/data/definitions/SceneTransitionModel.h"

namespace gearlock {

class FaderTransitionView;
class TutorialFaderTransitionView;
class VersusTransitionView;

/// Makes every scene change, through one of its three views. The first one lives as long as the game.
class SceneTransitionController : public BaseControllerScenebound {
  ENGINE_CLASS(SceneTransitionController, BaseControllerScenebound)

 public:
  static inline GameLocal<Ref<SceneTransitionController>> Instance;

  // "By model" leads to the scene that the scene-target variable names. A restart loads the active scene anew.
  void FadeTransitionByName(const std::string& sceneName);
  /// After the transition that is under way, which would swallow another.
  void FadeNext(std::string sceneName);
  void FadeTransitionByModel();
  void VersusTransitionByName(const std::string& sceneName);
  void VersusTransitionByModel();
  void TutorialTransitionByName(const std::string& sceneName);
  void FadeRestart();
  void VersusRestart();
  /// Leaves a battle: to the scene target by the view that the load-type variable names, else by a fade to this scene.
  void BattleFadeOut(const std::string& targetScene);

  /// In a session the host leads every peer there, and a client's call does nothing.
  void FromMainMenuToWorldmap();
  /// This peer alone.
  void ChangeSceneMainMenuToWorldMap();

  void NetworkOpenVersusView();
  void SetTransitionIsFalse();
  /// Answers the garbage-collected event of the empty scene.
  void OnLoadGCDone();

  // Scenes that persist. They are not loaded a second time.
  void AddNewScene(const std::string& sceneName, Ref<BaseControllerScenebound> controller);
  bool IsSceneExist(const std::string& sceneName) const;
  void LoadSceneAdditive(const std::string& sceneName);
  void LoadSceneAdditiveAsync(const std::string& sceneName);

  // Host only.
  void SpawnSceneTransitionNetworkHandler();
  void DestroyTransitionNetworkHandler();

  void EnableMultiplayerHostDisconnectCover(bool isShown);
  /// Answers the loss of the session, unless the game was over anyway.
  void NetworkedDisconnectedFromServer(const std::string& fallbackScene);

 private:
  void OnWake() override;
  void OnStart() override;

  bool IsLeavingSession() const;
  Routine FadeWhenFree(std::string sceneName);
  Routine LeaveLostSession(std::string fallbackScene);

  Ref<FaderTransitionView> _faderView;  // made from its template when unset
  Ref<VersusTransitionView> _versusView;
  Ref<TutorialFaderTransitionView> _tutorialFaderView;
  Ref<StageDataVariable> _stageVariable;
  Ref<TankData> _allyTankData, _enemyTankData;
  Ref<SceneObject> _networkHandlerPrefab;
  Ref<SceneObject> multiplayerBlackCoverCanvas;

  Shared<SceneRegistry> _createdScene = Make<SceneRegistry>();
  Routine _disconnectedCoroutine;
};

}  // namespace gearlock
