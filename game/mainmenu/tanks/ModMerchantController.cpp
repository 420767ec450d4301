/*
 * Runs the shop for relics bought before a mission. The controller makes the view and draws the
 * offer on the first opening and keeps both, so reopening shows the same relics. The view rebuilds
 * its items at each refresh, reads the remaining allowance from RelicBasket, and reports its
 * closing through a callback.
 */
#include "game/mainmenu/tanks/ModMerchantController.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/SaveGameExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameStringsVariable.h"
#include "game/mainmenu/tanks/LoadoutViews.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/mainmenu/tanks/TankSelectionItemModel.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/modifier/ModifierData.h"
#include "game/presentation/widgets/UIStaticFunction.h"

namespace gearlock {

DESCRIBE(ModMerchantView) {
  FIELDS(_template, _detailView, _limitBuy);
  REQUIRED(_template, _detailView, _limitBuy);
  OPERATIONS(ButtonClose);
}
DESCRIBE(ModMerchantController) {
  FIELDS(_template, _shownRelicCount);
  REQUIRED(_template);
}

ModMerchantModel::ModMerchantModel(int shownOptionCount) {
  // Gathers all relics that qualify, without duplicates, and then removes random ones until the
  // count fits. Each candidate thus has the same chance to stay, and a short list is shown whole.
  for (const std::string& id : SaveGameExtension::GetUnlockedRelics()->UnlockedData) {
    const Ref<ModifierData> relic = RelicDatabase::FindModifier(id);
    if (relic && relic->Type() == ModifierType::Mod && relic->BuyableOnMissionStart() && !ShownItems.Contains(relic))
      ShownItems.Add(relic);
  }
  while (ShownItems.Count() > shownOptionCount) ShownItems.RemoveAt(Random::Current().Range(0, ShownItems.Count()));
}

void ModMerchantView::Invalidate() {
  if (!Model()) return;
  const List<Ref<ModifierData>>& relics = Model()->ShownItems;
  ShowCopies(_cells, _template, relics.Count());
  for (int i = 0; i < relics.Count(); ++i) {
    const auto item = Make<TankSelectionMerchantItemModel>(relics[i], *VariableGetter::GetTankSelectionCurrent());
    _cells[i]->Init(item, _detailView);
    // The handler captures the item made in this pass, so it has to be replaced together with it.
    _cells[i]->OnClick = {this, [this, item] { OnSelect(item); }};
  }
  const int remaining = RelicBasket::Max_Mod - RelicBasket::Count();
  _limitBuy->SetText(remaining > 0 ? TextOf("heroSelection-limitbuy", remaining) : "");
}

void ModMerchantView::OnSelect(const Shared<TankSelectionMerchantItemModel>& item) {
  if (!item->Selectable()) return UIStaticFunction::OnButtonNegative();
  item->ToggleSelected();
  // The whole view is redrawn, since a pick also changes the remaining allowance.
  Invalidate();
}

void ModMerchantView::OnUpdate() {
  if (TakePress(InputButtons::UICancel)) ButtonClose();
}

void ModMerchantView::ButtonClose() {
  UIStaticFunction::OnButtonNegative();
  Deactivate();
  OnClose();
}

void ModMerchantController::Open(Callback<void()> onClosed) {
  if (!_view) _view = Copy(_template, {.parent = &GetObject()});
  if (!_model) _model = Make<ModMerchantModel>(_shownRelicCount);
  // Replaced on each opening, so the closing is reported to the latest caller.
  _view->OnClose = onClosed;
  _view->Activate();
  _view->Bind(_model);
  // Comes last, as the view must be active and bound before it has cells to select.
  _view->SelectFirstItem();
}

}  // namespace gearlock
