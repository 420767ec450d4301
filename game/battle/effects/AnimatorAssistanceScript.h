#pragma once
#include "game/core/util/StackableEffector.h"

namespace gearlock {

struct AnimatorAssistanceBoolInitialValue {
  std::string variableName;
  bool value = false;
  ENGINE_STRUCT(AnimatorAssistanceBoolInitialValue, variableName, value)
};

/// Beside an animator: sets its first flags, puts it out of step with its copies, and scales its speed.
class AnimatorAssistanceScript : public Component {
  ENGINE_CLASS(AnimatorAssistanceScript, Component)

 public:
  void AddAnimationSpeedEffector(PairEffectorManager::Effector effector) { _speed.AddEffector(effector); }
  void RemoveAnimationSpeedEffector(PairEffectorManager::Effector effector) { _speed.RemoveEffector(effector); }
  void ClearAnimationSpeedEffector() { _speed.ClearEffector(); }
  void ScreenShake(float trauma);
  void SetTrigger(std::string triggerName);

 private:
  void OnEnabled() override;
  void OnStart() override { _speed.SetOnEffectorChange({this, &Self::ApplySpeed}); }
  void ApplySpeed(const PairEffectorManager::Effectors& effectors);

  bool isRandomInitialTiming = false;
  List<AnimatorAssistanceBoolInitialValue> boolInitialAnimatorValue;

  PairEffectorManager _speed;
};

}  // namespace gearlock
