#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// Spreads what a debuff does to the tank's floor, such as fire, for as long as the debuff lasts.
/// Unfinished: there are no kinds of hazard yet.
class DebuffHazardManager : public Component {
  ENGINE_CLASS(DebuffHazardManager, Component)

 public:
  /// Each kind of manager lists itself while it is enabled.
  static inline GameLocal<List<Ref<DebuffHazardManager>>> ActiveDebuffManager;

  void InitDebuffHazard(Callback<void()> removeBuff) { removingBuffAction = std::move(removeBuff); }
  /// The hazards are its children and go with it.
  virtual void DeactivateHazard();
  virtual float GetCurrentThreatLevel() { return 0; }

 protected:
  Callback<void()> removingBuffAction;
};

}  // namespace gearlock
