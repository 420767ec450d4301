#pragma once
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

class HazardFreeze;
class TankBuff;

/// Drops blocks of ice on the floor while the players' tank is frozen. Breaking the last one ends the buff.
class HazardFreezeManager : public DebuffHazardManager {
  ENGINE_CLASS(HazardFreezeManager, DebuffHazardManager)

 public:
  /// Tops the blocks up to what that many stacks of the buff bring.
  void StartFreeze(int stackCount);
  void DebuffEndSignalReceived(Ref<TankBuff> tankbuff);
  /// Breaks all blocks and ends the buff.
  void EndBurn();
  float GetCurrentThreatLevel() override { return static_cast<float>(activeFreeze.Count()) * 0.8f; }

 private:
  void OnFreezeDestroyed();

  Ref<HazardFreeze> template_;
  Curve initialFreezeCountPerPlayer;
  int freezeCountIncrement = 0;  // for each stack above the first

  List<Ref<HazardFreeze>> activeFreeze;
};

}  // namespace gearlock
