#pragma once
#include "game/core/Core.h"

namespace gearlock {

struct FSMTransition {
  std::string _trigger;
  std::string _nextState;
  ENGINE_STRUCT(FSMTransition, _trigger, _nextState)

  const std::string& Trigger() const { return _trigger; }
  const std::string& NextState() const { return _nextState; }
};

class FSMState : public Record {
  ENGINE_CLASS(FSMState, Record)

 public:
  bool IsDefaultState = false;

  const std::string& StateName() const { return _stateName; }
  const List<FSMTransition>& Transitions() const { return _transitions; }

 private:
  std::string _stateName;
  List<FSMTransition> _transitions;
};

/// A state machine. Each user runs a copy of the asset, and calls Init on it first.
class FSMData : public DataAsset {
  ENGINE_CLASS(FSMData, DataAsset)

 public:
  Shared<FSMState> CurrentState;

  const std::string& FsmName() const { return _fsmName; }
  /// Empty before Init.
  std::string ActiveStateName() const;
  Shared<FSMState> GetFSMStateFromID(const std::string& id) const;

  /// Enters the default state, or the first when none is marked.
  void Init();
  void SetState(const Shared<FSMState>& newState) { CurrentState = newState; }

  /// Where the trigger would lead from the current state; none when it leads nowhere.
  Shared<FSMState> GetResultingFSMFromTrigger(const std::string& triggerName) const;
  bool IsValidEvent(const std::string& triggerName) const;
  /// False, and nothing changes, when it leads nowhere.
  bool TriggerEvent(const std::string& triggerName);

 private:
  std::string _fsmName;
  List<Shared<FSMState>> _states;
};

}  // namespace gearlock
