#include "game/mainmenu/title/MainMenuView.h"

#include "engine/object/Describe.h"
#include "engine/scene/Game.h"
#include "engine/ui/Button.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiEvents.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/title/MainMenuCameraView.h"
#include "game/mainmenu/ui/MenuWidgets.h"

namespace gearlock {

DESCRIBE(MainMenuView) {
  FIELDS(_newGameButton, _hostButton, _multiplayerButton, _researchStationButton, _tutorialButton, _settingButton,
         _quitButton, _mainMenuText, _draftedMissions, _playCam, _optionCam, _tutorialCam, _researchCam, _inresearchCam,
         _inSettingCam);
  REQUIRED(_newGameButton, _hostButton, _multiplayerButton, _researchStationButton, _tutorialButton, _settingButton,
           _quitButton, _mainMenuText, _draftedMissions);
  OPERATIONS(ShowAbout);
}

static Callback<void()> LookAt(Ref<SceneObject> marker) {
  return [marker] { MainMenuCameraView::SetFocusOnCam(marker); };
}

void MainMenuView::SetupEvent(Callback<void()> newGame, Callback<void()> setting, Callback<void()> research,
                              Callback<void()> restartTutorial, Callback<void()> multiplayer,
                              Callback<int()> cheapestResearch) {
  _cheapestResearch = cheapestResearch;
  AssignButtonFunction(_newGameButton, newGame, "main-menu-start", _playCam);
  AssignButtonFunction(_hostButton, newGame, "main-menu-host", _playCam);
  AssignButtonFunction(_multiplayerButton, multiplayer, "multiplayer_ui_title", _researchCam);
  AssignButtonFunction(_researchStationButton, research, "main-menu-research", _researchCam);
  AssignButtonFunction(_tutorialButton, restartTutorial, "main-menu-tutorial", _tutorialCam);
  AssignButtonFunction(_settingButton, setting, "main-menu-setting", _optionCam);
  AssignButtonFunction(_quitButton, {this, &Self::AskToQuit}, "main-menu-quit", nullptr);
  _settingButton->onClick += LookAt(_inSettingCam);
  _researchStationButton->onClick += LookAt(_inresearchCam);
}

/// What there is to want: how the story goes on, and what the savings may buy.
std::string MainMenuView::About() const {
  List<Shared<MissionData>> story = _draftedMissions->Missions;
  story.RemoveWhere([](const Shared<MissionData>& mission) {
    return mission->StampID().empty() || SaveGameExtension::GetCompletedMission()->IsUnlocked(mission->MissionID());
  });
  const int savings = MoneyRegulator().GetStockedMoney();
  if (_aboutId == "main-menu-research") {
    const int price = _cheapestResearch();
    if (price == 0) return TextOf("main-menu-research-none", savings);
    if (price > savings) return TextOf("main-menu-research-save", savings, price);
  }
  if (_aboutId != "main-menu-start" || story.IsEmpty()) return TextOf(_aboutId, savings);
  return story.Count() == 1 ? TextOf("main-menu-next", story.First()->MissionTitle())
                            : TextOf("main-menu-choices", story.Count());
}

void MainMenuView::AskToQuit() {
  Ask({.Text = TextOf("title-quitQuestion"), .OnYes = [] { Game::Current().Quit(); }});
}

void MainMenuView::ShowAbout() { _mainMenuText->SetText(About()); }

void MainMenuView::AssignButtonFunction(const Ref<Button>& button, Callback<void()> onClick, const char* textId,
                                        Ref<SceneObject> marker) {
  const auto describe = [this, textId, marker] {
    _aboutId = textId;
    ShowAbout();
    MainMenuCameraView::SetFocusOnCam(marker);
  };
  button->onClick += onClick;
  OnFocus(button, {this, describe});
  button->Find<ControlEvents>()->onDeselect += LookAt(nullptr);
}

void MainMenuView::FocusToCrewButton(bool wasHost) { EventSystem::Focus(wasHost ? _hostButton : _multiplayerButton); }
void MainMenuView::FocusToSettingButton() { EventSystem::Focus(_settingButton); }
void MainMenuView::FocusToResearchButton() { EventSystem::Focus(_researchStationButton); }
void MainMenuView::FocusToTutorialButton() { EventSystem::Focus(_tutorialButton); }

}  // namespace gearlock
