#pragma once
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class FSMData;
class FSMState;

/// A hero's two state machines, "Action" and "Movement", and what entering and leaving their states does. In a session
/// only the owner's machines move by events; the other copies take the states by name.
///
/// Hooks are named "OnEnter" or "OnExit", the state, the machine: "OnEnterIdleAction".
class CharacterFSM : public Component {
  ENGINE_CLASS(CharacterFSM, Component)

 public:
  using FsmEventCondition = Callback<bool()>;

  Ref<FSMData> ActionFSM();
  Ref<FSMData> MovementFSM();
  /// None for another name.
  Ref<FSMData> GetFSMDataFromName(const std::string& name);
  bool remotePlayer() const;

  /// Nothing happens when the present state has no way for the event.
  void Transition(Ref<FSMData> fsm, const std::string& eventName);
  void SetState(const Ref<FSMData>& fsm, const Shared<FSMState>& targetState);
  /// Unknown names are logged and change nothing.
  void SetStateFromRPC(const std::string& fsmDataName, const std::string& stateName);

  void SetEventCondition(const std::string& eventName, FsmEventCondition condition);
  bool IsEventConditionFulfilled(const std::string& eventName) const;
  /// Runs after the built-in hook of that name.
  void SetFsmMethod(const std::string& methodName, Callback<void()> callback);
  void ClearFsmMethod(const std::string& methodName) { customFsmEvents.Remove(methodName); }
  void CallFsmMethod(const std::string& methodName);

  /// One state routine runs at a time.
  void StartStateCoroutine(Routine routine);
  void StopStateCoroutine() { activeCoroutine.Stop(); }
  void SetControlThrowModeActive(bool isActive);

  std::string ActiveActionStateName;  // the hook that ran last

 private:
  struct StateHooks;
  static const std::vector<StateHooks>& BuiltInHooks();

  void OnWake() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  void RunBuiltInHook(std::string_view methodName);

  Ref<CharacterView> _char;
  Ref<FSMData> actionFSM, movementFSM;
  Routine activeCoroutine;
  Map<std::string, Chain<void()>> customFsmEvents;
  Map<std::string, FsmEventCondition> FsmEventConditions;
};

}  // namespace gearlock
