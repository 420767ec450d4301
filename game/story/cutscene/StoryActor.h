#pragma once
#include "game/character/control/IAnimatable.h"
#include "game/core/Core.h"
#include "game/story/IConversationActor.h"

namespace engine {
class AnimationOverrides;
class Animator;
}  // namespace engine

namespace gearlock {

/// A hero's picture that only cutscenes move. Where a player is that hero, their own character takes the part.
class StoryActor : public Component, public IAnimatable, public IConversationActor {
  ENGINE_CLASS(StoryActor, Component)

 public:
  void SetAnimatorBool(const std::string& name, bool value) override;
  void OverrideAnimatorClip(const std::string& slot, Ref<AnimationClip> clip) override;
  std::string GetID() override { return ID; }
  Ref<SceneObject> GetTransform() override { return &GetObject(); }

 private:
  void OnWake() override;
  void OnDestroyed() override;
  Routine Punch();

  std::string ID;
  Ref<Animator> _animator;  // the first one below it
  Ref<AnimationOverrides> _overrides;
};

}  // namespace gearlock
