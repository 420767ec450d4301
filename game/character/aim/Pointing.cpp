/*
 * Runs the pointing routine: it takes the cursor, steps the target with the stick and places pings
 * until the throw button or disabled input ends it, then returns the hero to idle.
 */
#include "game/character/aim/Pointing.h"

#include "game/character/CharacterView.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

namespace {
constexpr float kStepCooldown = 0.08f;  // seconds
}

Routine Pointing::Point() {
  Activity aim(*_charView);
  TakeCursor(aim);
  ShowArc(aim);
  Step();
  Show();
  for (float sinceStep = 0;;) {
    co_await NextFrame();
    if (_charView->IsPaused()) continue;
    if (!_charView->IsInputEnabled() || WasPressed(InputButtons::Throw)) break;
    if (WasPressed(InputButtons::Ping) || WasPressed(InputButtons::Attack) || WasPressed(InputButtons::Action))
      PlacePing();
    sinceStep += Time::Delta();
    // The time is reset just after a successful step, so a push after a rest moves the target at
    // once.
    if (sinceStep >= kStepCooldown && Step()) {
      Show();
      sinceStep = 0;
    }
  }
  aim.End();
  co_await NextFrame();
  _charView->TransitionFSM("Idle");
}

bool Pointing::Step() {
  const Vector2Int before = _target, step = StickStep();
  // Each axis is tried by itself, so a diagonal push at a side wall still slides along it.
  for (const Vector2Int part : {Vector2Int(step.x, 0), Vector2Int(0, step.y)})
    if (ItemGridPositionManager::IsPuttingConveyorInsideGrid(_target + part)) _target += part;
  return _target != before;
}

void Pointing::Show() {
  ShowTarget();
  if (Cursor()) Cursor()->ShowDefaultLine();
}

}  // namespace gearlock
