#include "game/character/control/ActionController.h"

#include "engine/animation/AnimationClip.h"
#include "engine/navigation/NavMeshAgent.h"
#include "engine/object/Describe.h"
#include "engine/scene/Activity.h"
#include "game/character/control/IAnimatable.h"

namespace gearlock {

DESCRIBE(ActionController) {
  FIELDS(_externalActions, autoMoveSpeed);
  OPERATIONS(SetRotationLock, SetMovementSpeed, ResetCustomAnimation, InterruptCommand);
}

void ActionController::SetExternalAction(CharacterExternalAction action, Action call) {
  if (_externalActions.Contains(action)) extActionCalls.Set(action, std::move(call));
}

void ActionController::CommandExternalAction(CharacterExternalAction action, Callback<void()> onComplete) {
  if (const Action call = extActionCalls.Get(action)) StartRoutine(Perform(call(), std::move(onComplete)));
}

Routine ActionController::Perform(Routine action, Callback<void()> onComplete) {
  co_await action;
  onComplete();
}

void ActionController::CommandCustomAnimation(CutsceneAnimationType animType, Ref<AnimationClip> clip,
                                              Callback<void()> onComplete) {
  const Ref<IAnimatable> figure = Find<IAnimatable>();
  if (figure && clip && animType == CutsceneAnimationType::oneShot) {
    figure->OverrideAnimatorClip("c_cs_action", clip);
    StartRoutine(Perform(PlayOnce(clip->Length()), std::move(onComplete)));
    return;
  }
  if (figure && animType == CutsceneAnimationType::loopStart) {
    figure->OverrideAnimatorClip("c_cs_action_loop", clip);
    SetAnimatorBool("csActionLoop", true);
  }
  if (animType == CutsceneAnimationType::loopEnd) SetAnimatorBool("csActionLoop", false);
  onComplete();
}

Routine ActionController::PlayOnce(float seconds) {
  Activity act(*this);
  SetAnimatorBool("csAction", true);
  act.AtEnd({this, [this] { SetAnimatorBool("csAction", false); }});
  co_await Seconds(seconds);
}

void ActionController::ResetCustomAnimation() {
  SetAnimatorBool("csActionLoop", false);
  SetAnimatorBool("csAction", false);
}

void ActionController::SetAnimatorBool(const std::string& name, bool value) const {
  if (const Ref<IAnimatable> figure = Find<IAnimatable>()) figure->SetAnimatorBool(name, value);
}

Routine ActionController::SetDurationBasedSpeed(float duration) {
  while (CanWalk() && Agent()->IsPathPending()) co_await NextFrame();
  if (CanWalk() && duration > 0 && Agent()->RemainingDistance() > 0)
    Agent()->SetSpeed(Agent()->RemainingDistance() / duration * autoSpeedModifier);
}

Ref<NavMeshAgent> ActionController::Agent() const { return Find<NavMeshAgent>(); }

bool ActionController::CanWalk() const {
  const Ref<NavMeshAgent> agent = Agent();
  return agent && agent->IsEnabled() && agent->IsOnNavMesh();
}

bool ActionController::HasArrived() const { return CanWalk() && Agent()->HasArrived(); }

void ActionController::SetSpeedModifier(float speedMod) {
  autoSpeedModifier = speedMod;
  if (const Ref<NavMeshAgent> agent = Agent()) agent->SetSpeed(autoMoveSpeed * speedMod);
}

}  // namespace gearlock
