#include "game/character/aim/CellAim.h"

#include "game/character/CharacterView.h"
#include "game/character/input/InputController.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

using Grid = ItemGridPositionManager;

void CellAim::TakeCursor() {
  ItemGrabber& hands = *_charView->itemGrabber();
  _charView->HaltBody();
  hands.autoUpdateGridindicator = false;
  ShowArc(true);
  _target = Grid::ClampPositionToInsideGrid(Grid::GetIntGridPositionAt(hands.Position()));
  _charView->SetAnimatorBool("isHelpingHand", true);
}

void CellAim::Stop() {
  std::exchange(_movingCoroutine, {}).Stop();
  ShowArc(false);
  _charView->itemGrabber()->autoUpdateGridindicator = true;
}

void CellAim::ShowArc(bool isShown) {
  if (Cursor()) Cursor()->EnableThrowIndicator(isShown, false);
}

void CellAim::ShowTarget() {
  if (!Cursor()) return;
  const Vector3 place = Grid::GetWorldPositionByGrid(_target);
  Cursor()->SetPosition(place, false);
  Cursor()->SetThrowIndicator(_charView->Position(), place, false);
}

void CellAim::PlacePing() { _charView->PlacePing(Grid::GetWorldPositionByGrid(_target)); }

Ref<GridVisualTester> CellAim::Cursor() const { return _charView->itemGrabber()->Cursor(); }

bool CellAim::WasPressed(InputButtons button) const {
  return _charView->inputController()->GetInputButtonDownByEnum(button);
}

Vector2Int CellAim::StickStep() const {
  return {Clamp(RoundToInt(_charView->GetCurrentHorizontalInput()), -1, 1),
          Clamp(RoundToInt(_charView->GetCurrentVerticalInput()), -1, 1)};
}

}  // namespace gearlock
