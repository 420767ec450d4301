#pragma once
#include "game/data/definitions/NPCData.h"
#include "game/mainmenu/merchant/MerchantRelay.h"

namespace gearlock {

class MerchantServiceView;
class UIMerchantMainModel;

/// Runs one of a merchant's screens, which it makes on first use. On a guest that screen waits for what the host sends.
class MerchantServiceController : public Component {
  ENGINE_CLASS(MerchantServiceController, Component)

 public:
  void Open(const Shared<UIMerchantMainModel>& mainModel, Callback<void()> onBack);
  /// Once the main screen has made way.
  void GiveControl();
  void Close();

  /// None before it was opened.
  Ref<MerchantServiceView> GetView() const { return _view; }

 protected:
  virtual void Announce(MerchantRelay& guests) {}
  /// What the screen is to show now.
  virtual Shared<IBaseModel> ModelFor(const Shared<UIMerchantMainModel>& mainModel) { return nullptr; }

 private:
  Ref<MerchantServiceView> _template;
  Ref<MerchantServiceView> _view;
};

/// Keeps its offers for as long as a visit lasts.
class MerchantShelfController : public MerchantServiceController {
  ENGINE_CLASS(MerchantShelfController, MerchantServiceController)

 protected:
  virtual Shared<IBaseModel> DrawOffers(const NPCData& merchant, int section) { return nullptr; }
  Shared<IBaseModel> ModelFor(const Shared<UIMerchantMainModel>& mainModel) override;

 private:
  Shared<UIMerchantMainModel> _cachedMainModel;
  Shared<IBaseModel> _offers;
};

class UIMerchantBuyController : public MerchantShelfController {
  ENGINE_CLASS(UIMerchantBuyController, MerchantShelfController)

  void Announce(MerchantRelay& guests) override;
  Shared<IBaseModel> ModelFor(const Shared<UIMerchantMainModel>& mainModel) override;
  Shared<IBaseModel> DrawOffers(const NPCData& merchant, int section) override;
};

class UIMerchantRelicController : public MerchantShelfController {
  ENGINE_CLASS(UIMerchantRelicController, MerchantShelfController)

  void Announce(MerchantRelay& guests) override;
  Shared<IBaseModel> DrawOffers(const NPCData& merchant, int section) override;
};

class UIMerchantUpgradeController : public MerchantServiceController {
  ENGINE_CLASS(UIMerchantUpgradeController, MerchantServiceController)

  void Announce(MerchantRelay& guests) override;
  Shared<IBaseModel> ModelFor(const Shared<UIMerchantMainModel>& mainModel) override;
};

class UIMerchantDiscardController : public MerchantServiceController {
  ENGINE_CLASS(UIMerchantDiscardController, MerchantServiceController)

  void Announce(MerchantRelay& guests) override;
  Shared<IBaseModel> ModelFor(const Shared<UIMerchantMainModel>& mainModel) override;
};

class UIMerchantRemoveCurseController : public MerchantServiceController {
  ENGINE_CLASS(UIMerchantRemoveCurseController, MerchantServiceController)

  Shared<IBaseModel> ModelFor(const Shared<UIMerchantMainModel>& mainModel) override;
};

}  // namespace gearlock
