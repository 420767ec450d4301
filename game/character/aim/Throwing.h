#pragma once
#include "game/character/aim/CellAim.h"

namespace gearlock {

/// A hero's throw, from the first look at the floor to the item's leaving the hands. Runs on the owner's peer alone.
class Throwing : public CellAim {
 public:
  using CellAim::CellAim;

  void StartThrowing() { Start(Aim()); }
  void StopThrowing() { Stop(); }

  /// Whether a relic lets the hero jump there with what they hold.
  static bool MaySlamDunk(const CharacterView& hero, const Vector3& target);
  /// In cells, with what relics add.
  static int GetRange();
  /// In cells, along the axes.
  static int GetThrowDistance(Vector2Int currentPos, Vector2Int targetPos);
  /// The cell under the finger; the present target without one.
  Vector2Int GetIntGridPosByTouch() const;

 private:
  enum class Decision { None, Confirm, Cancel };

  Routine Aim();
  Routine ChooseTarget();
  void BeginAim(Activity& aim);
  Decision ReadDecision() const;
  bool Step();
  bool TryTarget(Vector2Int cell);
  Routine Release(Vector3 place);

  Vector2Int _origin;
  int _range = 0;
  bool _isSlamDunk = false;
  Decision _decision = Decision::None;
};

}  // namespace gearlock
