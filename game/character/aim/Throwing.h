#pragma once
#include "game/character/aim/CellAim.h"

namespace gearlock {

/// A hero's throw, from the first look at the floor to the item's leaving the hands. Runs on the owner's peer alone.
class Throwing : public CellAim {
 public:
  using CellAim::CellAim;

  void StartThrowing();
  void StopThrowing();
  /// Whether the ping button marks the target.
  void StartInput() { _takesPings = true; }
  void StopInput() { _takesPings = false; }

  /// In cells, with what relics add.
  static int GetRange();
  /// In cells, along the axes.
  static int GetThrowDistance(Vector2Int currentPos, Vector2Int targetPos);
  /// The cell under the finger; the present target without one.
  Vector2Int GetIntGridPosByTouch() const;

 private:
  enum class Decision { None, Confirm, Cancel };

  Routine Aim();
  void BeginAim();
  Decision ReadDecision() const;
  bool Step();
  bool TryTarget(Vector2Int cell);
  void EndAim();
  Routine Release(Vector3 place);

  Vector2Int _origin;
  int _range = 0;
  bool _isSlamDunk = false, _isAiming = false, _takesPings = false;
};

}  // namespace gearlock
