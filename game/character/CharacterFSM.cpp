#include "game/character/CharacterFSM.h"

#include "game/character/CharacterAnimation.h"
#include "game/character/CharacterHands.h"
#include "game/character/CharacterHealth.h"
#include "game/character/CharacterMovement.h"
#include "game/character/CharacterView.h"
#include "game/character/aim/CharacterAim.h"
#include "game/core/AssetPath.h"
#include "game/core/events/GameEvent.h"
#include "game/core/input/InputController.h"
#include "game/data/definitions/FSMData.h"
#include "game/data/registry/VariableGetter.h"
#include "game/replication/CharacterPosSynch.h"

namespace gearlock {

DESCRIBE(CharacterFSM) { OPERATIONS(CallFsmMethod, SetControlThrowModeActive); }

namespace {

ASSET(FSMData, ActionMachine, "Variable/FSM/FSM_Action");
ASSET(FSMData, MovementMachine, "Variable/FSM/FSM_Movement");
constexpr int carryLayer = 4;
constexpr std::string_view kEnter = "OnEnter", kExit = "OnExit";

Ref<FSMData> OwnCopy(const Ref<FSMData>& asset) {
  const Ref<FSMData> machine = AssetStore::Copy(asset);
  if (machine) machine->Init();
  return machine;
}

}  // namespace

/// What one state of a machine does.
struct CharacterFSM::StateRule {
  using Step = void (*)(CharacterFSM& fsm, CharacterView& hero);

  std::string_view name;             // the state's, then the machine's
  std::vector<const char*> pose;     // animator flags that hold throughout the state
  std::vector<const char*> endings;  // animator flags that its routine may raise
  bool leavesGround = false;         // "isGroundMovement" is off throughout
  Step enter = nullptr, ownerEnter = nullptr;
  void (*exit)(CharacterView& hero) = nullptr;  // when all that the state began has ended
};

const std::vector<CharacterFSM::StateRule>& CharacterFSM::Rules() {
  constexpr StateRule::Step step = [](auto& fsm, auto& hero) {
    hero.SetAnimatorBool("isRunning", true);
    hero.SetAnimatorBool("isGroundMovement", true);
    hero.Animation().SetFootstepParticleActive(true);
    fsm._movement.AtEnd({&hero, [&hero] { hero.Animation().SetFootstepParticleActive(false); }});
  };
  static constexpr auto stand = [](CharacterView& hero) {
    hero.SetAnimatorBool("isRunning", false);
    hero.SetAnimatorBool("isGroundMovement", true);
  };
  // clang-format off
  static const std::vector<StateRule> rules = {
    {.name = "IdleAction",
     .enter = [](auto& fsm, auto& hero) {
       hero.TransitionMovement("Stop");
       hero.ExitWeaponAttacking();
       fsm._action.AtEnd({&hero, [&hero] { hero.Animation().StopDancing(); }});
       fsm._action.Run(hero.Animation().IdleDance());
     },
     .exit = [](auto& hero) { hero.TransitionMovement("Act"); }},
    {.name = "IdleCarryingAction", .pose = {"isCarry"},
     .enter = [](auto& fsm, auto& hero) {
       hero.Animation().SetAnimatorLayerWeight(carryLayer, 1);
       fsm._action.AtEnd({&hero, [&hero] { hero.Animation().SetAnimatorLayerWeight(carryLayer, 0); }});
       hero.TransitionMovement("Stop");
     },
     .exit = [](auto& hero) { hero.TransitionMovement("Act"); }},
    {.name = "PickingUpAction", .pose = {"isGrabbing"}, .endings = {"isGrabGetItem"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) { fsm._action.Run(hero.Hands().Grab()); }},
    {.name = "DroppingAction", .pose = {"dropItem"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) { fsm._action.Run(hero.Hands().Drop()); }},
    {.name = "FailDroppingAction", .pose = {"dropItemFail"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) { fsm._action.Run(hero.Hands().FailDrop()); }},
    {.name = "ThrowingAction", .pose = {"forceDirFront"}, .endings = {"isThrow", "isHelpingHand"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) {
       fsm._action.Switch(Ref(&fsm), &CharacterFSM::SetControlThrowModeActive, true);
       fsm._action.AtEnd({&hero, [&hero] { hero.Aim().StopThrowing(); }});
       hero.Aim().StartThrowing();
     }},
    {.name = "PointingAction", .pose = {"forceDirFront"}, .endings = {"isThrow", "isHelpingHand"}, .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) {
       fsm._action.AtEnd({&hero, [&hero] { hero.Aim().StopPointing(); }});
       hero.Aim().StartPointing();
     }},
    {.name = "AttackingAction", .pose = {"isAttack"}, .leavesGround = true,
     .enter = [](auto&, auto& hero) { hero.LightAttack(); }},
    {.name = "HeavyAttackingAction", .pose = {"isAttack"}, .leavesGround = true,
     .enter = [](auto&, auto& hero) { hero.HeavyAttack(); }},
    {.name = "ChannelingAction", .pose = {"isChanneling"}, .endings = {"forceDirFrontSide", "channelingComplete"},
     .leavesGround = true,
     .ownerEnter = [](auto& fsm, auto& hero) {
       RaiseIfSet(VariableGetter::GetGrabChanellingStartEvent());
       fsm._action.AtEnd({&hero, [] { RaiseIfSet(VariableGetter::GetGrabChanellingEndEvent()); }});
       fsm._action.Run(hero.Hands().Channeling());
     }},
    {.name = "CarriedAction", .pose = {"forceDirFrontSide", "isCarried"},
     .ownerEnter = [](auto& fsm, auto& hero) { fsm._action.Run(hero.Hands().CarriedCorout()); }},
    {.name = "StaggeredAction", .pose = {"isDamaged", "forceDirFrontSide"},
     .ownerEnter = [](auto& fsm, auto& hero) { fsm._action.Run(hero.Health().Stagger()); }},
    {.name = "FallingAction", .pose = {"isDamaged", "forceDirFrontSide"}},
    {.name = "DownAction", .pose = {"forceDirFront", "isDead"},
     .enter = [](auto& fsm, auto& hero) {
       hero.TransitionMovement("Stop");
       fsm._action.Run(hero.Health().Reviving());
     }},
    {.name = "RevivingAction",
     .enter = [](auto& fsm, auto& hero) {
       hero.TransitionMovement("Act");
       fsm._action.Run(hero.Health().GetUp());
     }},
    {.name = "SpawnAction", .pose = {"isSpawn", "forceDirFront"}, .leavesGround = true,
     .enter = [](auto& fsm, auto& hero) { fsm._action.Run(hero.IESpawn()); }},
    {.name = "SlamDunkAction", .pose = {"forceDirFrontSide", "slamDunk"}, .leavesGround = true},
    {.name = "SlamDunkFailedAction", .pose = {"forceDirFrontSide", "slamDunkFailed"}, .leavesGround = true},
    {.name = "SlamDunkRecoveryAction", .pose = {"forceDirFrontSide", "slamDunkRecovery"}, .leavesGround = true},
    // For those who watch a hero. Nothing leads there so far.
    {.name = "HelpingHandAction"},
    {.name = "SkillCastingAction"},

    {.name = "IdleMovement",
     .enter = [](auto&, auto& hero) {
       hero.Movement().HaltMovement();
       stand(hero);
     }},
    {.name = "WalkingMovement", .enter = step},
    {.name = "RunningMovement", .enter = step},
    {.name = "ActingMovement",
     .enter = [](auto& fsm, auto& hero) {
       fsm._movement.Switch(Ref(&hero), &CharacterView::ToggleAgentMovement, false);
       stand(hero);
     }},
  };
  // clang-format on
  return rules;
}

