/*
 * Runs a state machine whose states refer to each other by name. Init picks the first state, and
 * TriggerEvent then moves along the current state's transitions. The query and the move share one
 * look-up, so IsValidEvent agrees with what TriggerEvent would do.
 */
#include "game/data/definitions/FSMData.h"

#include "engine/object/Describe.h"

namespace gearlock {

DESCRIBE(FSMState) { FIELDS(IsDefaultState, _stateName, _transitions); }

DESCRIBE(FSMData) { FIELDS(_fsmName, _states); }

std::string FSMData::ActiveStateName() const { return CurrentState ? CurrentState->StateName() : ""; }

Shared<FSMState> FSMData::GetFSMStateFromID(const std::string& id) const {
  for (const Shared<FSMState>& state : _states)
    if (state->StateName() == id) return state;
  return {};
}

void FSMData::Init() {
  if (_states.IsEmpty()) return;
  const int marked = _states.FindIndex([](const Shared<FSMState>& state) { return state->IsDefaultState; });
  // FindIndex gives a negative index when no state is marked, which the max turns into 0, the
  // first state.
  SetState(_states[std::max(marked, 0)]);
}

Shared<FSMState> FSMData::GetResultingFSMFromTrigger(const std::string& triggerName) const {
  if (!CurrentState || triggerName.empty()) return {};
  // The first transition with this trigger decides. If it names an unknown state the result is
  // none, even if a later one would match.
  for (const FSMTransition& transition : CurrentState->Transitions())
    if (transition.Trigger() == triggerName) return GetFSMStateFromID(transition.NextState());
  return {};
}

bool FSMData::IsValidEvent(const std::string& triggerName) const {
  return static_cast<bool>(GetResultingFSMFromTrigger(triggerName));
}

bool FSMData::TriggerEvent(const std::string& triggerName) {
  const Shared<FSMState> next = GetResultingFSMFromTrigger(triggerName);
  if (next) SetState(next);
  return static_cast<bool>(next);
}

}  // namespace gearlock
