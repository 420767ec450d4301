/*
 * Shows a tank's loadout as rows of cells, a card explaining the focused item, a health bar and
 * the money. ShowLoadout passes a tank to the lists and health views below an object; a list turns
 * it into item models, gives them to its cells and shares one card among them. A cell binds its
 * model to that card on focus and hides the card on losing it. The merchant's row and the money
 * view also listen to the relic basket while enabled, so they follow purchases without being told.
 */
#include "game/mainmenu/tanks/LoadoutViews.h"

#include <cmath>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/UiEvents.h"
#include "game/core/events/GameEvent.h"
#include "game/core/observable/Variables.h"
#include "game/core/ui/AtlasPicker.h"
#include "game/data/definitions/MoneyRegulator.h"
#include "game/data/definitions/RelicDatabase.h"
#include "game/mainmenu/tanks/RelicBasket.h"
#include "game/mainmenu/tanks/TankSelectionInfoView.h"
#include "game/mainmenu/ui/DetailPanels.h"
#include "game/mainmenu/ui/MenuWidgets.h"
#include "game/modifier/ModifierData.h"

namespace gearlock {

DESCRIBE(TankSelectionDetailItemView) {
  FIELDS(_nameText, _descriptionText, _extraDescriptionText, _fromResearchObject, _followsItem);
  REQUIRED(_nameText, _descriptionText, _extraDescriptionText, _fromResearchObject);
}
DESCRIBE(TankSelectionDetailProjectileView) {
  FIELDS(_stats);
  REQUIRED(_stats);
}
DESCRIBE(TankSelectionDetailRelicView) {
  FIELDS(_purseParent, _modifierPrice);
  REQUIRED(_purseParent, _modifierPrice);
}
DESCRIBE(TankSelectionItemView) {
  FIELDS(_button, _background, _itemAtlas, _crossEmpty, _cursorEvent, _filledColor, _emptyColor, _selectedColor,
         _conflictColor);
  REQUIRED(_button, _background, _itemAtlas, _crossEmpty);
}
DESCRIBE(TankSelectionListItemController) {
  FIELDS(_template, _maxContent, _category, _detailPivot);
  REQUIRED(_template);
}
DESCRIBE(TankSelectionHealthView) {
  FIELDS(_barRectTransform, _healthValue, _healthAdditionColor, _healthReductionColor, _healthAdditionFontSize,
         _minHealthBarLength, _maxHealthBarLength, _healthForMinLength, _healthForMaxLength);
  REQUIRED(_barRectTransform, _healthValue);
}
DESCRIBE(TankSelectionMoneyView) {
  FIELDS(_currentMoneyText, _spentMoneyText);
  REQUIRED(_currentMoneyText);
}

void TankSelectionDetailItemView::Invalidate() {
  const Shared<TankSelectionItemModel> item = Model();
  if (!item) return;
  _nameText->SetText(item->GetName());
  _descriptionText->SetText(item->GetDescription());
  _extraDescriptionText->SetText(item->ExtraDescription.empty() ? "" : TextOf(item->ExtraDescription));
  _fromResearchObject->SetActive(item->IsFromResearch);
}

void TankSelectionDetailItemView::SpawnAt(const SceneObject& source) {
  // Comes before the early return, because a card with a fixed place must appear too; it merely
  // skips the move and the animation.
  Activate();
  if (!_followsItem) return;
  SetPosition(source.Position());
  // Moving quickly between cells can start a new animation while the last one still runs, and only
  // one may drive the scale. Unscaled time lets it play even while game time stands still.
  _inTween.Kill();
  _inTween = Tween::Scale(this, 1, 0.1f).SetFrom(Vector3(0.8f, 0.8f, 0.8f)).SetEase(Ease::OutSine).SetUnscaled();
}

void TankSelectionDetailProjectileView::Invalidate() {
  TankSelectionDetailItemView::Invalidate();
  // The cast gives null for an item of another kind, and the stats are then left alone.
  if (const auto projectile = Model().As<TankSelectionProjectileModel>()) _stats->Show(projectile->Data);
}

void TankSelectionDetailRelicView::Invalidate() {
  TankSelectionDetailItemView::Invalidate();
  const auto relic = Model().As<TankSelectionRelicModel>();
  if (!relic) return;
  _modifierPrice->SetNumber(relic->GetPrice());
  // A price is shown only for a relic that neither came with the tank nor from research.
  _purseParent->SetActive(!relic->IsOriginalFromTank && !relic->IsFromResearch);
}

void TankSelectionItemView::PostAwake() {
  OnFocus(_button, {this, &Self::OnSelect});
  _button->Find<ControlEvents>()->onDeselect += {this, &Self::OnDeselect};
  // The lambda looks up OnClick at the moment of the click, so a handler can be set or replaced
  // after this wiring, as ModMerchantView does on each refresh.
  _button->onClick += {this, [this] { OnClick(); }};
  // Confirming sets off, also from a shot whose card was read.
  if (const Ref<TankSelectionInfoView> screen = FindAbove<TankSelectionInfoView>())
    _button->Find<ControlEvents>()->onSubmit += {screen.Get(), [screen] { screen->ButtonSubmit(false); }};
}

// A null model makes an empty cell. A null detailView is allowed as well; focusing the cell then
// opens no card.
void TankSelectionItemView::Init(Shared<TankSelectionItemModel> model, Ref<TankSelectionDetailItemView> detailView) {
  _detailView = detailView;
  Bind(model);
}

void TankSelectionItemView::Invalidate() {
  const Shared<TankSelectionItemModel> item = Model();
  _crossEmpty->SetActive(!item);
  _button->SetInteractable(static_cast<bool>(item));
  _itemAtlas->SetActive(static_cast<bool>(item));
  _background->SetColor(Background());
  if (!item) return;
  const auto offer = item.As<TankSelectionMerchantItemModel>();
  _itemAtlas->ChangeSprite(item->GetIconID());
  // White is set explicitly because a cell is reused, and the grey of an offer that could not be
  // selected would otherwise stay on the next item.
  _itemAtlas->ApplyColor(offer && !offer->Selectable() ? Color(0.5f, 0.5f, 0.5f) : Color::White());
}

// Conflict matters only for an offer that is already selected; an unselected one looks like any
// ordinary filled cell.
Color TankSelectionItemView::Background() const {
  if (!Model()) return _emptyColor;
  const auto offer = Model().As<TankSelectionMerchantItemModel>();
  if (!offer || !offer->Selected()) return _filledColor;
  return offer->Conflict ? _conflictColor : _selectedColor;
}

void TankSelectionItemView::OnSelect() {
  if (!Model() || !_detailView) return;
  RaiseIfSet(_cursorEvent);
  // The card gets its new item before it is activated, so it does not open with the previous one.
  _detailView->Bind(Model());
  _detailView->SpawnAt(GetObject());
}

void TankSelectionItemView::OnDeselect() {
  if (_detailView) _detailView->Deactivate();
}

void TankSelectionListItemController::OnEnabled() {
  if (_category == ETankSelectionItemCategory::MerchantRelic)
    WhileEnabled(RelicBasket::Ids().OnChanged, {this, &Self::Fill});
  Fill();
}

void TankSelectionListItemController::OnDisabled() {
  if (_detailView) _detailView->Deactivate();
}

void TankSelectionListItemController::UpdateSelectedTank(Ref<TankVariable> tank) {
  _currentSelectedTank = tank;
  Fill();
}

// Makes at most one hidden cell per call, which lets a caller spread the cost of copying. Fill
// later uses the same list, so these cells are taken up instead of new ones.
bool TankSelectionListItemController::MakeCellAhead() {
  if (_cells.Count() >= _maxContent) return false;
  _cells.Add(Copy(_template, {.parent = _template->GetObject().Parent(), .active = false}));
  return true;
}

void TankSelectionListItemController::Fill() {
  if (!_currentSelectedTank) return;
  const auto items = TankSelectionItemModel::LoadoutOf(*_currentSelectedTank, _category);
  // The card is made when the first items arrive and then kept for later tanks. Its prefab comes
  // from the first item, so a row relies on its items sharing one kind of card. As long as there
  // are no items, the cells are empty and need none.
  if (!_detailView && !items.IsEmpty()) {
    const CopyPlace place{.parent = &GetObject(), .active = false};
    _detailView = Copy(items.First()->GetItemDetailPrefab(), place)->Find<TankSelectionDetailItemView>();
    _detailView->Find<Rectangle>()->SetPivot(_detailPivot);
  }
  using enum ETankSelectionItemCategory;
  // The two bonus rows shrink to their items, while other rows are padded with empty cells. With
  // room for 6 and 2 items, cells 0 and 1 get items and 2 to 5 get null.
  const bool showsEmptyCells = _category != BonusProjectile && _category != BonusRelic;
  ShowCopies(_cells, _template, showsEmptyCells ? _maxContent : items.Count());
  for (int i = 0; i < _cells.Count(); ++i) _cells[i]->Init(i < items.Count() ? items[i] : nullptr, _detailView);
}

void TankSelectionHealthView::UpdateSelectedTank(const TankVariable& tank) {
  const int base = tank.TankClass() ? tank.StartingPlayerHealth() : 0;
  int extra = 0;
  // Ids that match no known relic add nothing.
  for (const std::string& id : tank.TankMODs())
    if (const Ref<ModifierData> relic = RelicDatabase::FindModifier(id)) extra += relic->GetMaxHealthAddition();

  // The sign is a separate argument because the amount is passed without one. A base of 100 with
  // an extra of -20 reads "100" followed by a coloured "-20"; an extra of 0 leaves the base alone.
  const char* pattern = extra == 0 ? "{0}" : "{0}<size={3}><color={2}>{4}{1}</color></size>";
  _healthValue->SetText(FormatPattern(pattern, base, std::abs(extra),
                                      extra > 0 ? _healthAdditionColor : _healthReductionColor, _healthAdditionFontSize,
                                      extra > 0 ? "+" : "-"));
  // The bar's length includes the relics. With the default range of 10 to 110, a total of 60 gives
  // a share of 0.5 and a width of 65 + 0.5 * 146 = 138.
  const float share = InverseLerp(_healthForMinLength, _healthForMaxLength, base + extra);
  _barRectTransform->SetWidth(Lerp(_minHealthBarLength, _maxHealthBarLength, share));
}

// The tank must not be null if there are health views below, as they take it by reference. A list
// accepts null and then leaves its cells unchanged.
void ShowLoadout(const SceneObject& parent, const Ref<TankVariable>& tank) {
  for (const auto& list : parent.FindAllBelow<TankSelectionListItemController>(true)) list->UpdateSelectedTank(tank);
  for (const auto& health : parent.FindAllBelow<TankSelectionHealthView>(true)) health->UpdateSelectedTank(*tank);
}

void TankSelectionMoneyView::OnEnabled() {
  WhileEnabled(MoneyRegulator::GetStockedMoneyVariable()->OnValueChange(), {this, &Self::CountToStock});
  WhileEnabled(RelicBasket::Ids().OnChanged, {this, &Self::ShowSpent});
  // On enabling, the stock appears at once; a count left over from before would overwrite it step
  // by step.
  _count.Kill();
  _currentMoney = MoneyRegulator().GetStockedMoney();
  ShowStock();
  ShowSpent();
}

void TankSelectionMoneyView::CountToStock() {
  _count.Kill();
  // _currentMoney is the number on display and not the stock itself, so a change in the middle of
  // a count carries on from what the player sees.
  _count =
      Tween::To(this, &Self::_currentMoney, MoneyRegulator().GetStockedMoney(), 0.3f).OnStep({this, &Self::ShowStock});
}

void TankSelectionMoneyView::ShowStock() { _currentMoneyText->SetNumber(_currentMoney); }

void TankSelectionMoneyView::ShowSpent() {
  if (!_spentMoneyText) return;
  // Shown as a deduction: a basket worth 120 reads -120, and an empty total is hidden.
  _spentMoneyText->SetNumber(-RelicBasket::TotalPrice());
  _spentMoneyText->SetActive(RelicBasket::TotalPrice() > 0);
}

}  // namespace gearlock
