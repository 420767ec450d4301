/*
 * Runs the screen on which the player pages through generated missions and picks one with its
 * hero. Activate prepares the model and the view; buttons, swipes and menu input then lead to
 * Turn, ButtonBack or ButtonSelect, which all check IsMoveable first. Choosing a mission writes
 * it, its hero and its tank into the shared variables before the selection event is raised.
 */
#include "game/mainmenu/selection/HeroSelectionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/input/InputButtons.h"
#include "game/core/input/SwipeTouchInputDetect.h"
#include "game/core/observable/Variables.h"
#include "game/data/definitions/MissionData.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/NPCData.h"
#include "game/data/definitions/TankData.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/mainmenu/missions/QuestExtension.h"
#include "game/mainmenu/selection/HeroSelectionModel.h"
#include "game/mainmenu/selection/MissionSelectionView.h"
#include "game/presentation/widgets/MenuInput.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(HeroSelectionController) {
  FIELDS(_view, _generatedMissions, _swipeTouchInputDetect, _inputDelay);
  REQUIRED(_view, _generatedMissions);
  OPERATIONS(Activate, Deactivate, SetActiveControl, ShowNext, ShowPrevious, ButtonSelect, ButtonBack);
}

void HeroSelectionController::OnStart() {
  // Swiping to the right goes back one page, matching the direction keys in OnUpdate.
  if (_swipeTouchInputDetect)
    _swipeTouchInputDetect->RegisterSwipeAction({this, [this](float delta) { Turn(delta > 0 ? -1 : 1); }});
}

void HeroSelectionController::Activate() {
  if (!_model) {
    // Without missions nothing is shown and control goes straight back. No model is kept, so the
    // next call tries again.
    if (_generatedMissions->Missions.IsEmpty()) return _backAction();
    _model = Make<HeroSelectionModel>(_generatedMissions->Missions);
  }
  // Each time: a lesson may have brought its own tank since.
  TankData::GetCurrentlySelectedTankNameVariable()->SetValue(SaveGameProgression::Get()->Data().LastUsedTank);
  // With a delay of 0.5, opening at time 10 ignores input until 10.5.
  _lockedUntil = Time::Now() + _inputDelay;
  // If the screen closed in mid-turn, a leftover flag would block all input.
  _isInTransition = false;
  _view->Deactivate();  // it may still be on its way out, which would end by hiding it
  _view->Activate();
  _view->SetActiveControl(true);
  _view->Bind(_model);
  MainMenuEventExtension::GetMissionSelectionBeginTrigger()->Raise();
}

void HeroSelectionController::Deactivate() { _view->Deactivate(); }

void HeroSelectionController::SetActiveControl(bool isActive) { _view->SetActiveControl(isActive); }

// The common gate for input: the view must have control, no page turn may be running and the delay
// after opening must be over.
bool HeroSelectionController::IsMoveable() const {
  return _view && _view->TakesInput() && !_isInTransition && Time::Now() >= _lockedUntil;
}

void HeroSelectionController::OnUpdate() {
  if (!IsMoveable()) return;
  // The pages are a stack that is pushed aside: to the right brings back the previous one.
  if (const int direction = MenuInput::Direction(InputButtons::UIHorizontal))
    Turn(-direction);
  else if (MenuInput::TakePress(InputButtons::UICancel))
    ButtonBack();
}

void HeroSelectionController::Turn(int step) {
  // With a single choice there is nothing to turn to, so no transition starts.
  if (!IsMoveable() || _model->GetTotalChoices() < 2) return;
  _isInTransition = true;
  // From index 0 a step back passes -1; keeping the index in range is left to the model.
  _model->ChangeSelectionIndex(_model->HeroSelectedIndex() + step);
  // Input stays blocked until the transition reports its end.
  _view->PlayTransition({this, [this] { _isInTransition = false; }});
}

void HeroSelectionController::ButtonBack() {
  if (!IsMoveable()) return;
  UIStaticFunction::OnButtonNegative();
  Deactivate();
  _backAction();
}

void HeroSelectionController::ButtonSelect() {
  if (!IsMoveable()) return;
  UIStaticFunction::OnButtonPositive();
  // Control is taken away first, so a second press during the end transition can't select again.
  // The view is hidden only when that transition finishes.
  _view->SetActiveControl(false);
  SelectMission(_model->GetSelectedMission());
  _view->PlayEndTransition({this, &Self::Deactivate});
}

void HeroSelectionController::SelectMission(const Shared<MissionData>& mission) {
  VariableGetter::GetCurrentMission()->SetMissionData(mission);
  // Raised before hero and tank are set, so its listeners can rely only on the mission.
  QuestExtension::GetTakeQuestTrigger()->Raise({mission->Quest(), {}});
  VariableGetter::GetCurrentHero()->ActiveHeroVariable = mission->Hero();

  const Ref<StringVariable> tankName = TankData::GetCurrentlySelectedTankNameVariable();
  // A forced tank replaces the selected name for this mission; Activate restores the last used one
  // the next time the screen opens.
  if (!mission->ForcedTank().empty()) tankName->SetValue(mission->ForcedTank());
  TankData::GetAllyTank()->SetTank(VariableGetter::GetTankSelectionCurrent());
  // Stays last, so that listeners find mission, hero and tank in place.
  MainMenuEventExtension::GetSelectMissionEvent()->Raise();
}

}  // namespace gearlock
