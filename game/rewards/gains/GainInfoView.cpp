/*
 * Shows a gained projectile or modifier on a card and completes when a player confirms it. The
 * DisplayItemGain overloads look the item up and pass it to the one that takes its data, which
 * calls Display to start the wait and then fills the card. OnUpdate counts the delay down and
 * turns presses into Confirm. An item that isn't found completes at once without a card, so a list
 * of gains goes on past it.
 */
#include "game/rewards/gains/GainInfoView.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputButtons.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/data/registry/ItemResDataVar.h"
#include "game/data/registry/PlayerDataSet.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/VariableModifier.h"
#include "game/presentation/widgets/UIStaticFunction.h"
#include "game/scenes/pause/PauseDetailItemView.h"
#include "game/worldmap/view/ModifierOptionElementView.h"

namespace gearlock {

DESCRIBE(GainInfoView) {
  FIELDS(_confirmDelayTime);
  OPERATIONS(Confirm);
}

void GainInfoView::Display(Callback<void()> onComplete) {
  _onComplete = std::move(onComplete);
  _confirmCountdown = _confirmDelayTime;
  _isWaiting = true;
  Activate();
}

void GainInfoView::OnUpdate() {
  _confirmCountdown -= Time::Delta();
  PlayerDataSet& players = *VariableGetter::GetActivePlayerDataSet();
  if (players.TakePress(InputButtons::UISubmit) || players.TakePress(InputButtons::Action)) Confirm();
}

void GainInfoView::Confirm() {
  // With a delay of 1 second, a press after 0.6 finds 0.4 left and does nothing. As the card stays
  // up after it is confirmed, _isWaiting keeps further presses from confirming it again.
  if (!_isWaiting || _confirmCountdown > 0) return;
  _isWaiting = false;
  UIStaticFunction::OnButtonConfirm();
  // The callback leaves the member before it runs, because it may call Display on this same card
  // for the next item. Clearing the member afterwards would wipe out the callback just stored, and
  // _isWaiting is reset earlier for the same reason.
  std::exchange(_onComplete, {})();
}

DESCRIBE(ProjectileGainInfoView) {
  FIELDS(_currentSelectedItem, _view, animator);
  REQUIRED(_view, animator);
}

void ProjectileGainInfoView::DisplayItemGain(const std::string& itemID, Callback<void()> onComplete) {
  DisplayItemGain(VariableGetter::GetProjectileDatabase()->Get(itemID), onComplete);
}

void ProjectileGainInfoView::DisplayItemGain(Callback<void()> onComplete) {
  DisplayItemGain(_currentSelectedItem ? _currentSelectedItem->Value : nullptr, onComplete);
}

void ProjectileGainInfoView::DisplayItemGain(Ref<ItemResourceData> item, Callback<void()> onComplete) {
  if (!item) return onComplete();
  Display(onComplete);
  _view->Bind(Make<PauseDetailProjectileModel>(item));
  // Set for each item, since the card can still be active from the one before.
  animator->SetTrigger("popup");
}

DESCRIBE(ModifierGainInfoView) {
  FIELDS(_currentSelectedItem, _getGoodModifierEvent, _getBadModifierEvent, goodBG, badBG, view);
  REQUIRED(view);
  OPERATIONS(DisplayModifierGainFromVariable, Hide);
}

void ModifierGainInfoView::DisplayItemGain(const std::string& itemID, Callback<void()> onComplete) {
  DisplayItemGain(RelicDatabase::FindModifier(itemID), onComplete);
}

void ModifierGainInfoView::DisplayItemGain(Ref<ModifierData> item, Callback<void()> onComplete) {
  if (!item) return onComplete();
  Display(onComplete);
  for (const Ref<SceneObject>& background : goodBG) background->SetActive(item->isGood);
  for (const Ref<SceneObject>& background : badBG) background->SetActive(!item->isGood);
  // Events that were set in the fields come first; one that is missing is looked up at the first
  // gain and then kept.
  if (!_getGoodModifierEvent) _getGoodModifierEvent = VariableGetter::GetGoodModifierTrigger();
  if (!_getBadModifierEvent) _getBadModifierEvent = VariableGetter::GetBadModifierTrigger();
  (item->isGood ? _getGoodModifierEvent : _getBadModifierEvent)->Raise();
  view->SetupView(item->ModifierName(), item->ModifierDescription(), item->iconName, "Atlas_Modifier");
}

void ModifierGainInfoView::DisplayModifierGainFromVariable() {
  // Set before the card is shown, because a missing item calls back at once. Set afterwards, the
  // flag would stay true and DisplayCoroutine would go on waiting.
  _isUnconfirmed = true;
  DisplayItemGain(_currentSelectedItem ? _currentSelectedItem->value : nullptr,
                  {this, [this] { _isUnconfirmed = false; }});
}

Routine ModifierGainInfoView::DisplayCoroutine(Callback<void()> onComplete) {
  // Only DisplayModifierGainFromVariable sets this flag, so it has to be called first. For a card
  // shown by id or by data the wait ends at once.
  co_await While([this] { return _isUnconfirmed; });
  onComplete();
}

}  // namespace gearlock
