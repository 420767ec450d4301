/*
 * Sets up the animator beside it on enabling, and passes triggers, shakes and speed changes on.
 * The speed follows the effectors through a callback that OnStart registers. Without an animator,
 * the calls meant for it do nothing.
 */
#include "game/battle/effects/AnimatorAssistanceScript.h"

#include "engine/animation/Animator.h"
#include "game/battle/effects/SpecialEffects.h"

namespace gearlock {

DESCRIBE(AnimatorAssistanceScript) {
  FIELDS(isRandomInitialTiming, boolInitialAnimatorValue);
  OPERATIONS(ClearAnimationSpeedEffector, ScreenShake, SetTrigger);
}

void AnimatorAssistanceScript::OnEnabled() {
  const Ref<Animator> animator = Find<Animator>();
  if (!animator) return;
  for (const auto& flag : boolInitialAnimatorValue) animator->SetBool(flag.variableName, flag.value);
  // Comes after the flags, so that the skipped time is played with them set.
  if (isRandomInitialTiming) animator->AdvanceBy(Random::Current().Range(0.0f, 100.0f));
}

void AnimatorAssistanceScript::ApplySpeed(const PairEffectorManager::Effectors& effectors) {
  // The effectors are applied to 1 and not to the present speed, so repeated changes don't pile
  // up.
  if (const Ref<Animator> animator = Find<Animator>()) animator->SetSpeed(ApplyEffectors(1, effectors));
}

void AnimatorAssistanceScript::ScreenShake(float trauma) { SpecialEffects::ScreenShake(trauma); }

void AnimatorAssistanceScript::SetTrigger(std::string triggerName) {
  if (const Ref<Animator> animator = Find<Animator>()) animator->SetTrigger(triggerName);
}

}  // namespace gearlock
