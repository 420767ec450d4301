#include "game/character/CharacterFSM.h"

#include "game/character/CharacterView.h"
#include "game/character/input/InputController.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/CharacterPosSynch.h"

namespace gearlock {

DESCRIBE(CharacterFSM) { OPERATIONS(CallFsmMethod, SetControlThrowModeActive); }

namespace {

ASSET(FSMData, ActionMachine, "Variable/FSM/FSM_Action");
ASSET(FSMData, MovementMachine, "Variable/FSM/FSM_Movement");
constexpr int carryLayer = 4;

Ref<FSMData> OwnCopy(const Ref<FSMData>& asset) {
  const Ref<FSMData> machine = AssetStore::Copy(asset);
  if (machine) machine->Init();
  return machine;
}

}  // namespace

/// What entering and leaving one state does.
struct CharacterFSM::StateHooks {
  using Hook = void (*)(CharacterFSM& fsm, CharacterView& hero);

  std::string_view name;             // the state's, then the machine's
  std::vector<const char*> pose;     // animator flags that hold throughout the state
  std::vector<const char*> endings;  // animator flags that its routine may have raised
  bool leavesGround = false;         // "isGroundMovement" is off throughout
  Hook enter = nullptr, exit = nullptr;
  Hook ownerEnter = nullptr, ownerExit = nullptr;
};

const std::vector<CharacterFSM::StateHooks>& CharacterFSM::BuiltInHooks() {
  constexpr StateHooks::Hook startSteps = [](auto&, auto& hero) {
    hero.SetAnimatorBool("isRunning", true);
    hero.SetAnimatorBool("isGroundMovement", true);
    hero.SetFootstepParticleActive(true);
  };
  constexpr StateHooks::Hook endSteps = [](auto&, auto& hero) { hero.SetFootstepParticleActive(false); };
  static constexpr auto stand = [](CharacterView& hero) {
    hero.SetAnimatorBool("isRunning", false);
    hero.SetAnimatorBool("isGroundMovement", true);
  };
  // clang-format off
  static const std::vector<StateHooks> hooks = {
    {.name = "IdleAction",
     .enter = [](auto& fsm, auto& hero) {
       hero.TransitionMovement("Stop");
       hero.ExitWeaponAttacking();
       fsm.StartStateCoroutine(hero.IdleDance());
     },
     .exit = [](auto& fsm, auto& hero) {
       fsm.StopStateCoroutine();
       hero.TransitionMovement("Act");
       hero.StopDancing();
     }},
    {.name = "IdleCarryingAction", .pose = {"isCarry"},
     .enter = [](auto&, auto& hero) {
       hero.SetAnimatorLayerWeight(carryLayer, 1);
       hero.TransitionMovement("Stop");
     },
     .exit = [](auto&, auto& hero) {
       hero.SetAnimatorLayerWeight(carryLayer, 0);
       hero.TransitionMovement("Act");
     }},
    {.name = "PickingUpAction", .pose = {"isGrabbing"}, .endings = {"isGrabGetItem"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) { fsm.StartStateCoroutine(hero.Grab()); }},
    {.name = "DroppingAction", .pose = {"dropItem"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) { fsm.StartStateCoroutine(hero.Drop()); }},
    {.name = "FailDroppingAction", .pose = {"dropItemFail"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) { fsm.StartStateCoroutine(hero.FailDrop()); }},
    {.name = "ThrowingAction", .pose = {"forceDirFront"}, .endings = {"isThrow", "isHelpingHand"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) {
       hero.StartThrowing();
       fsm.SetControlThrowModeActive(true);
     },
     .ownerExit = [](auto& fsm, auto& hero) {
       hero.StopThrowing();
       fsm.SetControlThrowModeActive(false);
     }},
    {.name = "PointingAction", .pose = {"forceDirFront"}, .endings = {"isThrow", "isHelpingHand"}, .leavesGround = true,
     .ownerEnter = [](auto&, auto& hero) { hero.StartPointing(); },
     .ownerExit = [](auto&, auto& hero) { hero.StopPointing(); }},
    {.name = "AttackingAction", .pose = {"isAttack"}, .leavesGround = true,
     .enter = [](auto&, auto& hero) { hero.LightAttack(); }},
    {.name = "HeavyAttackingAction", .pose = {"isAttack"}, .leavesGround = true,
     .enter = [](auto&, auto& hero) { hero.HeavyAttack(); }},
    {.name = "ChannelingAction", .pose = {"isChanneling"}, .endings = {"forceDirFrontSide", "channelingComplete"},
     .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) {
       RaiseIfSet(VariableGetter::GetGrabChanellingStartEvent());
       fsm.StartStateCoroutine(hero.Channeling());
     },
     .ownerExit = [](auto&, auto& hero) {
       RaiseIfSet(VariableGetter::GetGrabChanellingEndEvent());
       hero.FinishChanneling();
     }},
    {.name = "CarriedAction", .pose = {"forceDirFrontSide", "isCarried"},
     .ownerEnter = [](auto& fsm, auto& hero) { fsm.StartStateCoroutine(hero.CarriedCorout()); }},
    {.name = "StaggeredAction", .pose = {"isDamaged", "forceDirFrontSide"},
     .ownerEnter = [](auto& fsm, auto& hero) { fsm.StartStateCoroutine(hero.Stagger()); }},
    {.name = "FallingAction", .pose = {"isDamaged", "forceDirFrontSide"}},
    {.name = "DownAction", .pose = {"forceDirFront", "isDead"},
     .enter = [](auto& fsm, auto& hero) {
       hero.TransitionMovement("Stop");
       fsm.StartStateCoroutine(hero.Reviving());
     }},
    {.name = "RevivingAction",
     .enter = [](auto& fsm, auto& hero) {
       fsm.StartStateCoroutine(hero.GetUp());
       hero.TransitionMovement("Act");
     }},
    {.name = "SpawnAction", .pose = {"isSpawn", "forceDirFront"}, .leavesGround = true,
     .enter = [](auto& fsm, auto& hero) { fsm.StartStateCoroutine(hero.IESpawn()); }},
    {.name = "SlamDunkAction", .pose = {"forceDirFrontSide", "slamDunk"}, .leavesGround = true},
    {.name = "SlamDunkFailedAction", .pose = {"forceDirFrontSide", "slamDunkFailed"}, .leavesGround = true},
    {.name = "SlamDunkRecoveryAction", .pose = {"forceDirFrontSide", "slamDunkRecovery"}, .leavesGround = true},

    {.name = "IdleMovement",
     .enter = [](auto&, auto& hero) {
       hero.HaltMovement();
       stand(hero);
     }},
    {.name = "WalkingMovement", .enter = startSteps, .exit = endSteps},
    {.name = "RunningMovement", .enter = startSteps, .exit = endSteps},
    {.name = "ActingMovement",
     .enter = [](auto&, auto& hero) {
       hero.ToggleAgentMovement(false);
       stand(hero);
     },
     .exit = [](auto&, auto& hero) { hero.ToggleAgentMovement(true); }},
  };
  // clang-format on
  return hooks;
}

