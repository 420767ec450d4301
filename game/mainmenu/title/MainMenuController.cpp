#include "game/mainmenu/title/MainMenuController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/research/ResearchController.h"
#include "game/mainmenu/selection/HeroSelectionController.h"
#include "game/mainmenu/title/MainMenuView.h"
#include "game/worldmap/decoration/WorldMapDecorationManager.h"

namespace gearlock {

DESCRIBE(MainMenuController) {
  FIELDS(_view, _heroSelectionController, _researchController, _mainMenuStart, _frontMainMenuOpen, _frontMainMenuClose,
         _restartTutorialTrigger, _openSettingEvent, _playerJoinedEvent, _multiplayerCallTrigger);
  REQUIRED(_view, _heroSelectionController, _researchController, _mainMenuStart, _frontMainMenuOpen,
           _frontMainMenuClose, _restartTutorialTrigger);
  OPERATIONS(NewGame, Setting, Multiplayer, ReplayTutorial, OpenResearchStation, ShowFrontMenu, HideFrontMenu,
             BackFromSetting, BackFromTutorial, OnFirstPlayerJoin);
}

void MainMenuController::OnEnabled() {
  RaiseIfSet(_frontMainMenuOpen);
  WorldMapDecorationManager::Clear();
}

void MainMenuController::OnDisabled() { RaiseIfSet(_frontMainMenuClose); }

Routine MainMenuController::Begin() {
  co_await NextFrame();
  _view->SetupEvent({this, &Self::NewGame}, {this, &Self::Setting}, {this, &Self::OpenResearchStation},
                    {this, &Self::ReplayTutorial}, {this, &Self::Multiplayer});
  _heroSelectionController->SetupBackEvent({this, &Self::ShowFrontMenu});
  ShowFrontMenu();
  OnFirstPlayerJoin();
  _mainMenuStart->Raise();
}

void MainMenuController::OnFirstPlayerJoin() {
  _view->SelectFirstItem();
  RaiseIfSet(_playerJoinedEvent);
}

void MainMenuController::ShowFrontMenu() {
  _view->Activate();
  _view->SetActiveControl(true);
  _view->SelectLastButton();
  _frontMainMenuOpen->Raise();
}

void MainMenuController::HideFrontMenu() {
  if (!_view->IsActive()) return;
  _view->SetActiveControl(false);
  _view->Deactivate();
  _frontMainMenuClose->Raise();
}

void MainMenuController::NewGame() {
  HideFrontMenu();
  _heroSelectionController->Activate();
}

void MainMenuController::Multiplayer() {
  HideFrontMenu();
  RaiseIfSet(_multiplayerCallTrigger);
}

/// The front menu gives way when the settings report that they are open.
void MainMenuController::Setting() { RaiseIfSet(_openSettingEvent); }

void MainMenuController::BackFromSetting() {
  ShowFrontMenu();
  _view->FocusToSettingButton();
}

void MainMenuController::ReplayTutorial() {
  HideFrontMenu();
  VariableGetter::GetCurrentMission()->SetAsTutorialMission();
  _restartTutorialTrigger->Raise();
}

void MainMenuController::BackFromTutorial() {
  ShowFrontMenu();
  _view->FocusToTutorialButton();
}

void MainMenuController::OpenResearchStation() {
  HideFrontMenu();
  _researchController->Open({this, &Self::BackFromResearch});
}

void MainMenuController::BackFromResearch() {
  _researchController->UpdateFrontShopCount();
  ShowFrontMenu();
  _view->FocusToResearchButton();
}

}  // namespace gearlock
