#pragma once
#include "game/core/Core.h"

namespace gearlock {

class GameEvent;
class HeroSelectionController;
class MainMenuView;
class ResearchController;

/// Leads from the front menu to the other screens at home, and back.
class MainMenuController : public Component {
  ENGINE_CLASS(MainMenuController, Component)

 public:
  void NewGame();
  void Setting();
  void Multiplayer();
  void ReplayTutorial();
  void OpenResearchStation();

  void ShowFrontMenu();
  void HideFrontMenu();
  void BackFromSetting();
  void BackFromTutorial();
  void OnFirstPlayerJoin();

 private:
  void OnStart() override { StartRoutine(Begin()); }
  void OnEnabled() override;
  void OnDisabled() override;
  Routine Begin();
  void BackFromResearch();

  Ref<MainMenuView> _view;
  Ref<HeroSelectionController> _heroSelectionController;
  Ref<ResearchController> _researchController;
  Ref<GameEvent> _mainMenuStart, _frontMainMenuOpen, _frontMainMenuClose, _restartTutorialTrigger;
  Ref<GameEvent> _openSettingEvent, _playerJoinedEvent, _multiplayerCallTrigger;  // optional
};

}  // namespace gearlock
