#pragma once
#include "game/character/aim/CellAim.h"

namespace gearlock {

/// A hero shows the others cells, anywhere on the floor. Runs on the owner's peer alone.
class Pointing : public CellAim {
 public:
  using CellAim::CellAim;

  void StartPointing() { Start(Point()); }
  void StopPointing() { Stop(); }

 private:
  Routine Point();
  bool Step();
  void Show();
};

}  // namespace gearlock
