#include "engine/net/NetworkAnimator.h"

#include "engine/animation/Animator.h"
#include "engine/animation/MachinePlan.h"
#include "engine/net/Describe.h"

namespace engine {

DESCRIBE(NetworkAnimator) {
  FIELDS(animator);
  OPERATIONS(SetTrigger);
  REMOTE(RPC_SetParameter, Anyone, Everyone);
  REMOTE(RPC_RequestParameters, Anyone, Everyone);
}

namespace {
constexpr int kHostId = 1;
}

bool NetworkAnimator::Leads() const {
  return !IsSpawned() || (InputAuthority() ? HasInputAuthority() : HasStateAuthority());
}

void NetworkAnimator::SetTrigger(const std::string& name) {
  if (!animator || !Leads()) return;
  animator->SetTrigger(name);
  if (!IsSpawned()) return;
  SendParameters();  // a transition may ask for the trigger and a parameter together
  RPC_SetParameter(name, 1);
}

void NetworkAnimator::OnNetworkTick() {
  if (Leads()) return SendParameters();
  _sent.Clear();
  if (animator && !std::exchange(_hasAsked, true)) RPC_RequestParameters();
}

void NetworkAnimator::RPC_RequestParameters() {
  REMOTE_CALL(RPC_RequestParameters);
  if (Leads()) _isAsked = true;
}

void NetworkAnimator::SendParameters() {
  const bool isAsked = std::exchange(_isAsked, false);
  const Ref<AnimationController> controller = animator ? animator->GetController() : Ref<AnimationController>();
  if (!controller || !controller->Machine()) return;
  const MachinePlan& plan = controller->Machine()->Plan();
  for (const auto& [name, place] : plan.places) {
    const AnimationParameter& parameter = plan.parameters[static_cast<size_t>(place)];
    const float value = animator->GetFloat(name);
    const bool isNews = value != _sent.Get(name, parameter.value) || (isAsked && value != parameter.value);
    if (parameter.kind == ParameterKind::Trigger || !isNews) continue;
    _sent.Set(name, value);
    RPC_SetParameter(name, value);
  }
}

void NetworkAnimator::RPC_SetParameter(std::string name, float value) {
  REMOTE_CALL(RPC_SetParameter, name, value);
  const PlayerRef leader = InputAuthority() ? InputAuthority() : PlayerRef{kHostId};
  if (Leads() || RemoteSender() != leader || !std::isfinite(value)) return;
  if (animator && animator->HasParameter(name)) animator->SetFloat(name, value);
}

}  // namespace engine