void CharacterFSM::OnWake() { _char = FindAbove<CharacterView>(true); }

void CharacterFSM::OnDisabled() { SetControlThrowModeActive(false); }

void CharacterFSM::OnDestroyed() {
  for (const Ref<FSMData>& machine : {actionFSM, movementFSM})
    if (machine) AssetStore::Destroy(machine);
}

Ref<FSMData> CharacterFSM::ActionFSM() { return actionFSM ? actionFSM : actionFSM = OwnCopy(ActionMachine()); }

Ref<FSMData> CharacterFSM::MovementFSM() {
  return movementFSM ? movementFSM : movementFSM = OwnCopy(MovementMachine());
}

Ref<FSMData> CharacterFSM::GetFSMDataFromName(const std::string& name) {
  if (name == "Action") return ActionFSM();
  return name == "Movement" ? MovementFSM() : Ref<FSMData>();
}

bool CharacterFSM::remotePlayer() const { return !_char->IsOwnedHere(); }

void CharacterFSM::Transition(Ref<FSMData> fsm, const std::string& eventName) {
  if (!fsm || remotePlayer() || !IsEventConditionFulfilled(eventName)) return;
  const Shared<FSMState> target = fsm->GetResultingFSMFromTrigger(eventName);
  if (!target) return;
  // Told first: a hook may go on to a further state at once, and the others must hear of them in order.
  if (_char->SendsToPeers())
    _char->characterPosSynch->RPC_CharacterFSM_SetState(_char->Authority, fsm->FsmName(), target->StateName());
  SetState(fsm, target);
}

