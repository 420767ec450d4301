#pragma once
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/tanks/TankSelectionModel.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Label;
}

namespace gearlock {

class AtlasPicker;
class TankController;
class TankVariable;

/// The tank under the cursor and what it brings. Once it is chosen, this is where the players set off.
class TankSelectionInfoView : public View<TankSelectionModel, MenuScreen> {
  ENGINE_CLASS(TankSelectionInfoView, MenuScreen)

 public:
  void Init(Shared<TankSelectionModel> model);
  void Invalidate() override;
  /// A chosen tank has its buttons; before that the screen only shows.
  void SetTankSelected(bool isSelected);

  /// With the flag it doesn't ask.
  void ButtonSubmit(bool isAnsweredYes);
  void ButtonModMenu();
  void ButtonBack();
  /// Asks before something that would empty the relic basket.
  void ModDeletedWarning(Callback<void()> onYes);

  Callback<void()> OnBack, OnConfirm, OnOpenMerchantRequest;

 private:
  void OnUpdate() override;

  Ref<Label> tankNameText;
  Ref<TankController> allyTank;  // on the stage
  Ref<SceneObject> _buttons, _uiButtonBuy, _modAdditionContainer;
  Ref<AtlasPicker> _modAdditionAtlasPicker;
  Ref<Label> _modAdditionName;

  Ref<TankVariable> _prevSelectedTank;
};

}  // namespace gearlock
