/*
 * Shows gained items one at a time, in a view for projectiles or one for modifiers, each made on
 * first use and then kept. ShowEach takes the ids from the front and goes on whenever a card
 * completes.
 */
#include "game/rewards/gains/GainInfoController.h"

#include "engine/object/Describe.h"
#include "game/rewards/gains/GainInfoView.h"

namespace gearlock {

DESCRIBE(GainInfoController) {
  FIELDS(_viewPivot);
  OPERATIONS(HideProjectilePopUp, HideModifierPopUp);
}

void GainInfoController::ShowProjectilePopUp(List<std::string> projectilesID, Callback<void()> onFinished) {
  // No view is made for an empty list. ShowEach may then get a null view, but it calls onFinished
  // before it would use it.
  if (!projectilesID.IsEmpty() && !_projectileGainView) _projectileGainView = MakeView(ProjectileTemplate());
  ShowEach(_projectileGainView, projectilesID, onFinished);
}

void GainInfoController::ShowModifierPopUp(List<std::string> modifiersID, Callback<void()> onFinished) {
  if (!modifiersID.IsEmpty() && !_modifierGainView) _modifierGainView = MakeView(ModifierTemplate());
  ShowEach(_modifierGainView, modifiersID, onFinished);
}

Ref<GainInfoView> GainInfoController::MakeView(const Ref<SceneObject>& viewTemplate) {
  return Copy(viewTemplate, {.parent = _viewPivot ? _viewPivot : &GetObject()})->Find<GainInfoView>();
}

void GainInfoController::ShowEach(Ref<GainInfoView> view, List<std::string> ids, Callback<void()> onFinished) {
  if (ids.IsEmpty()) return onFinished();
  const std::string first = ids.First();
  ids.RemoveAt(0);
  // The callback holds copies of the view, the remaining ids and onFinished, as it can run after
  // this call has ended. With A, B and C, completing A calls ShowEach with B and C, until the
  // empty list ends the chain.
  view->DisplayItemGain(first, [=] { ShowEach(view, ids, onFinished); });
}

void GainInfoController::HideProjectilePopUp() {
  if (_projectileGainView) _projectileGainView->Deactivate();
}

void GainInfoController::HideModifierPopUp() {
  if (_modifierGainView) _modifierGainView->Deactivate();
}

}  // namespace gearlock
