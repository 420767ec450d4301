/*
 * Declares the grids in which the crew pays to lose a projectile or a curse. Both screens share
 * the cells, price, empty text and detail panel of MerchantRemovalView, and add what fills the
 * grid and what a click leads to.
 */
#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/merchant/MerchantServiceView.h"
#include "game/mainmenu/merchant/MerchantServices.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class HeroAmmoDetailView;
class ItemColorView;
class ItemResourceData;
class ModifierData;

/// One thing that the crew can get rid of.
class MerchantRemovalItemView : public Component {
  ENGINE_CLASS(MerchantRemovalItemView, Component)

 public:
  /// The colour is that of its outline.
  void SetupItem(const std::string& spriteName, Color color, bool isInteractable);
  // Set by the grid that holds the cell; the button calls whatever they hold at that moment.
  Callback<void()> OnClick, OnSelect;

 private:
  void OnWake() override;

  Ref<AtlasUIPicker> _atlas;
  Ref<ItemColorView> _outline;
  Ref<Button> _button;
};

/// A grid of things that a merchant takes away, for one price.
class MerchantRemovalView : public MerchantServiceView {
  ENGINE_CLASS(MerchantRemovalView, MerchantServiceView)

 protected:
  Ref<MerchantRemovalItemView> _templateItem;
  // The discard screen shows it when the bank is down to its minimum, the curse screen when there
  // is no curse.
  Ref<SceneObject> _emptyText;
  Ref<Label> _priceText;
  Ref<HeroAmmoDetailView> _projectileDetailView;

  // Cell i stands for item i of the list last shown. The callbacks keep such indices, so change
  // the list and the cells together.
  List<Ref<MerchantRemovalItemView>> _generatedItem;
};

class UIMerchantDiscardView : public View<UIMerchantDiscardModel, MerchantRemovalView> {
  ENGINE_CLASS(UIMerchantDiscardView, MerchantRemovalView)

 public:
  void Invalidate() override;
  /// On guests.
  void GetGeneratedItemData(const std::string& spriteName, Color color, bool emptyText, bool isClear);

 private:
  void CheckItemDiscard(Ref<ItemResourceData> projectile);
};

class UIMerchantRemoveCurseView : public View<UIMerchantRemoveCurseModel, MerchantRemovalView> {
  ENGINE_CLASS(UIMerchantRemoveCurseView, MerchantRemovalView)

 public:
  void Invalidate() override;

 private:
  void OnEnabled() override;
  // Which modifier went doesn't matter, because Invalidate reads the whole list again.
  void OnCurseGone(Ref<ModifierData>) { Invalidate(); }
  void CheckItemRemoveCurse(Ref<ModifierData> curse);
};

}  // namespace gearlock
