#pragma once
#include "game/stage/hazards/DebuffHazardManager.h"

namespace gearlock {

/// Rusts the fittings of the players' tank while it is corroded.
/// Unfinished: it is told when to begin, but rusts nothing yet.
class HazardRustManager : public DebuffHazardManager {
  ENGINE_CLASS(HazardRustManager, DebuffHazardManager)

 public:
  void StartRust(int stack) { isRustActive = true; }

 private:
  bool isRustActive = false;
};

}  // namespace gearlock
