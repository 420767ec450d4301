#include "game/mainmenu/title/MainMenuView.h"

#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"
#include "game/mainmenu/title/MainMenuCameraView.h"
#include "game/mainmenu/ui/MenuWidgets.h"

namespace gearlock {

DESCRIBE(MainMenuView) {
  FIELDS(_newGameButton, _hostButton, _multiplayerButton, _researchStationButton, _tutorialButton, _settingButton,
         _quitButton, _mainMenuText, _playCam, _optionCam, _tutorialCam, _researchCam, _inresearchCam, _inSettingCam);
  REQUIRED(_newGameButton, _hostButton, _multiplayerButton, _researchStationButton, _tutorialButton, _settingButton,
           _quitButton, _mainMenuText);
}

static Callback<void()> LookAt(Ref<SceneObject> marker) {
  return [marker] { MainMenuCameraView::SetFocusOnCam(marker); };
}

void MainMenuView::SetupEvent(Callback<void()> newGame, Callback<void()> setting, Callback<void()> research,
                              Callback<void()> restartTutorial, Callback<void()> multiplayer) {
  AssignButtonFunction(_newGameButton, newGame, "main-menu-start", _playCam);
  AssignButtonFunction(_hostButton, newGame, "main-menu-host", _playCam);
  AssignButtonFunction(_multiplayerButton, multiplayer, "multiplayer_ui_title", _researchCam);
  AssignButtonFunction(_researchStationButton, research, "main-menu-research", _researchCam);
  AssignButtonFunction(_tutorialButton, restartTutorial, "main-menu-tutorial", _tutorialCam);
  AssignButtonFunction(_settingButton, setting, "main-menu-setting", _optionCam);
  AssignButtonFunction(
      _quitButton, [] { Game::Current().Quit(); }, "main-menu-quit", nullptr);
  _settingButton->onClick += LookAt(_inSettingCam);
  _researchStationButton->onClick += LookAt(_inresearchCam);
}

void MainMenuView::AssignButtonFunction(const Ref<Button>& button, Callback<void()> onClick, const char* textId,
                                        Ref<SceneObject> marker) {
  const auto describe = [this, textId, marker] {
    _mainMenuText->SetText(GameTextManager::GetText(textId));
    MainMenuCameraView::SetFocusOnCam(marker);
  };
  button->onClick += onClick;
  OnFocus(button, {this, describe});
  button->Find<ControlEvents>()->onDeselect += LookAt(nullptr);
}

void MainMenuView::FocusToSettingButton() { EventSystem::Focus(_settingButton); }
void MainMenuView::FocusToResearchButton() { EventSystem::Focus(_researchStationButton); }
void MainMenuView::FocusToTutorialButton() { EventSystem::Focus(_tutorialButton); }

}  // namespace gearlock
