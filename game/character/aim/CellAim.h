#pragma once
#include "engine/scene/Activity.h"
#include "game/core/Core.h"
#include "game/core/input/InputButtons.h"

namespace gearlock {

class CharacterView;
class GridVisualTester;

/// What throwing and pointing share: a marker that the player steps from cell to cell, and pings on it.
class CellAim : public Record {
 public:
  explicit CellAim(Ref<CharacterView> charView) : _charView(charView) {}

  Vector2Int Target() const { return _target; }

 protected:
  void Start(Routine aim);
  /// Wherever it stands.
  void Stop() { std::exchange(_movingCoroutine, {}).Stop(); }
  /// Takes the floor cursor from the hands, and puts the target on the hero's own cell.
  void TakeCursor(Activity& aim);
  void ShowArc(Activity& aim);
  void ShowTarget();
  void PlacePing();

  Ref<GridVisualTester> Cursor() const;
  bool WasPressed(InputButtons button) const;
  /// -1, 0 or 1 on each axis.
  Vector2Int StickStep() const;

  Ref<CharacterView> _charView;
  Vector2Int _target;

 private:
  Routine _movingCoroutine;
};

}  // namespace gearlock
