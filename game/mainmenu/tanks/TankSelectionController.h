#pragma once
#include "game/core/Core.h"

namespace gearlock {

class BaseView;

/// The main menu's choice of the tank.
/// Unfinished: it closes its screens, but can't open them or choose a tank yet.
class TankSelectionController : public Component {
  ENGINE_CLASS(TankSelectionController, Component)

 public:
  void SetInfoSelect(bool value) { infoselect = value; }
  void CloseInfoAndSelect();

  bool infoselect = true;  // while false, the next opening shows neither screen

 private:
  Ref<BaseView> _tankInfoView, _tankSelectView;
};

}  // namespace gearlock