void CharacterFSM::SetStateFromRPC(const std::string& fsmDataName, const std::string& stateName) {
  const Ref<FSMData> fsm = GetFSMDataFromName(fsmDataName);
  const Shared<FSMState> target = fsm ? fsm->GetFSMStateFromID(stateName) : Shared<FSMState>();
  if (!target) return LogWarning("A hero has no state \"" + stateName + "\" in a machine \"" + fsmDataName + "\"");
  SetState(fsm, target);
}

void CharacterFSM::SetState(const Ref<FSMData>& fsm, const Shared<FSMState>& targetState) {
  CallFsmMethod("OnExit" + fsm->ActiveStateName() + fsm->FsmName());
  fsm->SetState(targetState);
  CallFsmMethod("OnEnter" + targetState->StateName() + fsm->FsmName());
}

void CharacterFSM::CallFsmMethod(const std::string& methodName) {
  ActiveActionStateName = methodName;
  RunBuiltInHook(methodName);
  _char->UpdateAnimator();
  if (GetObject().IsActiveInHierarchy()) customFsmEvents.Get(methodName)();
}

void CharacterFSM::RunBuiltInHook(std::string_view methodName) {
  constexpr std::string_view kEnter = "OnEnter", kExit = "OnExit";
  const bool enters = methodName.starts_with(kEnter);
  if (!enters && !methodName.starts_with(kExit)) return;
  const auto state =
      std::ranges::find(BuiltInHooks(), methodName.substr((enters ? kEnter : kExit).size()), &StateHooks::name);
  if (state == BuiltInHooks().end()) return;

  // The flags first: a routine may leave the state again before its start returns.
  for (const char* flag : state->pose) _char->SetAnimatorBool(flag, enters);
  if (state->leavesGround) _char->SetAnimatorBool("isGroundMovement", !enters);
  if (!enters)
    for (const char* flag : state->endings) _char->SetAnimatorBool(flag, false);

  if (const auto hook = enters ? state->enter : state->exit) hook(*this, *_char);
  if (const auto hook = enters ? state->ownerEnter : state->ownerExit; hook && !remotePlayer()) hook(*this, *_char);
}

void CharacterFSM::SetEventCondition(const std::string& eventName, FsmEventCondition condition) {
  FsmEventConditions.Set(eventName, std::move(condition));
}

bool CharacterFSM::IsEventConditionFulfilled(const std::string& eventName) const {
  const FsmEventCondition condition = FsmEventConditions.Get(eventName);
  return !condition || condition();
}

void CharacterFSM::SetFsmMethod(const std::string& methodName, Callback<void()> callback) {
  customFsmEvents.GetOrAdd(methodName) += std::move(callback);
}

void CharacterFSM::StartStateCoroutine(Routine routine) {
  if (!GetObject().IsActiveInHierarchy()) return;
  StopStateCoroutine();
  activeCoroutine = routine;  // before it runs: it may hand over to the next one at once
  StartRoutine(routine);
}

void CharacterFSM::SetControlThrowModeActive(bool isActive) {
  if (!_char || !_char->ThrowControlMode()) return;
  // Another player's throw must not change the buttons under this one's thumbs.
  const bool isByTouch =
      _char->IsOwnedHere() && _char->inputController() && _char->inputController()->IsUsingVirtualController();
  _char->ThrowControlMode()->SetActive(isActive && isByTouch);
}

}  // namespace gearlock
