/*
 * Runs the tank choice by passing control between the grid, the tank's own screen and the mod
 * merchant. Init makes a new model for each mission and wires both views to it, so it has to come
 * before either screen is opened. A choice in the model leads to the tank's screen. Confirming
 * there publishes the tank, closes both views and calls the callback from Init, while going back
 * closes them and raises an event instead.
 */
#include "game/mainmenu/tanks/TankSelectionController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/rules/ScriptableRules.h"
#include "game/data/registry/MainMenuEventExtension.h"
#include "game/mainmenu/launch/HeroIntroductionView.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/mainmenu/tanks/ModMerchantController.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/mainmenu/tanks/TankSelectionInfoView.h"
#include "game/mainmenu/tanks/TankSelectionItemModel.h"
#include "game/mainmenu/tanks/TankSelectionModel.h"
#include "game/mainmenu/tanks/TankSelectionPickView.h"

namespace gearlock {

DESCRIBE(TankSelectionController) {
  // Fields left out of REQUIRED may be unset: the hero view is checked before use, the events go
  // through RaiseIfSet, and a missing _buyModRule leaves the shop unlocked.
  FIELDS(_tankInfoView, _tankSelectView, _startingMissionMerchant, _buyModRule, _heroIntroView, _selectOpenEvent,
         _infoOpenEvent, _merchantOpenEvent, infoselect);
  REQUIRED(_tankInfoView, _tankSelectView, _startingMissionMerchant);
  OPERATIONS(FirstOpen, OpenSelectTank, NavigateToInfo, OpenMerchant, CloseInfoAndSelect, SetTankSelectControl,
             SetTankInfoControl, ReselectTankSelection, ReselectTankInfo, SetInfoSelect);
}

void TankSelectionController::OnStart() { StartRoutine(MakeCellsAhead()); }

/// One in each frame, so that the frame that opens the screen is no longer than others.
Routine TankSelectionController::MakeCellsAhead() {
  co_await NextFrame();
  // The throwaway model only serves to load the prefab early. Null will do, as its constructor
  // takes the default projectile instead.
  Make<TankSelectionProjectileModel>(nullptr)->GetItemDetailPrefab();  // each list reads it when it is filled
  const auto lists = _tankInfoView->GetObject().FindAllBelow<TankSelectionListItemController>(true);
  // A list is tested again after each wait, since the scene may have changed between two frames.
  for (int i = 0; i < lists.Count(); ++i)
    while (lists[i] && lists[i]->MakeCellAhead()) co_await NextFrame();
}

void TankSelectionController::Init(Callback<void()> onInteractionFinished) {
  MainMenuEventExtension::GetTankSelectionBeginEvent()->Raise();
  // Without a model this is the first Init, so old picks are dropped. Later missions keep theirs,
  // as far as the money reaches.
  if (!_model) RelicBasket::Ids().Empty();
  RelicBasket::TrimToBudget();
  infoselect = true;
  _onFinished = onInteractionFinished;
  _model = Make<TankSelectionModel>(_buyModRule);
  _model->OnTankSelected += {this, &Self::NavigateToInfo};

  _tankSelectView->OnBack = {this, &Self::Back};
  _tankSelectView->Bind(_model);
  // A forced tank has no grid to go back to, so this line needs the finished model.
  _tankInfoView->OnBack = {this, _model->IsUsedTankForced ? &Self::Back : &Self::OpenSelectTank};
  _tankInfoView->OnConfirm = {this, &Self::Confirm};
  _tankInfoView->OnOpenMerchantRequest = {this, &Self::OpenMerchant};
  _tankInfoView->Init(_model);
}

void TankSelectionController::FirstOpen() {
  if (_model->IsUsedTankForced)
    NavigateToInfo();
  else
    OpenSelectTank();
}

void TankSelectionController::OpenSelectTank() {
  // The exchange sets the flag to true again, so a false one holds back a single call and the next
  // one opens the grid.
  if (!std::exchange(infoselect, true)) return;
  // The tank's screen stays active as a preview along with the grid, but without buttons or
  // control.
  _tankInfoView->Activate();
  _tankInfoView->SetTankSelected(false);
  if (_heroIntroView) {
    _heroIntroView->SetFocusOnTank(false);
    _heroIntroView->SetFocusOnPlayer(false);
  }
  _tankSelectView->Activate();
  _tankSelectView->HoverToSelectedTank();
  RaiseIfSet(_selectOpenEvent);
}

void TankSelectionController::NavigateToInfo() {
  _tankSelectView->Deactivate();
  _tankInfoView->Activate();
  _tankInfoView->SetTankSelected(true);
  _tankInfoView->SelectFirstItem();
  if (_heroIntroView) {
    _heroIntroView->SetFocusOnPlayer(false);  // the crew may come back from the lobby
    _heroIntroView->SetFocusOnTank(true);
  }
  RaiseIfSet(_infoOpenEvent);
}

void TankSelectionController::OpenMerchant() {
  RaiseIfSet(_merchantOpenEvent);
  _tankInfoView->SetTankSelected(false);
  _startingMissionMerchant->Open({this, &Self::NavigateToInfo});
  OpenModMerchantTrigger()->Raise();
}

void TankSelectionController::Confirm() {
  _model->Confirm();
  // The buttons go at once, so that they don't invite a second press during the delay.
  _tankInfoView->SetTankSelected(false);
  if (_heroIntroView) _heroIntroView->SetFocusOnPlayer(true);
  CallLater(0.3f, {this, [this] {
                     CloseInfoAndSelect();
                     _onFinished();
                   }});
}

void TankSelectionController::Back() {
  CloseInfoAndSelect();
  MainMenuEventExtension::GetTankSelectionBackEvent()->Raise();
}

void TankSelectionController::CloseInfoAndSelect() {
  _tankInfoView->Deactivate();
  _tankSelectView->Deactivate();
}

void TankSelectionController::SetTankSelectControl(bool isActive) { _tankSelectView->SetActiveControl(isActive); }
void TankSelectionController::SetTankInfoControl(bool isActive) { _tankInfoView->SetActiveControl(isActive); }
void TankSelectionController::ReselectTankSelection() { _tankSelectView->HoverToSelectedTank(); }
void TankSelectionController::ReselectTankInfo() { _tankInfoView->SelectFirstItem(); }

}  // namespace gearlock
