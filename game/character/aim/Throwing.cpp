/*
 * Runs a throw from wind-up to recovery. Aim takes the cursor, waits in ChooseTarget while the
 * player moves the target within range, then cancels, slam dunks or releases the item. Target,
 * origin, range and decision are members that these steps share, so their order matters. A client
 * asks the host for the throw instead of making it.
 */
#include "game/character/aim/Throwing.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/OnScreenControls.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputController.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

namespace {
using Grid = ItemGridPositionManager;
constexpr float throwCooldown = 0.1f;  // seconds between two steps of the target

/// The place of the first finger that is on none of the on-screen controls.
std::optional<Vector2> FingerOnTheFloor() {
  // Fingers that have just lifted are still listed, so their phase is checked too.
  for (const Touch& touch : Input::Current().Touches()) {
    const bool isDown = touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
    if (isDown && !OnScreenControl::Holds(touch.fingerId)) return touch.position;
  }
  return std::nullopt;
}

bool IsScrap(const Ref<GrabableComponent>& item) {
  return item && item->GetGrabableType() == GlobalConstant::instance()->grabableTypeScrap;
}

// Depends on the item's type and on an effect for that type; empty hands make none.
bool MakesSlamDunk(const Ref<GrabableComponent>& item) {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  if (IsScrap(item)) return effects.GetBoolValue("Slamdunk Scrap");
  return item && item->GetGrabableType() == GlobalConstant::instance()->grabableTypeConveyor &&
         effects.GetBoolValue("Slamdunk Conveyor");
}
}  // namespace

// Measures from where the hero stands now, and allows two cells more than the range: with a range
// of 4, a target 6 cells away still passes.
bool Throwing::MaySlamDunk(const CharacterView& hero, const Vector3& target) {
  constexpr int kCellsOfLag = 2;
  const int distance =
      GetThrowDistance(Grid::GetIntGridPositionAt(hero.Position()), Grid::GetIntGridPositionAt(target));
  return MakesSlamDunk(hero.itemGrabber()->HeldItem()) && distance <= GetRange() + kCellsOfLag;
}

Routine Throwing::Aim() {
  // Outlives the Activity in ChooseTarget, so the cursor stays taken from the hands through the
  // wind-up, when the arc is already gone.
  Activity hold(*_charView);
  TakeCursor(hold);
  co_await ChooseTarget();
  const Vector3 place = Grid::GetWorldPositionByGrid(_target);
  if (_decision == Decision::Cancel) {
    RaiseIfSet(VariableGetter::GetPlayerThrowCancelTrigger());
    // Cancelling takes as long as winding up for a throw.
    co_await Seconds(_charView->constants->itemThrowAnticipationDuration);
    _charView->TransitionFSM("Cancel");
  } else if (_isSlamDunk) {
    _charView->SlamDunkTo(place);
  } else {
    co_await Release(place);
  }
}

Routine Throwing::ChooseTarget() {
  Activity aim(*_charView);
  BeginAim(aim);
  Step();
  ShowTarget();
  // The press that began the aim is no answer to it: buttons count from the next frame on.
  _decision = Decision::None;
  for (float sinceStep = 0; _decision == Decision::None;) {
    co_await NextFrame();
    if (_charView->IsPaused()) continue;
    // A cutscene's buttons throw nothing, and the host may have emptied a guest's hands.
    _decision = _charView->IsInputEnabled() && _charView->IsHoldingItem() ? ReadDecision() : Decision::Cancel;
    // A ping pressed in the same frame as the confirming button is still placed, but a cancelled
    // aim places none.
    if (_decision != Decision::Cancel && WasPressed(InputButtons::Ping)) PlacePing();
    sinceStep += Time::Delta();
    // No step once a decision has fallen, so the item goes to the cell that was last shown.
    if (_decision == Decision::None && sinceStep >= throwCooldown && Step()) {
      ShowTarget();
      sinceStep = 0;
    }
  }
}

void Throwing::BeginAim(Activity& aim) {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  ItemGrabber& hands = *_charView->itemGrabber();
  // Range and kind of throw are fixed for the whole aim, so the limit drawn below stays true to
  // what TryTarget allows.
  _range = GetRange();
  _isSlamDunk = MakesSlamDunk(hands.HeldItem());

  ShowArc(aim);
  // Distances count from the hero's own cell, so it must be kept before auto aim moves the target.
  _origin = _target;
  if (IsScrap(hands.HeldItem()) && effects.GetBoolValue("Throw Auto Aim")) {
    if (const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber(hands.Position())) {
      const Vector2Int cell = Grid::GetIntGridPositionAt(recycler->Position());
      // A recycler out of range leaves the target on the hero's own cell.
      if (GetThrowDistance(_origin, cell) <= _range) _target = cell;
    }
  }

  if (Cursor()) Cursor()->ShowThrowLimitIndicator(Grid::GetWorldPositionByGrid(_origin), _range);
  RaiseIfSet(VariableGetter::GetPlayerThrowWindupTrigger());
}

