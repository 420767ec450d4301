#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"
#include "game/mainmenu/ui/MenuScreen.h"

namespace engine {
class Label;
}

namespace gearlock {

class ModifierData;
class TankSelectionDetailItemView;
class TankSelectionItemView;
class TankSelectionMerchantItemModel;

/// The relics on sale before a mission: some of the unlocked ones, by chance.
class ModMerchantModel : public IBaseModel {
 public:
  explicit ModMerchantModel(int shownOptionCount);

  List<Ref<ModifierData>> ShownItems;
};

class ModMerchantView : public View<ModMerchantModel, MenuScreen> {
  ENGINE_CLASS(ModMerchantView, MenuScreen)

 public:
  void Invalidate() override;
  void ButtonClose();

  Callback<void()> OnClose;

 private:
  void OnUpdate() override;
  void OnSelect(const Shared<TankSelectionMerchantItemModel>& item);

  Ref<TankSelectionItemView> _template;
  Ref<TankSelectionDetailItemView> _detailView;
  Ref<Label> _limitBuy;

  List<Ref<TankSelectionItemView>> _cells;
};

/// Its offers stay the same for as long as the players are at home.
class ModMerchantController : public Component {
  ENGINE_CLASS(ModMerchantController, Component)

 public:
  void Open(Callback<void()> onClosed);

 private:
  Ref<ModMerchantView> _template;
  int _shownRelicCount = 6;

  Ref<ModMerchantView> _view;
  Shared<ModMerchantModel> _model;
};

}  // namespace gearlock
