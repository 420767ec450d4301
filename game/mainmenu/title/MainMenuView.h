#pragma once
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

/// The front menu.
class MainMenuView : public MenuScreen {
  ENGINE_CLASS(MainMenuView, MenuScreen)

 public:
  void SetupEvent(Callback<void()> newGame, Callback<void()> setting, Callback<void()> research,
                  Callback<void()> restartTutorial, Callback<void()> multiplayer);
  void FocusToSettingButton();
  void FocusToResearchButton();
  void FocusToTutorialButton();

 private:
  void AssignButtonFunction(const Ref<Button>& button, Callback<void()> onClick, const char* textId,
                            Ref<SceneObject> marker);

  Ref<Button> _newGameButton, _hostButton, _multiplayerButton, _researchStationButton, _tutorialButton, _settingButton,
      _quitButton;
  Ref<Label> _mainMenuText;  // tells of the selected button
  // Places for the camera.
  Ref<SceneObject> _playCam, _optionCam, _tutorialCam, _researchCam, _inresearchCam, _inSettingCam;
};

}  // namespace gearlock
