#pragma once
#include "engine/scene/Activity.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Controller;
class InputPlayer;
class Label;
class Rectangle;
struct ControllerNotice;
}  // namespace engine

namespace gearlock {

class GameTextLektReplacer;
class PlayerDataVariable;

/// The players, from 0, who have lost their controller: the oldest loss first.
class PlayerDisconnectModel : public ChangeableBaseModel {
 public:
  const List<int>& DisconnectedPlayerID() const { return _disconnectedPlayerID; }
  static List<Ref<PlayerDataVariable>> AllActivePlayerData();
  void AddDisconnectedPlayer(int playerID);
  void RemoveDisconnectedPlayer(int playerID);
  /// The first, if there is one.
  void RemoveDisconnectedPlayer();

  /// The one at that place of the list gets the keyboard, or the free controller that was pressed last.
  void AssignPlayerNewControl(int place, bool isKeyboard);
  void AssignPlayerNewControl(bool isKeyboard) { AssignPlayerNewControl(0, isKeyboard); }
  /// Nobody at this device has a gamepad or the keyboard.
  static bool IsNobodyLeft();
  /// Takes a lost controller from its player; the mouse goes with the keyboard.
  static void ReleaseControl(InputPlayer& player, const ControllerNotice& notice);

 private:
  List<int> _disconnectedPlayerID;
};

/// Names the player whose controller is gone, and waits for a press of "submit".
class PlayerDisconnectView : public View<PlayerDisconnectModel> {
  ENGINE_CLASS(PlayerDisconnectView, BaseView)

 public:
  void Invalidate() override;

  /// On a free controller; true for the keyboard. "Cancel" counts too when nobody else could play on.
  Callback<void(bool)> _onPlayerRejoin;
  /// On one that the player still holds; or anybody has pressed "cancel", since there may be no spare controller.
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

  /// Asks for every player of this device who has neither a gamepad nor the keyboard.
  void CheckIsAnyPlayerLostController();
  void OnPlayerTryRejoin(bool isKeyboard);
  /// Stops waiting for anybody.
  void Dismiss();

 private:
  void OnWake() override;
  void OnEnabled() override;

  void OnControllerDisconnected(const ControllerNotice& notice);
  Controller* FindTouchController() const;
  void StartNotificationView(int playerID);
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
