#pragma once
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class MissionList;

/// The front menu.
class MainMenuView : public MenuScreen {
  ENGINE_CLASS(MainMenuView, MenuScreen)

 public:
  void SetupEvent(Callback<void()> newGame, Callback<void()> setting, Callback<void()> research,
                  Callback<void()> restartTutorial, Callback<void()> multiplayer, Callback<int()> cheapestResearch);
  /// To meet the crew again: a host opens a room, a guest joins one.
  void FocusToCrewButton(bool wasHost);
  void FocusToSettingButton();
  void FocusToResearchButton();
  void FocusToTutorialButton();
  /// Of the selected button; also when other missions are on offer.
  void ShowAbout();

 private:
  std::string About() const;
  void AskToQuit();
  void AssignButtonFunction(const Ref<Button>& button, Callback<void()> onClick, const char* textId,
                            Ref<SceneObject> marker);

  Ref<Button> _newGameButton, _hostButton, _multiplayerButton, _researchStationButton, _tutorialButton, _settingButton,
      _quitButton;
  Ref<Label> _mainMenuText;  // tells of the selected button
  Ref<MissionList> _draftedMissions;
  std::string _aboutId = "main-menu-start";
  Callback<int()> _cheapestResearch;
  // Places for the camera.
  Ref<SceneObject> _playCam, _optionCam, _tutorialCam, _researchCam, _inresearchCam, _inSettingCam;
};

}  // namespace gearlock