void CharacterFSM::OnWake() { _char = FindAbove<CharacterView>(true); }

// A hero who was out of the picture goes on with what they were doing.
void CharacterFSM::OnEnabled() {
  for (const Ref<FSMData>& machine : {actionFSM, movementFSM})
    if (const StateRule* state =
            machine ? FindRule("OnEnter" + machine->ActiveStateName() + machine->FsmName()) : nullptr)
      Begin(*state);
}

void CharacterFSM::OnDisabled() {
  if (IsBeingDestroyed()) return;
  _action.End();
  _movement.End();
}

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

const CharacterFSM::StateRule* CharacterFSM::FindRule(std::string_view methodName) {
  for (const std::string_view occasion : {kEnter, kExit}) {
    if (!methodName.starts_with(occasion)) continue;
    const auto rule = std::ranges::find(Rules(), methodName.substr(occasion.size()), &StateRule::name);
    return rule == Rules().end() ? nullptr : &*rule;
  }
  return nullptr;
}

void CharacterFSM::CallFsmMethod(const std::string& methodName) {
  ActiveActionStateName = methodName;
  const StateRule* state = FindRule(methodName);
  if (state && methodName.starts_with(kEnter))
    Begin(*state);
  else if (state)
    End(*state);
  _char->Animation().UpdateAnimator();
  if (GetObject().IsActiveInHierarchy()) customFsmEvents.Get(methodName)();
}

Activity& CharacterFSM::ActivityOf(const StateRule& state) {
  return state.name.ends_with("Movement") ? _movement : _action;
}

void CharacterFSM::Begin(const StateRule& state) {
  if (!GetObject().IsActiveInHierarchy()) return;  // it begins when the hero appears
  const auto pose = [&](const char* flag, bool value) {
    _char->SetAnimatorBool(flag, value);
    ActivityOf(state).AtEnd({_char.Get(), [hero = _char, flag, value] { hero->SetAnimatorBool(flag, !value); }});
  };
  // The flags first: a routine may leave the state again before its start returns.
  for (const char* flag : state.pose) pose(flag, true);
  if (state.leavesGround) pose("isGroundMovement", false);
  if (state.enter) state.enter(*this, *_char);
  if (state.ownerEnter && !remotePlayer()) state.ownerEnter(*this, *_char);
}

void CharacterFSM::End(const StateRule& state) {
  ActivityOf(state).End();
  for (const char* flag : state.endings) _char->SetAnimatorBool(flag, false);
  if (state.exit) state.exit(*_char);
}

void CharacterFSM::SetEventCondition(const std::string& eventName, FsmEventCondition condition) {
  FsmEventConditions.Set(eventName, std::move(condition));
}

bool CharacterFSM::IsEventConditionFulfilled(const std::string& eventName) const {
  const FsmEventCondition condition = FsmEventConditions.Get(eventName);
  return !condition || condition();
}

void CharacterFSM::SetFsmMethod(const std::string& methodName, Callback<void()> callback) {
  if (!FindRule(methodName)) throw std::invalid_argument("heroes have no hook \"" + methodName + "\"");
  customFsmEvents.GetOrAdd(methodName) += std::move(callback);
}

void CharacterFSM::SetControlThrowModeActive(bool isActive) {
  if (!_char || !_char->ThrowControlMode()) return;
  // Another player's throw must not change the buttons under this one's thumbs.
  const bool isByTouch =
      _char->IsOwnedHere() && _char->inputController() && _char->inputController()->IsUsingVirtualController();
  _char->ThrowControlMode()->SetActive(isActive && isByTouch);
}

}  // namespace gearlock
