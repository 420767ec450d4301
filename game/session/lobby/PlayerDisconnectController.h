#pragma once
#include "engine/scene/Activity.h"
#include "game/core/ui/BaseView.h"
#include "game/session/lobby/PlayerDisconnectModel.h"

namespace engine {
class Label;
class Rectangle;
struct ControllerNotice;
}  // namespace engine

namespace gearlock {

class GameTextLektReplacer;

/// Names the player whose controller is gone, and waits for a press of "submit".
class PlayerDisconnectView : public View<PlayerDisconnectModel> {
  ENGINE_CLASS(PlayerDisconnectView, BaseView)

 public:
  void Invalidate() override;

  /// Somebody has pressed "submit" on this controller, or "cancel" on the keyboard while nobody is left.
  Callback<void(Controller*)> _onPlayerRejoin;
  /// Anybody has pressed "cancel": there may be no spare controller.
  Callback<void()> _onPlayerContinue;

 private:
  void OnEnabled() override;
  void OnUpdate() override;

  Ref<Label> _notificationText;
  Ref<GameTextLektReplacer> _helpText;
  Ref<Rectangle> _goOn;  // a button for those who have only a finger or the mouse
  float _shownAt = 0;
};

/// Holds back all player input from the loss of a controller until its player has confirmed on one again.
class PlayerDisconnectController : public Component {
  ENGINE_CLASS(PlayerDisconnectController, Component)

 public:
  static inline GameLocal<Ref<PlayerDisconnectController>> Instance;

  /// Asks for every player of this device who has nothing to play with.
  void CheckIsAnyPlayerLostController();
  void OnPlayerTryRejoin(Controller* pressed);
  /// Stops waiting for anybody.
  void Dismiss();

 private:
  void OnWake() override;
  void OnEnabled() override;
  void OnLateUpdate() override;

  void OnControllerDisconnected(const ControllerNotice& notice);
  Controller* FindTouchController() const;
  void StartNotificationView();
  void OnPlayerContinue();
  void GoOnIfAllAreBack();
  Routine ResumeGame();

  Ref<PlayerDisconnectView> _view;
  std::string mobileCustomGUID = "5be44990-9dc2-4dcb-a59e-bb8e0a40f7c2";  // the on-screen controller's hardware type

  Shared<PlayerDisconnectModel> _model = Make<PlayerDisconnectModel>();
  Activity _asking{*this};
  Routine _resumeGameCoroutine;
};

}  // namespace gearlock
