/*
 * Holds the steps that aiming routines are built from. A routine first takes the cursor, which
 * settles the target cell, then shows the arc, and afterwards redraws cursor and indicator
 * whenever the target moves. What is switched on for an aim is tied to the Activity passed in, so
 * that it ends with it.
 */
#include "game/character/aim/CellAim.h"

#include "game/character/CharacterInput.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/CharacterAim.h"
#include "game/core/input/InputController.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

using Grid = ItemGridPositionManager;

void CellAim::Start(Routine aim) {
  // Two routines would both move the one target, so the earlier one ends first.
  Stop();
  _movingCoroutine = _charView->StartRoutine(std::move(aim));
}

void CellAim::TakeCursor(Activity& aim) {
  ItemGrabber& hands = *_charView->itemGrabber();
  _charView->Movement().HaltBody();
  aim.Set(&hands, &ItemGrabber::autoUpdateGridindicator, false);
  // Hands may reach past the border, so the cell is clamped to the grid.
  _target = Grid::ClampPositionToInsideGrid(Grid::GetIntGridPositionAt(hands.Position()));
  _charView->SetAnimatorBool("isHelpingHand", true);
}

void CellAim::ShowArc(Activity& aim) {
  ItemGrabber& hands = *_charView->itemGrabber();
  hands.OnThrowAim(true);
  // Registered right after switching on, so the early return below can't leave the throw aim
  // without its undoing.
  aim.AtEnd({&hands, [&hands] { hands.OnThrowAim(false); }});
  const Ref<GridVisualTester> cursor = Cursor();
  if (!cursor) return;
  cursor->EnableThrowIndicator(true, false);
  aim.AtEnd({cursor.Get(), [cursor] { cursor->EnableThrowIndicator(false, false); }});
}

void CellAim::ShowTarget() {
  if (!Cursor()) return;
  const Vector3 place = Grid::GetWorldPositionByGrid(_target);
  Cursor()->SetPosition(place, false);
  Cursor()->SetThrowIndicator(_charView->Position(), place, false);
}

void CellAim::PlacePing() { _charView->Aim().PlacePing(Grid::GetWorldPositionByGrid(_target)); }

Ref<GridVisualTester> CellAim::Cursor() const { return _charView->itemGrabber()->Cursor(); }

bool CellAim::WasPressed(InputButtons button) const {
  return _charView->inputController()->GetInputButtonDownByEnum(button);
}

// Rounding gives a dead zone: 0.4 counts as 0, while a diagonal of 0.71 on both axes steps to (1,
// 1).
Vector2Int CellAim::StickStep() const {
  return {Clamp(RoundToInt(_charView->Input().GetCurrentHorizontalInput()), -1, 1),
          Clamp(RoundToInt(_charView->Input().GetCurrentVerticalInput()), -1, 1)};
}

}  // namespace gearlock
