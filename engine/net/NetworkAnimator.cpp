#include "engine/net/NetworkAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/animation/MachinePlan.h"
#include "engine/net/Describe.h"

namespace engine {

DESCRIBE(NetworkAnimator) {
  FIELDS(animator);
  OPERATIONS(SetTrigger);
  REMOTE(RPC_SetParameters, Anyone, Everyone);
  REMOTE(RPC_SetTrigger, Anyone, Everyone);
  REMOTE(RPC_RequestParameters, Anyone, Everyone);
}

namespace {

constexpr int kNumbersInACall = 100;
constexpr float kStepsInOne = 256;  // whole steps take half the bytes of a float, and a tremor below one takes none

int StepsOf(float value) {
  constexpr float kLargest = 1e6f;
  return std::abs(value) < kLargest ? static_cast<int>(std::lround(value * kStepsInOne)) : 0;
}

const MachinePlan* PlanOf(const Ref<Animator>& animator) {
  const Ref<AnimationController> controller = animator ? animator->GetController() : Ref<AnimationController>();
  return controller && controller->Machine() ? &controller->Machine()->Plan() : nullptr;
}

}  // namespace

bool NetworkAnimator::Leads() const {
  return !IsSpawned() || (InputAuthority() ? HasInputAuthority() : HasStateAuthority());
}

void NetworkAnimator::SetAnimator(Ref<Animator> value) {
  if (animator != value) _hasAsked = false;
  animator = value;
}

void NetworkAnimator::SetTrigger(const std::string& name) {
  if (!animator || !Leads()) return;
  animator->SetTrigger(name);
  if (!IsSpawned()) return;
  SendParameters();  // a transition may ask for the trigger and a parameter together
  RPC_SetTrigger(name);
}

void NetworkAnimator::OnNetworkTick() {
  if (Leads()) {
    _hasAsked = false;  // what it has just said may come too late, once another leads
    return SendParameters();
  }
  // Off, it has forgotten them.
  const bool isOn = animator && animator->GetObject().IsActiveInHierarchy();
  if (!std::exchange(_hasAsked, isOn) && isOn) RPC_RequestParameters();
}

void NetworkAnimator::RPC_RequestParameters() {
  REMOTE_CALL(RPC_RequestParameters);
  if (Leads()) _isAsked = true;
}

void NetworkAnimator::SendParameters() {
  const bool isAsked = std::exchange(_isAsked, false);
  const MachinePlan* plan = PlanOf(animator);
  if (plan == nullptr) return;
  List<int> placesAndSteps;
  for (const auto& [name, place] : plan->places) {
    const AnimationParameter& parameter = plan->parameters[static_cast<size_t>(place)];
    const int steps = StepsOf(animator->GetFloat(name)), first = StepsOf(parameter.value);
    if (parameter.kind == ParameterKind::Trigger || (!isAsked && steps == _known.Get(place, first))) continue;
    _known.Set(place, steps);
    placesAndSteps.AddRange(List<int>{place, steps});
    if (placesAndSteps.Count() >= kNumbersInACall) RPC_SetParameters(std::exchange(placesAndSteps, {}));
  }
  if (!placesAndSteps.IsEmpty()) RPC_SetParameters(placesAndSteps);
}

bool NetworkAnimator::FollowsSender() const {
  return animator && !Leads() &&
         RemoteSender() == (InputAuthority() ? InputAuthority() : PlayerRef{PlayerRef::kHostId});
}

void NetworkAnimator::RPC_SetParameters(List<int> placesAndSteps) {
  REMOTE_CALL(RPC_SetParameters, placesAndSteps);
  const MachinePlan* plan = PlanOf(animator);
  if (plan == nullptr || !FollowsSender()) return;
  for (const auto& [name, place] : plan->places)
    for (int i = 0; i + 1 < placesAndSteps.Count(); i += 2) {
      if (placesAndSteps[i] != place) continue;
      animator->SetFloat(name, static_cast<float>(placesAndSteps[i + 1]) / kStepsInOne);
      _known.Set(place, placesAndSteps[i + 1]);
    }
}

void NetworkAnimator::RPC_SetTrigger(std::string name) {
  REMOTE_CALL(RPC_SetTrigger, name);
  if (FollowsSender() && animator->FindParameter(name) == ParameterKind::Trigger) animator->SetTrigger(name);
}

}  // namespace engine
