#pragma once
#include "game/character/aim/CellAim.h"

namespace gearlock {

class GrabableAbsorber;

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
  /// Scrap hits an open recycler from further away than the floor.
  static int GetRangeToRecycler() { return GetRange() + 2; }
  /// In cells, along the axes.
  static int GetThrowDistance(Vector2Int currentPos, Vector2Int targetPos);
  /// The cell under the finger, or the machine's whose mouth is there; the present target without one.
  Vector2Int GetIntGridPosByTouch() const;

 private:
  enum class Decision { None, Confirm, Cancel };

  Routine Aim();
  Routine ChooseTarget();
  void BeginAim(Activity& aim);
  Decision ReadDecision() const;
  Ref<GrabableAbsorber> MachineUnder(const Vector2& finger) const;
  bool Step();
  bool TryStep(Vector2Int step);
  bool TrySlide(Vector2Int step);
  void GoOnToRecycler();
  std::optional<Vector2Int> RecyclerBehindTarget() const;
  std::optional<Vector2Int> RecyclerInReach(Vector2Int nearby) const;
  std::optional<Vector2Int> RecyclerMeant(Vector2Int cell, Vector2Int step) const;
  bool IsInReach(Vector2Int cell) const;
  void SetTarget(Vector2Int cell);
  Routine Release(Vector3 place);

  Vector2Int _origin;
  int _range = 0;
  bool _isSlamDunk = false;
  float _rest = 0;  // seconds that the target stays on its cell while the stick is held
  bool _isNewPress = false;
  Vector2Int _waySpared;  // to the recycler: who counts cells takes it nevertheless
  Decision _decision = Decision::None;
};

}  // namespace gearlock
