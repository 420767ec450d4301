#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/merchant/MerchantServices.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Animator;
class Button;
class Label;
}  // namespace engine

namespace gearlock {

class AtlasPicker;
class GameEvent;
class UIMerchantMainController;

/// A merchant's stall: who it is, the crew's coins, and a button for each service.
class UIMerchantMainView : public View<UIMerchantMainModel, MenuScreen> {
  ENGINE_CLASS(UIMerchantMainView, MenuScreen)

 public:
  /// Once: wires the buttons to the controller.
  void SetupEvent(Ref<UIMerchantMainController> controller);
  void Invalidate() override;
  /// Makes way for a service's screen, or takes over again. The animation reports its end.
  void SetScroll(bool scrollOn);
  void ButtonBack();
  void AnimateRandomUpgrade();

 private:
  void OnEnabled() override;
  void OnUpdate() override;
  void ShowMoney();
  void OnScrollFullOpened();
  void OnScrollClosed();

  Ref<Button> _buttonBuy, _buttonFreeHeal, _buttonHeal, _buttonUpgrade, _buttonRandomUpgrade, _buttonRelic,
      _buttonDiscard, _buttonRemoveCurse;
  Ref<Label> _nameText, _moneyText, _freeHealPercentage, _healPercentage, _healPrice;
  Ref<AtlasPicker> _portrait;
  Ref<SceneObject> _oneTimePickTitle, _guestNote;
  Ref<Animator> _animator;
  Ref<GameEvent> _eventOnUpgradeRandom;  // optional

  Ref<UIMerchantMainController> _controller;
};

}  // namespace gearlock
