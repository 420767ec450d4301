#pragma once
#include "engine/math/Curve.h"
#include "game/core/Core.h"

namespace gearlock {

/// Spreads what a debuff does to the tank's floor, such as fire, for as long as the debuff lasts.
/// Only the host of a session places and ends hazards.
class DebuffHazardManager : public Component {
  ENGINE_CLASS(DebuffHazardManager, Component)

 public:
  /// Where something waits for repair already: a new hazard there would hide it.
  static List<Vector2Int> TroubledCells();

  /// Those that are enabled.
  static inline GameLocal<List<Ref<DebuffHazardManager>>> ActiveDebuffManager;

  void InitDebuffHazard(Callback<void()> removeBuff) { removingBuffAction = std::move(removeBuff); }
  /// The hazards are its children and go with it.
  virtual void DeactivateHazard();
  virtual float GetCurrentThreatLevel() { return 0; }

 protected:
  void OnEnabled() override { ActiveDebuffManager->Add(this); }
  void OnDisabled() override { ActiveDebuffManager->Remove(this); }
  /// The curve's value for the players who have joined, without its fraction.
  static int CountForCrew(const Curve& perPlayer);

  Callback<void()> removingBuffAction;
};

}  // namespace gearlock
