#pragma once
#include "game/core/events/ISceneController.h"
#include "game/core/ui/BaseController.h"
#include "game/rewards/result/GameResultModel.h"

namespace gearlock {

class BoolVariable;
class DraftingController;
class GainInfoController;
class GameEventSceneCreated;
class GameResultView;
class PlayerProgressController;

/// Runs everything between the end of a battle and the way on: the result screen, then the drafts of a win or the
/// review of a lost run. In a session it keeps the peers in step through GameResultControllerNetwork.
class GameResultController : public BaseControllerScenebound, public ISceneController {
  ENGINE_CLASS(GameResultController, BaseControllerScenebound)

 public:
  static inline GameLocal<Ref<GameResultController>> Instance;

  std::string GetSceneName() override { return "GameResultScene"; }
  Ref<BaseControllerScenebound> GetSceneController() override { return this; }
  Ref<PlayerProgressController> ProgressController() const { return _progressController; }

  void SetResult(bool isWin);
  /// Does nothing while a result shows.
  void StartShowResult();
  void StartShowResult(bool isWin);
  void StartStatReview();
  void StartTreasureDrafting();
  void EndResultScreen();
  void Deactivate();

  /// Projectiles, then relics, then a machine, as far as the battle drops them.
  void StartDrafting(Callback<void()> onFinished);
  bool isDrafting() const;
  void SetDraftingFalse();

  // Sessions.
  /// On a client, after the host has opened or closed a draft.
  void FollowHostDraft();
  void RegisterOnClientCurtainClosed();
  void HandleOnDisconnected();
  void EnableMultiplayerCanvas(bool isShown);

 private:
  /// One kind of draft, and how often it is held.
  struct Stage {
    Ref<DraftingController> screen;
    int count = 0;
    List<std::string> (GameResultController::*options)() const = nullptr;
    std::optional<int> cardCount;  // else the screen's own
  };

  void OnWake() override;
  void OnStart() override;
  void AfterAnimation(bool isWin);
  Routine IELoseAction();
  void KeepHostsProgress();
  void NetworkedServerSetProgress();

  List<Stage> DraftStages() const;
  List<std::string> ProjectileOptions() const;
  List<std::string> ModifierOptions() const;
  List<std::string> MachineOptions() const;
  Routine HoldDrafts(Callback<void()> onFinished);
  Routine HoldDraft(Stage stage);
  Routine ServerWaitForClients();
  Routine ReportStandby();
  void OnHostEnded();

  Ref<GameResultView> _view;
  Ref<PlayerProgressController> _progressController;
  Ref<GameEvent> LoseStartEvent, WinStartEvent, ResultCloseScreenEvent;
  Ref<GameEvent> NextGameEvent;     // after a win; not on clients, whom the host leads on
  Ref<GameEvent> GameplayEndEvent;  // after a loss, on every peer
  Ref<BoolVariable> _result;
  Ref<DraftingController> _projectileDraftingController, _modifierDraftingController;
  Ref<GainInfoController> _gains;  // confirms what a draft has given
  Ref<GameEventSceneCreated> _sceneCreatedEvent;
  Ref<SceneObject> MultiplayerFetchDataCanvas;  // shown while this peer waits for others
  Ref<SceneObject> _guestsPause;                // their way out while the host chooses
  bool _showsOnStart = false;

  Shared<GameResultModel> _currentModel;
  bool _inShowResult = false;
  bool _isGuest = false;  // a client when the result began, whether or not the session has lasted
  Routine _drafts, _standby;
  List<std::string> ClientDraftingOptions;  // those on this client's screen
};

}  // namespace gearlock
