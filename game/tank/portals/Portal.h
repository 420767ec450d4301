#pragma once
#include "game/tank/belts/IItemResourceHandler.h"

namespace gearlock {

/// One end of a pair of portals on the tank's floor.
/// Unfinished: it only tells that it is there, and carries nothing yet.
class Portal : public IItemResourceHandler {
  ENGINE_CLASS(Portal, IItemResourceHandler)

 public:
  static inline GameLocal<List<Ref<Portal>>> activePortals;

 private:
  void OnEnabled() override { activePortals->Add(this); }
  void OnDisabled() override { activePortals->Remove(this); }
};

}  // namespace gearlock
