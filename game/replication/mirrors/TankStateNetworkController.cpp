/*
 * Makes a battle tank's animator and pose on the clients follow the host's. In each late update
 * the view of this side is found, then the host samples it into replicated values and clients
 * apply them. Triggers and clip overrides are moments and not states, so they travel as remote
 * calls, hooked to the view's events on the host. Until Init has set the side, no view is found
 * and all of this is skipped.
 */
#include "game/replication/mirrors/TankStateNetworkController.h"

#include "engine/animation/Animator.h"
#include "engine/net/Describe.h"
#include "game/battle/view/TankView.h"

namespace gearlock {

DESCRIBE(TankStateNetworkController) {
  REPLICATED(isAlly, isSideKnown, isTargetActive, HostPosition, HostRotation, HostScale, CurrentAnimation, State);
  REMOTE(RpcSetTriggerAnim, Host, Clients);
  REMOTE(RpcSetOverrideAnimation, Host, Clients);
}

namespace {

using Flags = TankStateNetworkController::NetworkTankAnimatorState;

// Sample and Show both walk this table, so a new flag needs an entry here besides its field in the
// record. Blend is a float and is handled apart.
const std::pair<std::string, bool Flags::*> kTankFlags[] = {{"Destroyed", &Flags::Destroyed},
                                                            {"Dying", &Flags::Dying},
                                                            {"FrontCannonStandby", &Flags::FrontCannonStandby},
                                                            {"BackCannonStandby", &Flags::BackCannonStandby},
                                                            {"Walk", &Flags::Walk},
                                                            {"AimUp", &Flags::AimUp},
                                                            {"ChargeWalk", &Flags::ChargeWalk},
                                                            {"OverrideIdle", &Flags::OverrideIdle}};

template <class T>
void Write(Replicated<T>& shared, const T& value) {
  // A tank at rest leaves its replicated values untouched.
  if (!(*shared == value)) shared = value;
}

}  // namespace

void TankStateNetworkController::Init(bool isAlly_) {
  isAlly = isAlly_;
  // Without this, a side of false could not be told from a side that has not been set yet.
  isSideKnown = true;
}

Ref<TankView> TankStateNetworkController::Target() {
  if (TankView_Target || !*isSideKnown) return TankView_Target;
  TankView_Target = TankView::OfSide(isAlly);
  // The early return above keeps a found view from getting here again, so its events are hooked
  // once.
  if (TankView_Target && HasStateAuthority()) {
    TankView_Target->OnTrigger += {this, &Self::RpcSetTriggerAnim};
    TankView_Target->OnOverride += {this, &Self::RpcSetOverrideAnimation};
  }
  return TankView_Target;
}

void TankStateNetworkController::OnLateUpdate() {
  const Ref<TankView> view = IsSpawned() ? Target() : nullptr;
  if (!view) return;
  // Only the host decides this. A client goes on when the host's word is true and its own view has
  // an animator too.
  if (HasStateAuthority()) Write(isTargetActive, view->IsActiveAndEnabled() && view->TankAnimator());
  if (!*isTargetActive || !view->TankAnimator()) return;
  if (HasStateAuthority())
    Sample(*view);
  else
    Show(*view);
}

void TankStateNetworkController::Sample(TankView& view) {
  const Animator& animator = *view.TankAnimator();
  Flags flags{.Blend = animator.GetFloat("Blend")};
  for (const auto& [name, flag] : kTankFlags) flags.*flag = animator.GetBool(name);
  Write(State, flags);
  if (const std::string playing = animator.StateName(); playing != (*CurrentAnimation).Text())
    CurrentAnimation = playing;
  Write(HostPosition, view.Position());
  Write(HostRotation, view.GetObject().EulerAngles());
  Write(HostScale, view.GetObject().LocalScale());
}

void TankStateNetworkController::Show(TankView& view) {
  Animator& animator = *view.TankAnimator();
  // The host's Dying stays true over many frames; the view's own isTankDying keeps the animation
  // from being started in each of them.
  if ((*State).Dying && !view.isTankDying) view.TankDestroyedAnimation();
  animator.SetFloat("Blend", (*State).Blend);
  for (const auto& [name, flag] : kTankFlags) animator.SetBool(name, (*State).*flag);

  SceneObject& tank = view.GetObject();
  if (tank.Position() != *HostPosition) tank.SetPosition(*HostPosition);
  if (tank.EulerAngles() != *HostRotation) tank.SetEulerAngles(*HostRotation);
  if (tank.LocalScale() != *HostScale) tank.SetLocalScale(*HostScale);

  // Only when the host's changes: a clip that ends here a moment earlier must not begin again.
  if ((*CurrentAnimation).Text() == _followedAnimation) return;
  // Remembered even if nothing is played: when a trigger has already brought this animator into
  // the host's new state, the names match and the clip runs on undisturbed.
  _followedAnimation = (*CurrentAnimation).Text();
  const std::string playing = animator.StateName();
  if (!playing.empty() && !_followedAnimation.empty() && playing != _followedAnimation)
    animator.Play(_followedAnimation, 0);
}

void TankStateNetworkController::RpcSetTriggerAnim(std::string triggerName) {
  REMOTE_CALL(RpcSetTriggerAnim, triggerName);
  // A call may come before the first late update has bound the view, so it is looked up here as
  // well. Without a view the trigger is dropped.
  const Ref<TankView> view = Target();
  if (!view) return;
  if (triggerName == "GetDamaged")
    view->GetDamagedAnimation();
  else
    view->SetAnimationTrigger(triggerName);
}

void TankStateNetworkController::RpcSetOverrideAnimation(std::string state, std::string animationClip) {
  REMOTE_CALL(RpcSetOverrideAnimation, state, animationClip);
  if (const Ref<TankView> view = Target()) view->OverrideAnimation(state, animationClip);
}

}  // namespace gearlock
