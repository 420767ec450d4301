/*
 * Runs the research station and moves the player between its front screen, item lists and
 * expedition. One model, made in OnStart, is bound to the front view and to the main view, so both
 * show the same offers. Open creates the main view on first use and keeps it. The list and
 * expedition calls use that view directly and need an earlier Open, whereas the tutorial calls
 * check for it first.
 */
#include "game/mainmenu/research/ResearchController.h"

#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/data/registry/ResearchExtension.h"
#include "game/mainmenu/expedition/ExpeditionController.h"
#include "game/mainmenu/research/ResearchItemListView.h"
#include "game/mainmenu/research/ResearchModel.h"
#include "game/mainmenu/research/ResearchViews.h"

namespace gearlock {

DESCRIBE(ResearchController) {
  FIELDS(_template, _frontView);
  REQUIRED(_template, _frontView);
  OPERATIONS(UpdateFrontShopCount, OpenBullet, OpenGadget, OpenMod, OpenEngineShop, OpenExpedition, SetActiveBack,
             SetActiveListBack, SetActiveListControl, SelectFirstButton, SelectListFirstButton);
}

void ResearchController::OnStart() {
  _model = Make<ResearchModel>();
  _frontView->Bind(_model);
  if (ResearchModel::IsResearchOpenable()) CallLater(0, {this, &Self::StartTimers});
}

void ResearchController::StartTimers() {
  // Only projectiles and mods get a timer here. The update event follows once, after all of them
  // are set.
  for (const auto& item : _model->GetItemFromCategory({ResearchCategory::Projectile, ResearchCategory::Mod}))
    item->SetTimer();
  ResearchExtension::GetListUpdatedEvent()->Raise();
}

void ResearchController::UpdateFrontShopCount() { _frontView->Invalidate(); }

void ResearchController::Open(Callback<void()> onClose) {
  if (!_mainView) {
    _mainView = Copy(_template, {.parent = &GetObject()});
    _mainView->SetUpEvent(this);
    _mainView->Bind(_model);
  }
  // Set on every opening, because the view is reused and would otherwise keep the callback of the
  // previous caller.
  _mainView->OnExit = onClose;
  _mainView->Activate();
  _mainView->ShowFrontScreen(true);
  _mainView->SelectFirstItem();
}

void ResearchController::OpenList(ResearchCategory category, const std::string& headerId) {
  const ResearchModel::Items items = _model->GetItemFromCategory({category});
  // An empty category leaves the front screen showing instead of opening a blank list.
  if (items.IsEmpty()) return;
  _mainView->ShowFrontScreen(false);
  _mainView->SetHeader(headerId);
  _mainView->GetList()->Open(items);
}

void ResearchController::OpenExpedition() {
  _mainView->ShowFrontScreen(false);
  // The front screen was hidden just before; this callback is what brings it back.
  _mainView->GetExpedition()->Activate({this, [this] { _mainView->ShowFrontScreen(true); }});
}

void ResearchController::SetActiveBack(bool isActive) {
  if (_mainView) _mainView->IsBackable = isActive;
}

void ResearchController::SetActiveListBack(bool isActive) {
  if (_mainView) _mainView->IsListBackable = isActive;
}

void ResearchController::SetActiveListControl(bool isActive) {
  if (_mainView) _mainView->GetList()->SetActiveControl(isActive);
}

void ResearchController::SelectFirstButton() {
  if (_mainView) _mainView->SelectFirstItem();
}

void ResearchController::SelectListFirstButton() {
  if (_mainView) _mainView->GetList()->SelectFirstItem();
}

}  // namespace gearlock
