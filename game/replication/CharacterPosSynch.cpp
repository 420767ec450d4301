/*
 * Mirrors one hero between the peers. The owner sends facing and input at a network tick and the
 * place in the frame after it, mostly only when they have changed; the other copies store what
 * they are told and are set back to it. Requests to grab or drop go to the host, which tests them
 * on its own copy and answers a refusal. Numbers that arrive are tested for range before they move
 * a hero. SetSynch has to run first, as the updates and the calls that touch the hero wait for
 * CharacterView_.
 */
#include "game/replication/CharacterPosSynch.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "engine/net/NetworkRunner.h"
#include "game/character/CharacterAnimation.h"
#include "game/character/CharacterController.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterInput.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/CharacterAim.h"
#include "game/character/aim/Throwing.h"
#include "game/data/definitions/FSMData.h"
#include "game/gameplay/grab/GrabableComponent.h"
#include "game/gameplay/grab/HeroReach.h"
#include "game/gameplay/grid/GridVisualTester.h"
#include "game/gameplay/grid/ItemGridPositionManager.h"

namespace gearlock {

// After each remote operation comes who may call it, then who receives it; Holder is the hero's
// owner. The checks in the bodies build on these pairs, so a change here means going through the
// body as well.
DESCRIBE(CharacterPosSynch) {
  FIELDS(animator);
  OPERATIONS(GetAnimatorStates);
  REPLICATED(CurrentInput, State);
  REMOTE(RPCCommandMoveTo, Holder, Everyone);
  REMOTE(RPCSetDirection, Holder, Everyone);
  REMOTE(RPCUpdateCharacterViewInput, Holder, Everyone);
  REMOTE(RPC_CharacterFSM_SetState, Holder, Everyone);
  REMOTE(RPCInitialWarp, Holder, Everyone);
  REMOTE(RPCWarp, Holder, Everyone);
  REMOTE(RPCShrinkAndGrow, Holder, Everyone);
  REMOTE(RPCSlamDunkTo, Holder, Everyone);
  REMOTE(RPCSendStagger, Holder, Everyone);
  REMOTE(RPCSendWound, Holder, Everyone);
  REMOTE(RPC_SendThrowToPosition, Holder, Everyone);
  REMOTE(RPC_RequestThrow, Holder, Everyone);
  REMOTE(RPCManageThrow, Holder, Everyone);
  REMOTE(RPCStartPointing, Holder, Everyone);
  REMOTE(RPCStopPointing, Holder, Everyone);
  REMOTE(RPCPlacePing, Holder, Everyone);
  REMOTE(RPCStartThrowing, Holder, Everyone);
  REMOTE(RPCStopThrowing, Holder, Everyone);
  REMOTE(RPCUpdateGridPositionl, Holder, Everyone);
  REMOTE(RPCSetThrowIndicator, Holder, Everyone);
  REMOTE(RPCEnableThrowIndicator, Holder, Everyone);
  REMOTE(RPCThrowItem, Holder, Everyone);
  REMOTE(RPCRequestCatchUp, Anyone, Holder);
  REMOTE(RPCCatchUp, Holder, Everyone);
  REMOTE(RPCGrabNearestItem, Holder, Host);
  REMOTE(RPCRequestDropItemAt, Holder, Host);
  REMOTE(RPC_SendRotateRequest, Holder, Host);
  REMOTE(RPCGrabNearestItemAttemptResult, Host, Everyone);
  REMOTE(RPCDropSuccess, Host, Clients);
  REMOTE(RPCDropFail, Host, Everyone);
  REMOTE(RPCSendDamageFromHost, Host, Clients);
  REMOTE(RPCSendKnockbackFromHost, Host, Holder);
  REMOTE(RPCSetVelocity, Host, Holder);
  REMOTE(RPCApplyAnimatorStates, Host, Everyone);
}

namespace {

// Compared with squared lengths, so a change counts from about 0.032, the root of 0.001. It serves
// for places and facings alike.
constexpr float kLeastChangeSquared = 0.001f;
// The owner waits this long before telling a slight turn, and a copy takes up the told facing
// again at the same interval.
constexpr int kTicksBetweenFacings = 5;
constexpr double kSilence = 3;  // seconds; a bad line has shorter gaps

// An owner may send any numbers. These two keep the physics sound, and no item flies off for good.

bool IsInWorld(const Vector3& place) {
  constexpr float kWorldRadius = 1000;
  // NaN and infinity fail this comparison too, so broken coordinates are refused together with
  // distant ones.
  return place.Length() < kWorldRadius;
}

/// An aim may point into the wall, but not far beyond it.
bool IsAtFloor(const Vector3& place) {
  using Grid = ItemGridPositionManager;
  // Measured from the nearest cell inside the grid: a target 10 units away from it passes, one 20
  // units away doesn't. The world check has to come first, so that no NaN or huge number is turned
  // into whole grid coordinates.
  constexpr float kMargin = 15;
  if (!IsInWorld(place)) return false;
  const Vector2Int nearest = Grid::ClampPositionToInsideGrid(Grid::GetIntGridPositionAt(place));
  return Distance(place, Grid::GetWorldPositionByGrid(nearest)) < kMargin;
}

}  // namespace

void CharacterPosSynch::SetSynch(Ref<CharacterView> characterView,
                                 Ref<CharacterActionController> characterActionController) {
  CharacterView_ = characterView;
  CharacterActionController_ = characterActionController;
  characterView->characterPosSynch = this;
  // Taken once. Calls are matched against this number, so the input authority must be assigned
  // before SetSynch runs, and a later change of owner isn't noticed here.
  Authority = InputAuthority().id;
  if (!animator) animator = characterView->animator();
  // A remote copy must not react to this peer's own controls; it gets its input from
  // RPCUpdateCharacterViewInput.
  if (!IsAuthorityMine()) {
    characterView->isInputEnabled = false;
    characterView->isNetworking = true;
  }
  if (characterView->itemGrabber()) characterView->itemGrabber()->SetPosSync(this);
}

// Stricter than isSynch: a hero that is set but inactive in the scene doesn't count as shown.
bool CharacterPosSynch::IsShown() const { return isSynch() && CharacterView_->GetObject().IsActiveInHierarchy(); }

Ref<GridVisualTester> CharacterPosSynch::RemoteCursor(int master_network_id) const {
  return IsRemoteCopyOf(master_network_id) ? CharacterView_->itemGrabber()->gridVisualTester : nullptr;
}

void CharacterPosSynch::OnUpdate() {
  if (!isSynch() || !IsSpawned()) return;
  // Calls leave once a tick: of two places that arrive together only the last is seen.
  if (IsAuthorityMine() && std::exchange(_isTickFrame, false)) SendMovement();
  // A hidden copy neither asks to catch up nor is held to the told place until it is shown.
  if (!IsAuthorityMine() && IsShown()) FollowOwner();
  // This includes the owner's client: what a hero holds is settled by the host, not by the owner.
  if (!HasStateAuthority()) CharacterView_->Hands().MatchHandsToHost();
}

void CharacterPosSynch::OnNetworkTick() {
  // Stands before the isSynch check, so the replicated input is kept up even without a hero. When
  // GetInput has nothing, the last input stays.
  if (PlayerInput input; GetInput(input)) CurrentInput = input;
  if (!isSynch()) return;
  // It may be the belt without which nobody can fire, and their seat is kept for a while.
  if (HasStateAuthority() && Runner()->RoundTripTime(InputAuthority()) > kSilence)
    CharacterView_->Hands().LoseHeldItem();
  if (!IsAuthorityMine()) {
    // A ring of four: with _ticksSeen at 6 the place goes into slot 2. The array is therefore not
    // in order of time, and during the first four ticks some slots hold no real place yet.
    _latestPlaces[_ticksSeen++ % _latestPlaces.size()] = CharacterView_->Position();
    return RenewFacing();
  }
  // Allows the next OnUpdate to send one place; further frames before the next tick send none.
  _isTickFrame = true;
  // Has to come before the two sends below. It forgets what was told, so the input goes out again
  // in this same tick, and the facing as soon as its counter allows.
  if (std::exchange(_owesCatchUp, false)) SendCatchUp();
  SendFacing();
  SendInput();
}

// On the owner.

void CharacterPosSynch::SendMovement() {
  // The comparison is with the last place sent, not with the last frame. At 0.01 units a step,
  // three steps give 0.0009 and stay untold, while the fourth gives 0.0016 and is sent.
  const Vector3 place = CharacterView_->Position();
  // Steps too small to be told add up.
  if ((place - NetworkPosition).LengthSquared() > kLeastChangeSquared) RPCCommandMoveTo(NetworkPosition = place);
}

void CharacterPosSynch::SendFacing() {
  const Vector2 facing = CharacterView_->direction;
  // Compares with the last tick, so a slow turn never counts: 0.02 a tick gives only 0.0004. The
  // second condition below catches it at every fifth tick, and also tells the exact facing in
  // which a turn ends.
  const bool hasTurned = (facing - lastCharDirection).LengthSquared() > kLeastChangeSquared;
  if (hasTurned || (directionCounter >= kTicksBetweenFacings && _toldFacing != facing)) {
    RPCSetDirection(Authority, facing.x, facing.y);
    directionCounter = 0;
  }
  ++directionCounter;
  lastCharDirection = facing;
}

void CharacterPosSynch::SendInput() {
  // A stick that doesn't move the hero here must not move the copies.
  Vector3 way;
  if (CharacterView_->IsInputEnabled() && !CharacterView_->IsPaused())
    CharacterView_->Input().IsPlayerIntentToMove(way);
  // Compared exactly, without a threshold. An empty _toldInput differs from every input, so the
  // first tick sends, and so does the one that answers a catch-up request.
  const std::pair input{*CurrentInput, way.XZ()};
  if (std::exchange(_toldInput, input) != input) RPCUpdateCharacterViewInput(CurrentInput, Authority, way.x, way.z);
}

void CharacterPosSynch::SendPose() {
  // No threshold applies here. Storing the place in NetworkPosition also keeps SendMovement from
  // telling it a second time.
  RPCCommandMoveTo(NetworkPosition = CharacterView_->Position());
  RPCSetDirection(Authority, CharacterView_->direction.x, CharacterView_->direction.y);
}

// On the other copies.

void CharacterPosSynch::NotePlace(const Vector3& place) {
  NetworkPosition = place;
  // Until this is set, FollowOwner leaves the copy where it stands instead of pulling it to an
  // unset NetworkPosition.
  _knowsPlace = true;
}

/// A copy stands where it was told, whatever its own momentum would make of that.
void CharacterPosSynch::FollowOwner() {
  // The flag is never cleared, so a copy asks only once, in the first frame in which it is shown.
  if (!std::exchange(_hasAskedToCatchUp, true)) RPCRequestCatchUp();
  if (_knowsPlace && CharacterView_->Position() != NetworkPosition) CharacterView_->SetPosition(NetworkPosition);
}

/// A copy turns by itself too, with the relayed stick.
void CharacterPosSynch::RenewFacing() {
  // Whatever the copy made of its own turning is replaced by the told facing at every fifth tick.
  // Before a facing has been told, the counter stands still.
  if (!_toldFacing || ++directionCounter < kTicksBetweenFacings) return;
  directionCounter = 0;
  CharacterView_->SetDirection(_toldFacing->x, _toldFacing->y);
}

// A copy that appears later than the owner's hero has missed what was told until then.

void CharacterPosSynch::RPCRequestCatchUp() {
  REMOTE_CALL(RPCRequestCatchUp);
  _owesCatchUp = true;  // one answer a tick: the host drops a client who can be made to flood it
}

void CharacterPosSynch::SendCatchUp() {
  // RPCCatchUp carries neither facing nor stick. Forgetting both makes the regular sends tell them
  // again, even for a hero at rest.
  _toldFacing.reset();
  _toldInput.reset();
  if (IsShown())
    RPCCatchUp(CharacterView_->Position(), CharacterView_->stateMachine()->ActiveStateName(),
               CharacterView_->movementStateMachine()->ActiveStateName(), ReadAnimator());
}

void CharacterPosSynch::RPCCatchUp(Vector3 position, std::string actionState, std::string movementState,
                                   NetworkAnimatorState looks) {
  REMOTE_CALL(RPCCatchUp, position, actionState, movementState, looks);
  // The answer reaches everyone, so copies that never asked or have already caught up ignore it.
  // The exchange stands last: a refused position must not use up the copy's one chance.
  if (!_hasAskedToCatchUp || !IsInWorld(position) || std::exchange(_hasCaughtUp, true)) return;
  NotePlace(position);
  CharacterView& hero = *CharacterView_;
  // A machine that is already in the told state is left alone, so that it doesn't enter that state
  // a second time.
  for (const auto& [machine, state] :
       {std::pair{hero.stateMachine(), actionState}, {hero.movementStateMachine(), movementState}})
    if (machine->ActiveStateName() != state) hero.SetStateFromRPC(machine->FsmName(), state);
  // Comes last, so that the told parameters win over anything the state changes above may have
  // set.
  WriteAnimator(looks);
}

// The animator as a whole.

void CharacterPosSynch::GetAnimatorStates() {
  if (!HasStateAuthority() || !animator) return;
  // State only stores the snapshot; it is the call below that writes it into the animators.
  State = ReadAnimator();
  RPCApplyAnimatorStates(State);
}

CharacterPosSynch::NetworkAnimatorState CharacterPosSynch::ReadAnimator() const {
  NetworkAnimatorState state;
  // Field names double as parameter names, so renaming a field cuts it off from the animator. Each
  // float is cast to the field's type, 1 to true or 3 to a danceId of 3, and a field without a
  // parameter keeps its zero.
  auto read = [this]<class T>(const char* name, T& value) {
    if (animator && animator->HasParameter(name)) value = static_cast<T>(animator->GetFloat(name));
  };
  state.VisitFields(read);
  return state;
}

void CharacterPosSynch::WriteAnimator(NetworkAnimatorState state) {
  // Every value goes in as a float, true as 1 and false as 0. The limit also stops NaN, since no
  // comparison with it holds.
  auto write = [this](const char* name, auto value) {
    constexpr float kLargest = 1e6f;  // it may be read back as a whole number
    if (animator && animator->HasParameter(name) && std::abs(static_cast<float>(value)) < kLargest)
      animator->SetFloat(name, static_cast<float>(value));
  };
  state.VisitFields(write);
}

// From the owner to the other copies.

void CharacterPosSynch::RPCCommandMoveTo(Vector3 newPos) {
  REMOTE_CALL(RPCCommandMoveTo, newPos);
  if (!IsRemoteCopy() || !IsInWorld(newPos)) return;
  // Moves the copy at once and even while it is hidden, which FollowOwner wouldn't do.
  CharacterView_->SetPosition(newPos);
  NotePlace(newPos);
}

void CharacterPosSynch::RPCSetDirection(int master_network_id, float horizontal, float vertical) {
  REMOTE_CALL(RPCSetDirection, master_network_id, horizontal, vertical);
  // Noted before the check for a copy, so that it is also kept where the owner runs this:
  // SendFacing compares with it to stay silent at rest.
  _toldFacing = {horizontal, vertical};
  if (IsRemoteCopy()) CharacterView_->SetDirection(horizontal, vertical);
}

void CharacterPosSynch::RPCUpdateCharacterViewInput(PlayerInput input, int master_network_id, float horizontal_move,
                                                    float vertical_move) {
  REMOTE_CALL(RPCUpdateCharacterViewInput, input, master_network_id, horizontal_move, vertical_move);
  if (IsRemoteCopyOf(master_network_id))
    CharacterView_->Input().SetRelayedInput(input.Grab, input.Held, input.Attack, input.Rotate,
                                            {horizontal_move, vertical_move});
}

void CharacterPosSynch::RPC_CharacterFSM_SetState(int master_network_id, std::string FSMDataName,
                                                  std::string FSMStateName) {
  REMOTE_CALL(RPC_CharacterFSM_SetState, master_network_id, FSMDataName, FSMStateName);
  if (!IsRemoteCopyOf(master_network_id)) return;
  // Most deeds are heard, and some strike.
  const bool isDeed = FSMDataName == "Action" && !FSMStateName.starts_with("Idle");
  // Movement states and the return to an Idle state cost nothing, so a copy can still leave an
  // action once the allowance is used up. The allowance is shared with pings, staggers, wounds,
  // throw starts, put-downs and rotations.
  if (!isDeed || _deeds.Spend(1, Time::NowExact())) CharacterView_->SetStateFromRPC(FSMDataName, FSMStateName);
}

void CharacterPosSynch::RPCInitialWarp(int master_network_id, Vector3 position) {
  REMOTE_CALL(RPCInitialWarp, master_network_id, position);
  if (!IsRemoteCopyOf(master_network_id) || !IsInWorld(position)) return;
  CharacterView_->InitialWarp(position);
  // Without this, FollowOwner would take the copy back to the place told before the warp.
  NotePlace(position);
}

void CharacterPosSynch::RPCWarp(int master_network_id, Vector3 targetPosition) {
  REMOTE_CALL(RPCWarp, master_network_id, targetPosition);
  if (!IsRemoteCopyOf(master_network_id) || !IsInWorld(targetPosition)) return;
  CharacterView_->Warp(targetPosition);
  // Notes where the hero stands after the warp, not the target: if the two differ, FollowOwner
  // would otherwise drag the copy to the target.
  NotePlace(CharacterView_->Position());
}

void CharacterPosSynch::RPCShrinkAndGrow(int master_network_id, float shrinkSeconds, float growSeconds) {
  REMOTE_CALL(RPCShrinkAndGrow, master_network_id, shrinkSeconds, growSeconds);
  // Both durations must lie between 0 and 2 seconds; a negative one or NaN drops the whole call.
  const auto isBrief = [](float seconds) { return seconds >= 0 && seconds <= 2; };
  if (IsRemoteCopyOf(master_network_id) && isBrief(shrinkSeconds) && isBrief(growSeconds))
    CharacterView_->Animation().ShrinkAndGrow(shrinkSeconds, growSeconds);
}

void CharacterPosSynch::RPCSlamDunkTo(int master_network_id, Vector3 targetPosition) {
  REMOTE_CALL(RPCSlamDunkTo, master_network_id, targetPosition);
  if (!IsRemoteCopyOf(master_network_id) || !IsAtFloor(targetPosition)) return;
  // Only the host applies this rule, to its own copy of the hero; the other peers just test the
  // target against the floor.
  if (HasStateAuthority() && !Throwing::MaySlamDunk(*CharacterView_, targetPosition)) return;
  CharacterView_->SlamDunkTo(targetPosition);
}

void CharacterPosSynch::RPCPlacePing(int master_network_id, Vector3 place) {
  REMOTE_CALL(RPCPlacePing, master_network_id, place);
  // The allowance is asked last, so a wrong id or a place off the floor doesn't use it up.
  if (IsRemoteCopyOf(master_network_id) && IsAtFloor(place) && _deeds.Spend(1, Time::NowExact()))
    CharacterView_->Aim().PlacePing(place);
}

void CharacterPosSynch::RPCSendStagger(int master_network_id) {
  REMOTE_CALL(RPCSendStagger, master_network_id);
  if (IsRemoteCopyOf(master_network_id) && _deeds.Spend(1, Time::NowExact()))
    CharacterView_->StartRoutine(CharacterView_->Health().Stagger());
}

void CharacterPosSynch::RPCSendWound(int healthLeft) {
  REMOTE_CALL(RPCSendWound, healthLeft);
  // Health can only fall through this call: a copy at 3 that is told 3 or 4 does nothing.
  if (!IsRemoteCopy() || healthLeft >= CharacterView_->Health().currentHealth()) return;
  // With the allowance used up the number still counts, or the copy would show more health than
  // the owner has. On that path -2 becomes 0.
  if (_deeds.Spend(1, Time::NowExact()))
    CharacterView_->Health().TakeWound(healthLeft);
  else
    CharacterView_->Health().SetCurrentHealth(std::max(0, healthLeft));  // without a sound
}

void CharacterPosSynch::RPC_SendThrowToPosition(int master_network_id, Vector3 position) {
  REMOTE_CALL(RPC_SendThrowToPosition, master_network_id, position);
  // Asks only for a hero, not for a remote copy or a matching id, so unlike RPCThrowItem it isn't
  // held back on the owner's peer.
  if (isSynch() && IsAtFloor(position)) CharacterView_->itemGrabber()->ThrowToPosition(position);
}

void CharacterPosSynch::RPC_RequestThrow(int master_network_id) {
  REMOTE_CALL(RPC_RequestThrow, master_network_id);
  if (IsRemoteCopyOf(master_network_id)) CharacterView_->Input().ThrowAction();
}

void CharacterPosSynch::RPCManageThrow(int master_network_id) {
  REMOTE_CALL(RPCManageThrow, master_network_id);
  // Has the same effect as RPC_RequestThrow, so sending both for one throw would run ThrowAction
  // twice.
  if (IsRemoteCopyOf(master_network_id)) CharacterView_->Input().ThrowAction();
}

void CharacterPosSynch::RPCStartPointing(int master_network_id) {
  REMOTE_CALL(RPCStartPointing, master_network_id);
  if (IsRemoteCopyOf(master_network_id)) CharacterView_->Aim().StartPointing();
}

void CharacterPosSynch::RPCStopPointing(int master_network_id) {
  REMOTE_CALL(RPCStopPointing, master_network_id);
  if (IsRemoteCopyOf(master_network_id)) CharacterView_->Aim().StopPointing();
}

void CharacterPosSynch::RPCStartThrowing(int master_network_id) {
  REMOTE_CALL(RPCStartThrowing, master_network_id);
  if (IsRemoteCopyOf(master_network_id) && _deeds.Spend(1, Time::NowExact())) CharacterView_->Aim().StartThrowing();
}

void CharacterPosSynch::RPCStopThrowing(int master_network_id) {
  REMOTE_CALL(RPCStopThrowing, master_network_id);
  // Costs no allowance, unlike the start, so a copy that has begun to throw can be stopped however
  // many deeds came before.
  if (IsRemoteCopyOf(master_network_id)) CharacterView_->Aim().StopThrowing();
}

void CharacterPosSynch::RPCUpdateGridPositionl(int master_network_id, Vector3 position) {
  REMOTE_CALL(RPCUpdateGridPositionl, master_network_id, position);
  // RemoteCursor gives null on the owner's peer, for a foreign id and for a hero without a cursor,
  // so this one test covers all three.
  if (const auto cursor = RemoteCursor(master_network_id); cursor && IsInWorld(position))
    cursor->SetPosition(position, false);
}

void CharacterPosSynch::RPCSetThrowIndicator(int master_network_id, Vector3 initialPosition, Vector3 targetPosition) {
  REMOTE_CALL(RPCSetThrowIndicator, master_network_id, initialPosition, targetPosition);
  if (const auto cursor = RemoteCursor(master_network_id);
      cursor && IsInWorld(initialPosition) && IsInWorld(targetPosition))
    cursor->SetThrowIndicator(initialPosition, targetPosition, false);
}

void CharacterPosSynch::RPCEnableThrowIndicator(int master_network_id, int enabled) {
  REMOTE_CALL(RPCEnableThrowIndicator, master_network_id, enabled);
  // Only 1 turns the indicator on; any other number turns it off.
  if (const auto cursor = RemoteCursor(master_network_id)) cursor->EnableThrowIndicator(enabled == 1, false);
}

void CharacterPosSynch::RPCThrowItem(int master_network_id, Vector3 targetPosition) {
  REMOTE_CALL(RPCThrowItem, master_network_id, targetPosition);
  if (IsRemoteCopyOf(master_network_id) && IsAtFloor(targetPosition))
    CharacterView_->itemGrabber()->ThrowToPosition(targetPosition);
}

// From an owning client to the host.

/// The item is what they saw marked: here the hero may stand a little differently.
void CharacterPosSynch::RPCGrabNearestItem(int master_network_id, Ref<GrabableComponent> item) {
  REMOTE_CALL(RPCGrabNearestItem, master_network_id, item);
  // A foreign id ends here without an answer. A missing item or one out of reach is answered
  // below, so that the asking hands learn of the refusal.
  if (!IsRemoteCopyOf(master_network_id)) return;
  if (item && MayReach(RemoteSender(), item->Position()))
    CharacterView_->Hands().GrabNearestItem(item);
  else
    RPCGrabNearestItemAttemptResult(Runner()->LocalPlayer().id, false);
}

void CharacterPosSynch::RPCRequestDropItemAt(int master_network_id, Vector3 dropPos) {
  REMOTE_CALL(RPCRequestDropItemAt, master_network_id, dropPos);
  // Past this check a refusal is answered with RPCDropFail. The tests run from left to right, so a
  // place that is off the floor or out of reach costs no allowance.
  if (!IsRemoteCopyOf(master_network_id)) return;
  // A put-down that something blocks is a blow to it.
  if (IsAtFloor(dropPos) && MayReach(RemoteSender(), dropPos) && _deeds.Spend(1, Time::NowExact()))
    CharacterView_->Hands().DropItemAtPositionNetwork({dropPos.x, 0, dropPos.z});  // their copy may still be settling
  else
    RPCDropFail(Runner()->LocalPlayer().id);
}

void CharacterPosSynch::RPC_SendRotateRequest(int direction) {
  REMOTE_CALL(RPC_SendRotateRequest, direction);
  // A rotation beyond the allowance is dropped without an answer, unlike a put-down.
  if (isSynch() && _deeds.Spend(1, Time::NowExact())) CharacterView_->itemGrabber()->RotateCarriedObject(direction);
}

// From the host.

void CharacterPosSynch::RPCGrabNearestItemAttemptResult(int master_network_id, bool isSuccess) {
  REMOTE_CALL(RPCGrabNearestItemAttemptResult, master_network_id, isSuccess);
  // The id is that of the host who sends this, not of the hero's owner, so comparing it with
  // Authority would wrongly drop the result.
  if (isSynch()) CharacterView_->Hands().OnGrabResultReceived(isSuccess);
}

void CharacterPosSynch::RPCDropSuccess(int master_network_id) {
  REMOTE_CALL(RPCDropSuccess, master_network_id);
  // Only clients receive this, whereas a failure goes to everyone, the host included.
  if (isSynch()) CharacterView_->Hands().DropItemSuccessetwork();
}

void CharacterPosSynch::RPCDropFail(int master_network_id) {
  REMOTE_CALL(RPCDropFail, master_network_id);
  if (isSynch()) CharacterView_->Hands().DropItemFailNetwork();
}

void CharacterPosSynch::RPCSendDamageFromHost(int damage) {
  REMOTE_CALL(RPCSendDamageFromHost, damage);
  if (!isSynch()) return;
  // The hands let go before the damage counts, so whatever TryGetDamaged sets off doesn't find the
  // item still held.
  CharacterView_->Hands().LoseHeldItem();
  CharacterView_->TryGetDamaged(damage);
}

void CharacterPosSynch::RPCSendKnockbackFromHost(Vector3 speed) {
  REMOTE_CALL(RPCSendKnockbackFromHost, speed);
  // Only the owner is pushed, and SendMovement then tells the others where that leads. A copy
  // pushed by itself would be set back by FollowOwner.
  if (IsShown()) CharacterView_->GetKnockbacked(speed);
}

void CharacterPosSynch::RPCSetVelocity(int master_network_id, Vector3 targetVelocity) {
  REMOTE_CALL(RPCSetVelocity, master_network_id, targetVelocity);
  // Reaches a hidden hero too, while a knockback needs one that is shown.
  if (isSynch()) CharacterView_->Movement().ApplyModifiedVelocity(targetVelocity);
}

void CharacterPosSynch::RPCApplyAnimatorStates(NetworkAnimatorState state) {
  REMOTE_CALL(RPCApplyAnimatorStates, state);
  // There is no check for a remote copy, so the owner's animator takes on the host's parameters as
  // well.
  WriteAnimator(state);
}

}  // namespace gearlock
