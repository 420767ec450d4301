#pragma once
#include "game/mainmenu/ui/MenuScreen.h"

namespace gearlock {

class GameEvent;

/// Base of the screens that open from a merchant's main screen. The host works them; guests watch.
class MerchantServiceView : public MenuScreen {
  ENGINE_CLASS(MerchantServiceView, MenuScreen)

 public:
  /// Locked until it is given control.
  void SetupEvent(Callback<void()> onBack);
  void ButtonBack();

 protected:
  void OnUpdate() override;
  /// Asks when the crew can pay, and says so when it can't.
  void ConfirmPayment(int price, YesNoQuestion question);
  /// Over a picture on this screen.
  static void ShowEffect(const Ref<SceneObject>& effect, const Component& picture);

  Ref<GameEvent> _eventOnButtonPressSucess, _eventOnButtonPressFailed;

 private:
  Callback<void()> _onBack;
};

}  // namespace gearlock
