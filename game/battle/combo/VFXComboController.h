#pragma once
#include "game/battle/combo/VFXComboModel.h"

namespace gearlock {

class VFXComboView;

/// Counts the projectiles that are crafted in quick succession. Clients see the host's counter through a mirror.
class VFXComboController : public Component {
  ENGINE_CLASS(VFXComboController, Component)

 public:
  static inline GameLocal<Ref<VFXComboController>> Instance;

  void ComboAdded() { SetCount(model->Count() + 1); }
  void ComboBreak() { SetCount(0); }
  /// For the rest of the scene.
  void GameEnd();

  Ref<VFXComboView> view;

 private:
  void OnWake() override {
    if (!Instance) Instance = this;
  }
  void OnEnabled() override;
  void OnUpdate() override;
  void SetCount(int count);

  Shared<VFXComboModel> model = Make<VFXComboModel>();
  float mobileComboIncreaseDurationPercentage = 0.33f;

  double duration = 0;  // share by which modifiers lengthen the delay
  bool _gameEnd = false;
};

}  // namespace gearlock
