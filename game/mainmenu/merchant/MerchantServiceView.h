#pragma once
#include <optional>

#include "game/mainmenu/ui/MenuScreen.h"
#include "game/presentation/widgets/AskedPlayer.h"

namespace gearlock {

class GameEvent;

/// Base of the screens that open from a merchant's main screen. The host works them; guests watch.
class MerchantServiceView : public MenuScreen {
  ENGINE_CLASS(MerchantServiceView, MenuScreen)

 public:
  /// Locked until it is given control.
  void SetupEvent(Callback<void()> onBack);
  void ButtonBack();
  /// On guests, who can then advise: marks the item that the host looks at, and tells of it.
  void LookAt(int index);

 protected:
  void OnUpdate() override;
  virtual Ref<Selectable> ItemAt(int index) const { return nullptr; }
  /// To be called when the host comes to an item.
  static void ShowGuests(int index);
  /// Says so when the crew can't pay. Whoever has gone to an item and presses there needs no question, unless it costs
  /// more than half of the coins or is a loss.
  void ConfirmPayment(int price, YesNoQuestion question);
  /// Somebody has gone to another item.
  void NoteChoice();
  /// Over a picture on this screen.
  static void ShowEffect(const Ref<SceneObject>& effect, const Component& picture);

  Ref<GameEvent> _eventOnButtonPressSucess, _eventOnButtonPressFailed;

 private:
  void FollowChoice();
  bool IsChosen() const;

  Callback<void()> _onBack;
  Ref<SceneObject> _inFront;
  std::optional<float> _chosenAt;  // none for what the screen has selected by itself
  AskedPlayer _chooser;
};

}  // namespace gearlock
