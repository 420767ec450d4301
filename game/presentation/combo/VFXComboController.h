#pragma once
#include "game/core/Core.h"

namespace gearlock {

class VFXComboView;

/// The combo of projectiles that are crafted in quick succession.
/// Unfinished: it doesn't count yet.
class VFXComboController : public Component {
  ENGINE_CLASS(VFXComboController, Component)

 public:
  static inline GameLocal<Ref<VFXComboController>> Instance;

  Ref<VFXComboView> view;

 private:
  void OnWake() override {
    if (!Instance) Instance = this;
  }
};

}  // namespace gearlock
