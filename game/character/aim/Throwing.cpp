#include "game/character/aim/Throwing.h"

#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/ui/OnScreenControls.h"
#include "game/battle/effects/BattleEffectVariable.h"
#include "game/character/CharacterParameterData.h"
#include "game/character/CharacterView.h"
#include "game/core/events/RaiseFrom.h"
#include "game/core/input/InputController.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/grab/GrabableAbsorber.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"
#include "game/replication/CharacterPosSynch.h"
#include "game/session/Role.h"
#include "game/tank/scrap/ScrapAbsorber.h"

namespace gearlock {

namespace {
using Grid = ItemGridPositionManager;
constexpr float throwCooldown = 0.1f;    // seconds between two steps of the target
constexpr float kRestOnRecycler = 0.3f;  // so that whoever steers there can let go in time

/// The place of the first finger that is on none of the on-screen controls.
std::optional<Vector2> FingerOnTheFloor() {
  for (const Touch& touch : Input::Current().Touches()) {
    const bool isDown = touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Canceled;
    if (isDown && !OnScreenControl::Holds(touch.fingerId)) return touch.position;
  }
  return std::nullopt;
}

bool IsScrap(const Ref<GrabableComponent>& item) {
  return item && item->GetGrabableType() == GlobalConstant::instance()->grabableTypeScrap;
}

bool MakesSlamDunk(const Ref<GrabableComponent>& item) {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  if (IsScrap(item)) return effects.GetBoolValue("Slamdunk Scrap");
  return item && item->GetGrabableType() == GlobalConstant::instance()->grabableTypeConveyor &&
         effects.GetBoolValue("Slamdunk Conveyor");
}
}  // namespace

bool Throwing::MaySlamDunk(const CharacterView& hero, const Vector3& target) {
  constexpr int kCellsOfLag = 2;
  const int distance =
      GetThrowDistance(Grid::GetIntGridPositionAt(hero.Position()), Grid::GetIntGridPositionAt(target));
  return MakesSlamDunk(hero.itemGrabber()->HeldItem()) && distance <= GetRangeToRecycler() + kCellsOfLag;
}

Routine Throwing::Aim() {
  Activity hold(*_charView);
  TakeCursor(hold);
  co_await ChooseTarget();
  const Vector3 place = Grid::GetWorldPositionByGrid(_target);
  if (_decision == Decision::Cancel) {
    RaiseFrom(*_charView, VariableGetter::GetPlayerThrowCancelTrigger());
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
    if (_decision == Decision::Confirm) GoOnToRecycler();
    if (_decision == Decision::Confirm &&
        ScrapAbsorber::ComesTooLate(_charView->itemGrabber()->HeldItem(), Grid::GetWorldPositionByGrid(_target)))
      _decision = Decision::None;
    if (_decision != Decision::Cancel && WasPressed(InputButtons::Ping)) PlacePing();
    sinceStep += Time::Delta();
    if (StickStep() == Vector2Int()) {
      _rest = throwCooldown;
      _isNewPress = true;
    }
    if (_decision == Decision::None && sinceStep >= _rest && Step()) {
      ShowTarget();
      sinceStep = 0;
    }
  }
}

void Throwing::BeginAim(Activity& aim) {
  const BattleEffectVariable& effects = *BattleEffectVariable::Get();
  ItemGrabber& hands = *_charView->itemGrabber();
  _range = GetRange();
  _rest = throwCooldown;
  _waySpared = {};
  _isSlamDunk = MakesSlamDunk(hands.HeldItem());

  ShowArc(aim);
  _origin = _target;
  if (effects.GetBoolValue("Throw Auto Aim")) _target = RecyclerInReach(_origin).value_or(_target);

  if (Cursor())
    Cursor()->ShowThrowLimitIndicator(Grid::GetWorldPositionByGrid(_origin), _range, RecyclerInReach(_origin));
  RaiseFrom(*_charView, VariableGetter::GetPlayerThrowWindupTrigger());
}

Throwing::Decision Throwing::ReadDecision() const {
  if (_charView->inputController()->IsUsingVirtualController()) {
    if (WasPressed(InputButtons::Action)) return Decision::Cancel;
    return WasPressed(InputButtons::Throw) ? Decision::Confirm : Decision::None;
  }
  if (WasPressed(InputButtons::Throw)) return Decision::Cancel;
  return WasPressed(InputButtons::Attack) || WasPressed(InputButtons::Action) ? Decision::Confirm : Decision::None;
}

bool Throwing::Step() {
  if (_charView->inputController()->IsUsingVirtualController() && FingerOnTheFloor()) {
    const Vector2Int cell = GetIntGridPosByTouch();
    if (!IsInReach(cell) && RecyclerInReach(cell) != cell) return false;
    SetTarget(cell);
    return true;
  }
  const Vector2Int step = StickStep();
  if (step == Vector2Int()) return false;
  const bool isNewPress = std::exchange(_isNewPress, false), isDiagonal = step.x != 0 && step.y != 0;
  return TryStep(step) || (isDiagonal && (TryStep({step.x, 0}) || TryStep({0, step.y}))) ||
         (isNewPress && TrySlide(step));
}

static bool LeadsAlong(const Vector2Int& way, const Vector2Int& step) {
  return (step.x == 0 || step.x == way.x) && (step.y == 0 || step.y == way.y);
}

bool Throwing::TryStep(Vector2Int step) {
  if (const Vector2Int spared = std::exchange(_waySpared, {}); LeadsAlong(spared, step)) {
    _waySpared = spared - step;
    _rest = kRestOnRecycler;
    return true;
  }
  const Vector2Int cell = _target + step;
  const std::optional<Vector2Int> recycler = RecyclerMeant(cell, step);
  if (!recycler && !IsInReach(cell)) return false;
  const bool isEarly = recycler && LeadsAlong(*recycler - cell, step);
  if (isEarly) _waySpared = *recycler - cell;
  _rest = recycler && !isEarly ? kRestOnRecycler : throwCooldown;
  SetTarget(recycler.value_or(cell));
  return true;
}

/// At the end of its reach a press aside follows the edge, where the target would not move at all. One that is held on
/// from the way there keeps its row.
bool Throwing::TrySlide(Vector2Int step) {
  const Vector2Int way = _target - _origin;
  const Vector2Int back(step.x == 0 ? Clamp(-way.x, -1, 1) : 0, step.y == 0 ? Clamp(-way.y, -1, 1) : 0);
  return back != Vector2Int() && TryStep(step + back);
}

/// Whoever throws while still steering towards the recycler has only been too quick.
void Throwing::GoOnToRecycler() {
  constexpr int kCells = 2;
  const Vector2Int step = StickStep();
  std::optional<Vector2Int> meant;
  for (int i = 1; i <= kCells && step != Vector2Int() && !meant; ++i) meant = RecyclerMeant(_target + step * i, step);
  if (!meant) meant = RecyclerBehindTarget();
  if (!meant) return;
  SetTarget(*meant);
  ShowTarget();
}

/// By the recycler.
static bool IsCalledFor(const Ref<GrabableComponent>& scrap) {
  const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber(scrap->Position());
  return recycler && recycler->Welcomes(scrap);
}

/// What it calls for isn't meant for a belt on the way there, which would only throw it off.
std::optional<Vector2Int> Throwing::RecyclerBehindTarget() const {
  const std::optional<Vector2Int> recycler = RecyclerInReach(_target);
  if (!recycler || GetThrowDistance(_target, *recycler) >= GetThrowDistance(_origin, *recycler)) return std::nullopt;
  const Ref<GrabableComponent> scrap = _charView->itemGrabber()->HeldItem();
  const Vector3 place = Grid::GetWorldPositionByGrid(_target);
  const bool isThrownOff = Grid::GetPuttinItemOnPositionInfo(place, scrap) == GridItemOverlapResult::reflected &&
                           !scrap->IsDamagingOnLanding(place, scrap->Find<IDamageSource>());
  return isThrownOff && IsCalledFor(scrap) ? recycler : std::nullopt;
}

std::optional<Vector2Int> Throwing::RecyclerInReach(Vector2Int nearby) const {
  if (!IsScrap(_charView->itemGrabber()->HeldItem())) return std::nullopt;
  const Ref<ScrapAbsorber> recycler = ScrapAbsorber::GetNearestActiveAbsorber(Grid::GetWorldPositionByGrid(nearby));
  if (!recycler) return std::nullopt;
  const Vector2Int place = Grid::GetIntGridPositionAt(recycler->Position());
  return GetThrowDistance(_origin, place) <= GetRangeToRecycler() ? std::optional(place) : std::nullopt;
}

/// Whoever steers scrap to an open recycler, past it right beside, on to the floor that its mouth hides, or towards it
/// where the floor is out of reach, means the recycler. With a piece that it calls for, so does whoever is a cell
/// short, also slantwise, passes its corner, or comes to a belt or the like two cells aside, which only throws scrap
/// off.
std::optional<Vector2Int> Throwing::RecyclerMeant(Vector2Int cell, Vector2Int step) const {
  const std::optional<Vector2Int> place = RecyclerInReach(cell);
  if (!place || *place == cell) return place;
  const Vector2Int way = *place - cell;
  const int ahead = way.x * step.x + way.y * step.y;
  const bool isPast = ahead == 0 || (ahead < 0 && way == Vector2Int(0, -1));
  const Ref<GrabableComponent> scrap = _charView->itemGrabber()->HeldItem();
  const bool isWanted = IsCalledFor(scrap), isTowards = ahead > 0 && (!IsInReach(cell) || isWanted);
  const bool isBeside = GetThrowDistance(cell, *place) == 1, isSlantwise = std::abs(way.x) == 1 && std::abs(way.y) == 1;
  if (isBeside) return isPast || isTowards ? place : std::nullopt;
  if (isSlantwise) return isTowards || (isWanted && ahead == 0) ? place : std::nullopt;
  const bool isAcross = isWanted && ahead == 0 && GetThrowDistance(cell, *place) == 2;
  if (isAcross && Grid::GetPuttinItemOnPositionInfo(cell, scrap) == GridItemOverlapResult::reflected) return place;
  return std::nullopt;
}

bool Throwing::IsInReach(Vector2Int cell) const {
  return Grid::IsPuttingConveyorInsideGrid(cell) && GetThrowDistance(_origin, cell) <= _range;
}

void Throwing::SetTarget(Vector2Int cell) {
  if (std::exchange(_target, cell) != cell && !Role::IsConnected())
    RaiseFrom(*_charView, VariableGetter::GetPlayerThrowTargetGridChangeTrigger());
}

int Throwing::GetRange() {
  return CharacterParameterData::instance()->defaultThrowDistance +
         ToInt(BattleEffectVariable::Get()->GetValueSum("Throw Distance Addition"));
}

int Throwing::GetThrowDistance(Vector2Int currentPos, Vector2Int targetPos) {
  return std::abs(targetPos.x - currentPos.x) + std::abs(targetPos.y - currentPos.y);
}

/// A machine's mouth hides the cell behind it: whoever points there means the machine.
Ref<GrabableAbsorber> Throwing::MachineUnder(const Vector2& finger) const {
  constexpr float kMouthHeight = 2.4f;
  const Ref<GrabableComponent> item = _charView->itemGrabber()->HeldItem();
  const Ray way = Camera::Main()->ScreenPointToRay({finger.x, finger.y, 0});
  if (!item || way.direction.y == 0) return {};
  const Vector3 place = way.origin + way.direction * ((kMouthHeight - way.origin.y) / way.direction.y);
  const Ref<GrabableAbsorber> machine = GrabableAbsorber::GetAbsorberOnPosition({place.x, 0, place.z});
  return machine && machine->isAccepting(item->GetGrabableType()) ? machine : nullptr;
}

Vector2Int Throwing::GetIntGridPosByTouch() const {
  const std::optional<Vector2> finger = FingerOnTheFloor();
  const Ref<Camera> camera = Camera::Main();
  if (!camera || !finger) return _target;
  if (const Ref<GrabableAbsorber> machine = MachineUnder(*finger))
    return Grid::GetIntGridPositionAt(machine->Position());
  const Vector2 way = *finger - camera->WorldToScreenPoint(Grid::GetWorldPositionByGrid(_target)).XY();
  const Vector3 cell = Grid::GetDeltaInScreenPos();
  if (cell.x == 0 || cell.y == 0) return _target;
  return _target + Vector2Int(RoundToInt(way.x / cell.x), RoundToInt(way.y / cell.y));
}

Routine Throwing::Release(Vector3 place) {
  _charView->SetAnimatorBool("isThrow", true);
  // A client's wind-up passes while the word travels.
  const bool asksHost = Role::IsClient();
  if (asksHost && _charView->SendsToPeers())
    _charView->characterPosSynch->RPC_SendThrowToPosition(_charView->Authority, place);
  co_await Seconds(_charView->constants->itemThrowAnticipationDuration);
  if (!asksHost) _charView->Hands().ThrowHeldItemTo(place);
  RaiseFrom(*_charView, VariableGetter::GetPlayerThrowTrigger());
  // The stick that has just steered the target moves the hero only after a moment, but a new push does at once.
  bool isNewPush = false;
  for (float left = _charView->constants->itemThrowRecoveryDuration; left > 0; left -= Time::Delta()) {
    if (StickStep() == Vector2Int())
      isNewPush = true;
    else if (isNewPush)
      break;
    co_await NextFrame();
  }
  _charView->TransitionFSM("Idle");
}

}  // namespace gearlock
