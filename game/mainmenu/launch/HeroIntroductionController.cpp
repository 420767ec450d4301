/*
 * Leads from the chosen mission to the start of the drive. Open goes through tank selection and
 * InstantPlayerSelect skips it; both reach OpenPlayerSelect, which opens the lobby or asks for a
 * room. DonePlayerSelect then plays the briefing, if there is one, before the launch animation and
 * LeaveMenu. The tutorial and hosting flags, set beforehand, decide which way the later steps go.
 */
#include "game/mainmenu/launch/HeroIntroductionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/mainmenu/launch/HeroIntroductionView.h"
#include "game/mainmenu/missions/QuestActions.h"
#include "game/mainmenu/tanks/TankSelectionController.h"
#include "game/session/Role.h"
#include "game/session/matchmaking/NetworkSceneTransition.h"

namespace gearlock {

DESCRIBE(HeroIntroductionController) {
  FIELDS(_view, _tankSelectionController, _onRoomWanted, _onGuestLeft);
  REQUIRED(_view, _tankSelectionController);
  OPERATIONS(SetHosting, Open, InstantPlayerSelect, Close, OpenPlayerSelect, DonePlayerSelect, CancelPlayerSelect,
             HeroTalkedFinished, PlayStartMissionAnimation);
}

void HeroIntroductionController::Open() {
  _tutorialFlow = false;
  _view->PlayEnterAnimation({_tankSelectionController.Get(), &TankSelectionController::FirstOpen});
  _view->ShowHero(VariableGetter::GetCurrentHero()->ActiveHeroVariable);
  _tankSelectionController->Init({this, &Self::OpenPlayerSelect});
}

void HeroIntroductionController::InstantPlayerSelect() {
  _tutorialFlow = true;
  // Clears an earlier choice to host, so that OpenPlayerSelect opens the lobby on this device.
  _isHosting = false;
  // The forced tank has to be selected before the next line hands the current selection to the
  // ally.
  TankData::GetCurrentlySelectedTankNameVariable()->SetValue(MissionData::Current().ForcedTank());
  TankData::GetAllyTank()->SetTank(VariableGetter::GetTankSelectionCurrent());
  _view->PlayEnterAnimation({this, &Self::OpenPlayerSelect});
}

void HeroIntroductionController::Close() { _view->Deactivate(); }

void HeroIntroductionController::OpenPlayerSelect() {
  if (_isHosting) return _onRoomWanted();
  SinglePlayerTrigger()->Raise();
  MainMenuEventExtension::GetPlayerSelectStartEvent()->Raise();
}

void HeroIntroductionController::CancelPlayerSelect() {
  // A guest joins at the lobby and has no yard open to return to.
  if (!_view->IsActive()) return _onGuestLeft();
  if (!_tutorialFlow) return _tankSelectionController->FirstOpen();
  // The tutorial had no tank selection to go back to, so cancelling leaves the yard altogether.
  Close();
  RestartTutorialCancel()->Raise();
}

void HeroIntroductionController::DonePlayerSelect() {
  if (_tutorialFlow) return TutorialExtension::GetTutorialOpeningStartEvent()->Raise();
  // Guests wait here; the host runs the briefing and then launches for the session.
  if (Role::IsClient()) return;
  if (const Shared<CutsceneDialogueAction> briefing = MissionData::Current().GetStartingDialogue())
    briefing->ExecuteCutscene({this, &Self::HeroTalkedFinished});
  else
    HeroTalkedFinished();
}

void HeroIntroductionController::HeroTalkedFinished() {
  // Offline the animation starts directly. In a session the host sends the call, and a guest who
  // gets here does nothing.
  if (!Role::IsConnected())
    PlayStartMissionAnimation();
  else if (Role::IsHost() && NetworkSceneTransition::Instance)
    NetworkSceneTransition::Instance->RPC_MainMenuLaunchTank();
}

void HeroIntroductionController::PlayStartMissionAnimation() {
  _view->ShowHero(VariableGetter::GetCurrentHero()->ActiveHeroVariable);  // guests have not been here before
  _view->PlayStartMissionAnimation(&Self::LeaveMenu);
}

void HeroIntroductionController::LeaveMenu() {
  if (Role::IsClient())
    SceneManager::Load(MULTIPLAYER_CURTAIN_SCENE);
  else
    MainMenuEventExtension::GetNewGameEvent()->Raise();
}

}  // namespace gearlock
