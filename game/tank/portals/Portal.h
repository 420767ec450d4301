#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// One end of a pair of portals on the tank's floor.
class Portal : public Component {
  ENGINE_CLASS(Portal, Component)

 public:
  static inline GameLocal<List<Ref<Portal>>> activePortals;

 private:
  void OnEnabled() override { activePortals->Add(this); }
  void OnDisabled() override { activePortals->Remove(this); }
};

}  // namespace gearlock
