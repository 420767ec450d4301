#include "game/session/lobby/UIJoinMultiplayer.h"

#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/core/events/GameEvent.h"
#include "game/session/lobby/JoinPlayerNetworkController.h"

namespace gearlock {

DESCRIBE(UIJoinMultiplayer) {
  FIELDS(closeButton, mainPanel, privatePanel, toPrivatePanelButton, consoleText, menuClosedEvent, joinPublicButton,
         toPrivateActivity, joinPrivateButton);
  REQUIRED(mainPanel, privatePanel);
  OPERATIONS(OpenPrivateRoomPanel, OnCloseButtonClicked, SetInteractible);
}

void UIJoinMultiplayer::OnStart() {
  if (closeButton) closeButton->onClick += {this, &Self::OnCloseButtonClicked};
  if (toPrivatePanelButton) toPrivatePanelButton->onClick += {this, [this] { OpenPrivateRoomPanel(true); }};
}

void UIJoinMultiplayer::OpenPrivateRoomPanel(bool enable) {
  if (consoleText) consoleText->SetText("");
  menuState = enable ? MenuState::PRIVATE : MenuState::MAIN;
  mainPanel->SetActive(!enable);
  privatePanel->SetActive(enable);
}

void UIJoinMultiplayer::OnCloseButtonClicked() {
  JoinPlayerNetworkController::LeaveSession();
  if (menuState == MenuState::PRIVATE) return OpenPrivateRoomPanel(false);
  GetObject().SetActive(false);
  SetInteractible(false);
  RaiseIfSet(menuClosedEvent);
}

void UIJoinMultiplayer::SetInteractible(bool interactible) {
  for (const Ref<Button>& button : {joinPublicButton, toPrivateActivity, joinPrivateButton})
    if (button) button->SetInteractable(interactible);
}

void UIJoinMultiplayer::AddListenerJoinPublic(Callback<void()> action) {
  if (joinPublicButton) joinPublicButton->onClick += std::move(action);
}

void UIJoinMultiplayer::AddListenerJoinPrivate(Callback<void()> action) {
  if (joinPrivateButton) joinPrivateButton->onClick += std::move(action);
}

}  // namespace gearlock
