#pragma once
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/scene/System.h"

namespace engine {

/// Moves all animators of a running game, then hands out what their clips and states have to say.
class AnimationSystem : public System {
  ENGINE_SYSTEM(AnimationSystem)

 public:
  void Animate() override;

  static AnimationSystem& Current();
  void Add(Animator& animator) { _playing.push_back(&animator); }
  /// Notices when the object of a disabled animator becomes inactive, which resets it.
  void Watch(Animator& animator) { _frozen.push_back(&animator); }

 private:
  std::vector<Ref<Animator>> _playing, _frozen;
};

}  // namespace engine
