#pragma once
#include "game/core/Core.h"

namespace engine {
class Label;
}

namespace gearlock {

/// The host's panel: asks for a public or a private room and shows its code, or what went wrong.
class MultiplayerRoomSetterController : public Component {
  ENGINE_CLASS(MultiplayerRoomSetterController, Component)

 public:
  void Init(Callback<void(bool)> onRoomButtonPressed) { OnCreateRoom = std::move(onRoomButtonPressed); }
  void SetPublic(bool isPublic) { PublicRoom = isPublic; }
  void StartCreateRoom(bool isPublic);
  void CreateRoom();
  /// Gives up a room that is still being made, and hides the panel.
  void Close();

  // The matchmaker's answers.
  void OnRoomSuccesfullyCreated(const std::string& sessionCode);
  void OnRoomCreationFailed(const std::string& errorMessage);
  void FailedCreateNeedUpdate(bool connectionproblem);

 private:
  void OnEnabled() override;
  void OnDisabled() override;
  void OnUpdate() override;

  void ShowRoom(bool exists);
  void ShowConsole(const std::string& text);
  Routine HideConsoleLater();

  bool PublicRoom = false;
  bool _hasRoom = false;
  Ref<Label> textMultiplayerConsole, onlineStatusText, roomIDText;
  Ref<SceneObject> _dialog;                        // stays while the room is being made
  Ref<SceneObject> _localOnlySign;                 // for a room that nobody far away can find
  List<Ref<SceneObject>> _disabledObjectOnJoined;  // go as soon as it is asked for
  List<Ref<SceneObject>> _enabledObjectOnJoined, _disabledObjectOnDisabled;

  Callback<void(bool)> OnCreateRoom;
};

}  // namespace gearlock
