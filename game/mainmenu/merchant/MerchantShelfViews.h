#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/merchant/MerchantOffers.h"
#include "game/mainmenu/merchant/MerchantServiceView.h"
#include "game/mainmenu/ui/MenuWidgets.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasUIPicker;
class HeroAmmoDetailView;
class ItemColorView;
class ItemResourceColor;
class ModifierDetailView;

/// One offer on a shelf.
class MerchantOfferView : public Component {
  ENGINE_CLASS(MerchantOfferView, Component)

 public:
  void SetupItem(const MerchantOfferLook& offer);
  void ChangeToOnSold();
  bool IsOnSale() const { return !_offer.Hidden && !_offer.Sold; }
  Ref<Button> GetButton() const { return _button; }
  const Component& Icon() const;
  Callback<void()> OnClick, OnSelect;

 private:
  void OnWake() override;

  Ref<Button> _button;
  Ref<AtlasUIPicker> _atlas;
  Ref<ItemColorView> _outline;  // for projectiles
  Ref<Image> _coinImage;
  Ref<Label> _priceText;
  Ref<SceneObject> _soldBG, _saleBG, _unknownContainer;

  MerchantOfferLook _offer;
};

/// A shelf of projectiles or relics.
class MerchantShelfView : public View<MerchantShelfModel, MerchantServiceView> {
  ENGINE_CLASS(MerchantShelfView, MerchantServiceView)

 public:
  void Invalidate() override;
  void CheckItemBuy(const Shared<MerchantOffer>& offer);

  // On guests.
  void GetGeneratedItemData(const MerchantOfferLook& offer);
  void SetItemSoldFromRPC(int index) { ShowSold(index); }
  void ClientClearAllItem() { DropCopies(_generatedItem); }

 protected:
  /// Hidden for none.
  virtual void ShowItemDetail(const std::string& id, const Vector3& place) {}
  virtual void SendOffer(const MerchantOfferLook& offer) {}
  virtual void SendSold(int index) {}

 private:
  void PutOut(int index, const MerchantOfferLook& offer);
  void OnSelect(int index, const std::string& id);
  void ShowSold(int index);

  Ref<MerchantOfferView> _templateItem;
  Ref<SceneObject> _tutorialText;  // how to buy what is selected
  Ref<SceneObject> _effectOnBuy;  // optional

  List<Ref<MerchantOfferView>> _generatedItem;
};

/// How many of the crew's projectiles are of one element.
class UIMerchantBuyItemTotalView : public Component {
  ENGINE_CLASS(UIMerchantBuyItemTotalView, Component)

 public:
  int Count() const;
  void Show(int count);

 private:
  Ref<Label> _totalText;
  Ref<ItemResourceColor> _projectileType;
};

class UIMerchantBuyView : public MerchantShelfView {
  ENGINE_CLASS(UIMerchantBuyView, MerchantShelfView)

 public:
  void Invalidate() override;
  /// On guests.
  void SetGeneratedItemTotalView(int index, int count);

 private:
  void OnEnabled() override;
  void ShowTotals();
  void ShowItemDetail(const std::string& id, const Vector3& place) override;
  void SendOffer(const MerchantOfferLook& offer) override;
  void SendSold(int index) override;

  Ref<HeroAmmoDetailView> _projectileDetailView;
  List<Ref<UIMerchantBuyItemTotalView>> _totalViews;
};

class UIMerchantRelicView : public MerchantShelfView {
  ENGINE_CLASS(UIMerchantRelicView, MerchantShelfView)

  void ShowItemDetail(const std::string& id, const Vector3& place) override;
  void SendOffer(const MerchantOfferLook& offer) override;
  void SendSold(int index) override;

  Ref<ModifierDetailView> _detailView;
};

}  // namespace gearlock
