#pragma once
#include "engine/scene/Activity.h"
#include "game/core/Core.h"

namespace gearlock {

class CharacterView;
class FSMData;
class FSMState;

/// A hero's two state machines, "Action" and "Movement", and what their states do. In a session only the owner's
/// machines move by events; the other copies take the states by name.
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
  /// Runs after what the hero does there anyway. Throws for a hook that no state of a hero has.
  void SetFsmMethod(const std::string& methodName, Callback<void()> callback);
  void ClearFsmMethod(const std::string& methodName) { customFsmEvents.Remove(methodName); }
  void CallFsmMethod(const std::string& methodName);

  /// The present action: what it sets, starts or switches is over when the hero leaves it.
  Activity& Action() { return _action; }
  void SetControlThrowModeActive(bool isActive);

  std::string ActiveActionStateName;  // the hook that ran last

 private:
  struct StateRule;
  static const std::vector<StateRule>& Rules();
  /// None for a name that is no hook of a hero's state.
  static const StateRule* FindRule(std::string_view methodName);

  void OnWake() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnDestroyed() override;
  Activity& ActivityOf(const StateRule& state);
  void Begin(const StateRule& state);
  void End(const StateRule& state);

  Ref<CharacterView> _char;
  Ref<FSMData> actionFSM, movementFSM;
  Activity _action{*this}, _movement{*this};
  Map<std::string, Chain<void()>> customFsmEvents;
  Map<std::string, FsmEventCondition> FsmEventConditions;
};

}  // namespace gearlock
