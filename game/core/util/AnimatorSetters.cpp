/*
 * Writes one animator parameter per behaviour, with names and values taken from the described
 * fields. Leaving the state undoes nothing here, so a bool or integer stays until something else
 * sets it.
 */
#include "game/core/util/AnimatorSetters.h"

#include "engine/animation/Animator.h"

namespace gearlock {

DESCRIBE(AnimatorSetBool) { FIELDS(Variable, Value); }
DESCRIBE(AnimatorSetInt) { FIELDS(Variable, Value); }
DESCRIBE(AnimatorSetTrigger) { FIELDS(TriggerName); }

void AnimatorSetBool::OnStateEntered(Animator& animator) { animator.SetBool(Variable, Value); }
void AnimatorSetInt::OnStateEntered(Animator& animator) { animator.SetInteger(Variable, Value); }
void AnimatorSetTrigger::OnStateEntered(Animator& animator) { animator.SetTrigger(TriggerName); }

}  // namespace gearlock
