#pragma once
#include "game/core/ui/BaseView.h"

namespace gearlock {

class TankModel;

/// Shows the tank of a slot, in the battle, on the world map and in the menus.
/// Unfinished: it shows the tank's template, but doesn't animate it yet.
class TankView : public BaseView {
  ENGINE_CLASS(TankView, BaseView)

 public:
  void Init(Shared<TankModel> model);
  void Invalidate() override;

  bool isTankAlly = false;
  bool _reinitOnEnable = false;
  bool _onInitForceReplaceTank = true;  // also when the same tank is shown already

 private:
  void OnEnabled() override;

  Ref<SceneObject> _visualParent;

  Shared<TankModel> _model;
  Ref<SceneObject> _currentTankPrefab, _currentTankModel;
};

}  // namespace gearlock
