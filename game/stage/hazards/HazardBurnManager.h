#pragma once
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

class HazardBurn;
class TankBuff;

/// Sets floor tiles on fire while the players' tank burns. Putting out the last one ends the buff.
class HazardBurnManager : public DebuffHazardManager {
  ENGINE_CLASS(HazardBurnManager, DebuffHazardManager)

 public:
  /// Tops the fires up to what that many stacks of the buff bring.
  void StartBurn(int stack);
  void BurnTickEffect(int burnStack);
  /// A new fire on another cell takes its place: clients learn where a fire is only when it starts.
  void RepositionBurn(Ref<HazardBurn> burn);
  void DebuffEndSignalReceived(Ref<TankBuff> tankbuff);
  void EndBurn();
  float GetCurrentThreatLevel() override { return static_cast<float>(activeBurns.Count()) * 1.5f; }

 private:
  void Kindle(const Vector3& place);
  void OnFlameExtenguished();

  Ref<HazardBurn> template_;
  Curve startBurnCountPerPlayer;
  int burnCountIncrement = 0;  // for each stack

  List<Ref<HazardBurn>> activeBurns;
};

}  // namespace gearlock
