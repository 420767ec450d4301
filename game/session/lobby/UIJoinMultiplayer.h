#pragma once
#include "game/core/Core.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class GameEvent;

/// The join panel's two pages: any public room, or a private one by its code.
class UIJoinMultiplayer : public Component {
  ENGINE_CLASS(UIJoinMultiplayer, Component)

 public:
  void OpenPrivateRoomPanel(bool enable);
  /// Leaves a pending session and goes back one page.
  void OnCloseButtonClicked();
  void SetInteractible(bool interactible);
  void AddListenerJoinPublic(Callback<void()> action);
  void AddListenerJoinPrivate(Callback<void()> action);

 private:
  enum class MenuState { MAIN, PRIVATE };

  void OnEnabled() override { OpenPrivateRoomPanel(false); }
  void OnStart() override;

  Ref<SceneObject> mainPanel, privatePanel;
  Ref<Button> closeButton, toPrivatePanelButton, joinPublicButton, toPrivateActivity, joinPrivateButton;
  Ref<Label> consoleText;
  Ref<GameEvent> menuClosedEvent;

  MenuState menuState = MenuState::MAIN;
};

}  // namespace gearlock
