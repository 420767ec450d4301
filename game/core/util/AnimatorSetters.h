#pragma once
#include "engine/animation/AnimationMachine.h"
#include "game/core/Core.h"

namespace gearlock {

// For states of animation machines: each writes a parameter when its state is entered.

class AnimatorSetBool : public StateBehaviour {
  ENGINE_CLASS(AnimatorSetBool, StateBehaviour)

 public:
  void OnStateEntered(Animator& animator) override;

  std::string Variable;
  bool Value = false;
};

class AnimatorSetInt : public StateBehaviour {
  ENGINE_CLASS(AnimatorSetInt, StateBehaviour)

 public:
  void OnStateEntered(Animator& animator) override;

  std::string Variable;
  int Value = 0;
};

class AnimatorSetTrigger : public StateBehaviour {
  ENGINE_CLASS(AnimatorSetTrigger, StateBehaviour)

 public:
  void OnStateEntered(Animator& animator) override;

  std::string TriggerName;
};

}  // namespace gearlock
