/*
 * Carries an enemy through its states: a state runs its lists of actions, and its transitions
 * weigh decisions to name the state that follows. Testing by frame and testing by signal both end
 * in Choose.
 */
#include "game/enemy/states/EnemyState.h"

#include "engine/object/ContentFaults.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemyAction) {}
DESCRIBE(EnemyDecision) {}
DESCRIBE(EnemyReflexes) { FIELDS(transitions); }
DESCRIBE(EnemyState) { FIELDS(onStateEnter, actions, onStateExit, transitions, reflexes); }

namespace {

void Run(const List<Ref<EnemyAction>>& actions, EnemyBehaviour& enemy) {
  for (const Ref<EnemyAction>& action : actions) action->Act(enemy);
}

}  // namespace

bool EnemyTransition::Choose(EnemyBehaviour& enemy, bool holds) const {
  // Once holds is false, the remaining decisions are not asked.
  for (const Ref<EnemyDecision>& decision : decisions) holds = holds && decision->Decide(enemy);
  if (holds) Run(actions, enemy);
  const Ref<EnemyState> chosen = holds ? targetTrueState : targetFalseState;
  // Without a state for the outcome, chosen is null and the search goes on to the next transition,
  // although the actions may already have run.
  enemy.ChangeStateTo(chosen);
  return static_cast<bool>(chosen);
}

void EnemyState::Enter(EnemyBehaviour& enemy) const { Run(onStateEnter, enemy); }
void EnemyState::ManageAction(EnemyBehaviour& enemy) const { Run(actions, enemy); }
void EnemyState::Exit(EnemyBehaviour& enemy) const { Run(onStateExit, enemy); }

void EnemyState::CheckContent(ContentFaults& faults) const {
  // A false state is enough, because a "Die" that matches no signal fails the test and so leads
  // there.
  const bool canDie = Name() == "Dead" || AnyTransition([](const EnemyTransition& transition) {
                        return transition.signalObserved == "Die" || transition.targetFalseState;
                      });
  if (!canDie) faults.Add("nothing could kill an enemy in it: it has to answer the signal \"Die\"");
}

bool EnemyState::ManageTransitions(EnemyBehaviour& enemy) const {
  return AnyTransition([&](const EnemyTransition& transition) { return transition.ManageTransition(enemy); });
}

bool EnemyState::ManageTransitionsBySignal(EnemyBehaviour& enemy, const std::string& signal) const {
  return AnyTransition(
      [&](const EnemyTransition& transition) { return transition.ManageTransitionWithSignal(enemy, signal); });
}

}  // namespace gearlock
