#pragma once
#include "game/core/Core.h"

namespace gearlock {

class MerchantServiceController;
class UIMerchantMainModel;
class UIMerchantMainView;

/// Runs a visit to a merchant or mechanic on the road. The host shops for the whole crew; guests see the same screens.
class UIMerchantMainController : public Component {
  ENGINE_CLASS(UIMerchantMainController, Component)

 public:
  static inline GameLocal<Ref<UIMerchantMainController>> Instance;

  /// `onBack` runs once, when the visit is over; at once for an unknown merchant.
  void Open(std::string merchantName, Callback<void()> onBack);
  /// For content, which has no callback to give.
  void Visit(std::string merchantName) { Open(merchantName, {}); }
  bool IsOpen() const { return static_cast<bool>(_model); }
  Ref<UIMerchantMainView> GetView() const { return _view; }

  // The main screen's buttons.
  void OnBuy() { OpenService(_buyController); }
  void OnBuyModifier() { OpenService(_relicController); }
  void OnUpgrade() { OpenService(_upgradeController); }
  void OnDiscard() { OpenService(_discardController); }
  void OnRemoveCurse() { OpenService(_removeCurseController); }
  void OnHeal();
  void OnFreeHeal();
  void OnRandomUpgrade();
  void Leave();

  // The ends of the main screen's animations.
  void OnScrollFullOpened();
  void OnScrollClosed();

  /// The visit goes on.
  void Hide();
  /// Hides the stall now, and ends the visit after so many seconds.
  void OneTimeServiceExit(float waitTime);
  void HandleOnDisconnected() { OneTimeServiceExit(0.2f); }
  /// Ends the visit at once.
  void InstantExit();

  /// On a guest: shows one of the services' screens, as the host does.
  template <class Controller>
  void MirrorService() {
    if (IsOpen()) ShowService(FindBelow<Controller>(true));
  }

 private:
  void OnWake() override { Instance = this; }
  void OpenService(Ref<MerchantServiceController> service);
  void ShowService(Ref<MerchantServiceController> service);
  void ScrollOffChildView();
  void CloseServices();
  void AskForLastService(const std::string& question, Callback<void()> service);
  Routine AfterFreeHealCorout(int healed);

  Ref<UIMerchantMainView> _template;
  Ref<MerchantServiceController> _buyController, _relicController, _upgradeController, _discardController,
      _removeCurseController;

  Ref<UIMerchantMainView> _view;
  Shared<UIMerchantMainModel> _model;  // none between visits
  Callback<void()> _onBack;
  bool _onScrollingAnimation = false;
};

}  // namespace gearlock
