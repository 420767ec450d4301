#pragma once
#include "game/core/ui/BaseModel.h"
#include "game/core/ui/BaseView.h"

namespace engine {
class Label;
}

namespace gearlock {

class AtlasPicker;
class NPCData;
class TankVariable;

class TankDetailModel : public IBaseModel {
 public:
  TankDetailModel(Ref<NPCData> hero, Ref<TankVariable> tank) : Hero(hero), Tank(tank) {}

  Ref<NPCData> Hero;
  Ref<TankVariable> Tank;
};

/// Who sends the crew out, in which tank, and in the loadout lists below it what that tank starts with.
class TankDetailView : public View<TankDetailModel> {
  ENGINE_CLASS(TankDetailView, BaseView)

 public:
  void Invalidate() override;
  Callback<void()> OnBack;

 private:
  void OnUpdate() override;

  Ref<Label> _heroNameText, _tankNameText;
  Ref<AtlasPicker> _heroPicture, _tankPicture;
};

class TankDetailController : public Component {
  ENGINE_CLASS(TankDetailController, Component)

 public:
  void OpenInfo(Ref<NPCData> hero, Ref<TankVariable> tank, Callback<void()> onClose);
  void Close();

 private:
  Ref<TankDetailView> _view;
  Callback<void()> _closeAction;
};

}  // namespace gearlock
