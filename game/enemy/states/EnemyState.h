#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;
class EnemyState;

/// One step that an enemy takes. Many states and enemies share it, so it keeps nothing about them.
class EnemyAction : public DataAsset {
  ENGINE_CLASS(EnemyAction, DataAsset)

 public:
  virtual void Act(EnemyBehaviour& enemy) = 0;
};

class EnemyDecision : public DataAsset {
  ENGINE_CLASS(EnemyDecision, DataAsset)

 public:
  virtual bool Decide(EnemyBehaviour& enemy) = 0;
};

/// Tested on its signal and all its decisions, and every frame on its decisions alone if it has any.
/// With a false state it leads there whenever a test fails, also on every other signal.
struct EnemyTransition {
  std::string name, signalObserved;
  List<Ref<EnemyDecision>> decisions;
  List<Ref<EnemyAction>> actions;  // run when the test holds
  Ref<EnemyState> targetTrueState, targetFalseState;
  ENGINE_STRUCT(EnemyTransition, name, signalObserved, decisions, actions, targetTrueState, targetFalseState)

  // True when a state was chosen, even the present one.
  bool ManageTransition(EnemyBehaviour& enemy) const { return Choose(enemy, !decisions.IsEmpty()); }
  bool ManageTransitionWithSignal(EnemyBehaviour& enemy, const std::string& signal) const {
    return Choose(enemy, signal == signalObserved);
  }

 private:
  bool Choose(EnemyBehaviour& enemy, bool holds) const;
};

/// What many states answer alike, such as a blow, a throw and death.
class EnemyReflexes : public DataAsset {
  ENGINE_CLASS(EnemyReflexes, DataAsset)

 public:
  List<EnemyTransition> transitions;
};

/// A state of an enemy. Its name picks the enemy's hooks. Of its transitions, and then its reflexes, the first that
/// chooses a state wins.
class EnemyState : public DataAsset {
  ENGINE_CLASS(EnemyState, DataAsset)

 public:
  void Enter(EnemyBehaviour& enemy) const;
  void ManageAction(EnemyBehaviour& enemy) const;
  void Exit(EnemyBehaviour& enemy) const;
  bool ManageTransitions(EnemyBehaviour& enemy) const;
  bool ManageTransitionsBySignal(EnemyBehaviour& enemy, const std::string& signal) const;

 private:
  void CheckContent(ContentFaults& faults) const override;
  template <class Test>
  bool AnyTransition(Test test) const {
    return transitions.Any(test) || (reflexes && reflexes->transitions.Any(test));
  }

  List<Ref<EnemyAction>> onStateEnter, actions, onStateExit;
  List<EnemyTransition> transitions;
  Ref<EnemyReflexes> reflexes;
};

}  // namespace gearlock
