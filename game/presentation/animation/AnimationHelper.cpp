/*
 * Routes named clip events to wired responses, channels, registered callbacks and effect orders,
 * and swaps clips through one set of overrides laid over the animator's controller. Loop and
 * one-time animations both go through `OverrideAnimation`, each with its own state name. The
 * overrides are made at the first swap and belong to this component.
 */
#include "game/presentation/animation/AnimationHelper.h"

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "game/core/events/GameEvent.h"
#include "game/core/util/GlobalFunction.h"
#include "game/presentation/effects/VFXSpawner.h"

namespace gearlock {

DESCRIBE(AnimationHelper) {
  FIELDS(_actions, _triggerEvents, _stateDefaultName, _stateOneTimeName);
  OPERATIONS(OnAnimationEvent, OnAnimationRaiseTrigger, AnimatorSpawnVFX, AnimatorKillVFX, DoLoopAnimation);
}

Ref<Animator> AnimationHelper::CurrentAnimator() const { return Find<Animator>(); }

void AnimationHelper::OnDestroyed() {
  // Made by OverrideAnimation for this component alone, so it must be released here.
  if (_overrides) AssetStore::Destroy(_overrides);
}

void AnimationHelper::OnAnimationEvent(std::string s) {
  const int action = _actions.FindIndex([&](const AnimationHelperAction& entry) { return entry.EventName == s; });
  if (action >= 0) _actions[action].Response();
  // Calls a copy of the chain, so a listener may set or unset callbacks while it runs. The wired
  // response has already run by then.
  Chain<void()> listeners = _eventRegistered.Get(s);
  listeners();
}

void AnimationHelper::OnAnimationRaiseTrigger(std::string s) {
  const int event = _triggerEvents.FindIndex([&](const AnimationHelperEvent& entry) { return entry.EventName == s; });
  if (event >= 0) RaiseIfSet(_triggerEvents[event].EventRaised);
}

void AnimationHelper::AnimatorSpawnVFX(std::string vfxResourcePath) {
  OrderEffect(VFXSpawnerDataType::spawn, std::move(vfxResourcePath));
}

void AnimationHelper::AnimatorKillVFX(std::string vfxResourcePath) {
  OrderEffect(VFXSpawnerDataType::killAll, std::move(vfxResourcePath));
}

void AnimationHelper::OrderEffect(VFXSpawnerDataType type, std::string path) {
  const auto order = Make<VFXSpawnerData>();
  order->SpawnDataType = type;
  order->VFXResourcePath = std::move(path);
  // Reuses the spawner beside this component and adds one only at the first order.
  const Ref<VFXSpawner> spawner = Find<VFXSpawner>() ? Find<VFXSpawner>() : GetObject().Add<VFXSpawner>();
  spawner->ExecuteSpawnerData(order);
}

void AnimationHelper::SetOnAnimationEvent(const std::string& eventName, Callback<void()> callback) {
  // Several callbacks may share a name; later ones join the chain instead of replacing it.
  if (!_eventRegistered.Contains(eventName)) _eventRegistered.Add(eventName, {});
  *_eventRegistered.Find(eventName) += std::move(callback);
}

void AnimationHelper::UnsetOnAnimationEvent(const std::string& eventName, const Callback<void()>& callback) {
  if (Chain<void()>* listeners = _eventRegistered.Find(eventName)) *listeners -= callback;
}

void AnimationHelper::OverrideAnimation(const std::string& state, Ref<AnimationClip> clip) {
  const Ref<Animator> animator = CurrentAnimator();
  // Without an animator or a controller there is nothing to lay overrides over, and the swap is
  // dropped.
  if (!animator || !animator->GetController()) return;
  // Later swaps change clips in the same overrides, so the controller is replaced once and earlier
  // swaps of other states remain.
  if (!_overrides) {
    _overrides = AnimationOverrides::Over(animator->GetController());
    animator->SetController(_overrides);
  }
  _overrides->SetClip(state, clip);
}

void AnimationHelper::DoOneTimeAnimation(Ref<AnimationClip> onetimeClip, Ref<AnimationClip> onFinishClip,
                                         Callback<void()> onComplete) {
  // The loop's clip is swapped before the trigger, so it is already in place when the one-time
  // state ends.
  if (onFinishClip) DoLoopAnimation(onFinishClip);
  OverrideAnimation(_stateOneTimeName, onetimeClip);
  if (const Ref<Animator> animator = CurrentAnimator()) {
    animator->SetTrigger("action");
    animator->AdvanceBy(0);
  }
  // The callback waits for the clip's length and not for the animator, so it is scheduled even
  // when there is none. Without a clip the wait is 0.
  if (onComplete)
    GlobalFunction::StartCoroutineWaitASecond(std::move(onComplete), onetimeClip ? onetimeClip->Length() : 0);
}

}  // namespace gearlock
