#pragma once
#include "game/core/Core.h"
#include "game/presentation/effects/VFXSpawnerData.h"

namespace engine {
class AnimationClip;
class AnimationOverrides;
class Animator;
}  // namespace engine

namespace gearlock {

class GameEvent;

struct AnimationHelperAction {
  std::string EventName;
  WiredEvent<> Response;
  ENGINE_STRUCT(AnimationHelperAction, EventName, Response)
};

struct AnimationHelperEvent {
  std::string EventName;
  Ref<GameEvent> EventRaised;
  ENGINE_STRUCT(AnimationHelperEvent, EventName, EventRaised)
};

/// Beside an animator: hands the events of its clips to the game, and swaps its clips.
class AnimationHelper : public Component {
  ENGINE_CLASS(AnimationHelper, Component)

 public:
  Ref<Animator> CurrentAnimator() const;

  // Clips call these.
  void OnAnimationEvent(std::string s);
  void OnAnimationRaiseTrigger(std::string s);
  void AnimatorSpawnVFX(std::string vfxResourcePath);
  void AnimatorKillVFX(std::string vfxResourcePath);

  void SetOnAnimationEvent(const std::string& eventName, Callback<void()> callback);
  void UnsetOnAnimationEvent(const std::string& eventName, const Callback<void()>& callback);

  /// No clip brings the state's own back.
  void OverrideAnimation(const std::string& state, Ref<AnimationClip> clip);
  void DoLoopAnimation(Ref<AnimationClip> loopClip) { OverrideAnimation(_stateDefaultName, loopClip); }
  /// Without `onFinishClip` the loop stays what it was.
  void DoOneTimeAnimation(Ref<AnimationClip> onetimeClip, Ref<AnimationClip> onFinishClip = {},
                          Callback<void()> onComplete = {});

 private:
  void OnDestroyed() override;
  void OrderEffect(VFXSpawnerDataType type, std::string path);

  List<AnimationHelperAction> _actions;
  List<AnimationHelperEvent> _triggerEvents;
  std::string _stateDefaultName, _stateOneTimeName;  // the states whose clips are swapped

  Map<std::string, Chain<void()>> _eventRegistered;
  Ref<AnimationOverrides> _overrides;
};

}  // namespace gearlock