// The throw button confirms on the virtual controller but cancels on others. Cancel is read first,
// so it wins when both are pressed in one frame.
Throwing::Decision Throwing::ReadDecision() const {
  if (_charView->inputController()->IsUsingVirtualController()) {
    if (WasPressed(InputButtons::Action)) return Decision::Cancel;
    return WasPressed(InputButtons::Throw) ? Decision::Confirm : Decision::None;
  }
  if (WasPressed(InputButtons::Throw)) return Decision::Cancel;
  return WasPressed(InputButtons::Attack) || WasPressed(InputButtons::Action) ? Decision::Confirm : Decision::None;
}

bool Throwing::Step() {
  if (_charView->inputController()->IsUsingVirtualController())
    return FingerOnTheFloor() && TryTarget(GetIntGridPosByTouch());
  const Vector2Int step = StickStep();
  if (step == Vector2Int()) return false;
  // A blocked diagonal falls back to its horizontal part, then its vertical one. From origin (5,
  // 0) with range 4 and target (7, 1), a push to (8, 2) is 5 away and fails, but (8, 1) is 4 away
  // and is taken.
  return TryTarget(_target + step) || (step.y != 0 && TryTarget(_target + Vector2Int(step.x, 0))) ||
         (step.x != 0 && TryTarget(_target + Vector2Int(0, step.y)));
}

// True means that the cell is allowed, even if it is the target already; the trigger needs a real
// change and no connection.
bool Throwing::TryTarget(Vector2Int cell) {
  if (!Grid::IsPuttingConveyorInsideGrid(cell) || GetThrowDistance(_origin, cell) > _range) return false;
  if (std::exchange(_target, cell) != cell && !Role::IsConnected())
    RaiseIfSet(VariableGetter::GetPlayerThrowTargetGridChangeTrigger());
  return true;
}

int Throwing::GetRange() {
  // Bonuses from several effects add up.
  return CharacterParameterData::instance()->defaultThrowDistance +
         ToInt(BattleEffectVariable::Get()->GetValueSum("Throw Distance Addition"));
}

// Steps along the axes, not a straight line: (2, 3) to (4, 2) is 3, so the reach is a diamond.
int Throwing::GetThrowDistance(Vector2Int currentPos, Vector2Int targetPos) {
  return std::abs(targetPos.x - currentPos.x) + std::abs(targetPos.y - currentPos.y);
}

Vector2Int Throwing::GetIntGridPosByTouch() const {
  const std::optional<Vector2> finger = FingerOnTheFloor();
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !finger) return _target;
  // Measured from the current target's place on the screen and divided by a cell's size there: 130
  // pixels with cells of 50 is 2.6, so 3 cells on. Without a camera, a finger or a usable cell
  // size the target stays.
  const Vector2 way = *finger - camera->WorldToScreenPoint(Grid::GetWorldPositionByGrid(_target)).XY();
  const Vector3 cell = Grid::GetDeltaInScreenPos();
  if (cell.x == 0 || cell.y == 0) return _target;
  return _target + Vector2Int(RoundToInt(way.x / cell.x), RoundToInt(way.y / cell.y));
}

Routine Throwing::Release(Vector3 place) {
  _charView->SetAnimatorBool("isThrow", true);
  // A client's wind-up passes while the word travels.
  const bool asksHost = Role::IsClient();
  // Sent before the wind-up, so the wait below overlaps with the message's journey instead of
  // adding to it.
  if (asksHost && _charView->SendsToPeers())
    _charView->characterPosSynch->RPC_SendThrowToPosition(_charView->Authority, place);
  co_await Seconds(_charView->constants->itemThrowAnticipationDuration);
  // A client leaves the item to the host; the trigger and the recovery that follow run on either.
  if (!asksHost) _charView->Hands().ThrowHeldItemTo(place);
  RaiseIfSet(VariableGetter::GetPlayerThrowTrigger());
  co_await Seconds(_charView->constants->itemThrowRecoveryDuration);
  _charView->TransitionFSM("Idle");
}

}  // namespace gearlock
