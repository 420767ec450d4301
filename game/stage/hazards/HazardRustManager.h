#pragma once
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

class HazardRust;
class TankEnvironmentSet;

/// Rusts fittings of the players' tank while it is corroded. Scrubbing the last one clean ends the buff.
class HazardRustManager : public DebuffHazardManager {
  ENGINE_CLASS(HazardRustManager, DebuffHazardManager)

 public:
  /// Three fittings for each stack. Only the first call counts.
  void StartRust(int stack);
  void EndRust();
  void DeactivateHazard() override;
  float GetCurrentThreatLevel() override { return static_cast<float>(activeRusts.Count()) * 0.3f; }

 private:
  void OnStart() override;
  void OnRustRemoved();
  void RemoveAll();

  Ref<HazardRust> template_;
  Ref<TankEnvironmentSet> tankEnvironmentSet;

  List<Ref<HazardRust>> activeRusts;
  bool isRustActive = true;  // it has not ended
  bool startRust = false;
};

}  // namespace gearlock
