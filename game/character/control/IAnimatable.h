#pragma once
#include <string>

#include "engine/object/Ref.h"

namespace engine {
class AnimationClip;
}

namespace gearlock {

/// A character that plays clips which others hand to it.
class IAnimatable {
 public:
  virtual ~IAnimatable() = default;
  virtual void SetAnimatorBool(const std::string& name, bool value) = 0;
  virtual void OverrideAnimatorClip(const std::string& slot, engine::Ref<engine::AnimationClip> clip) = 0;
};

}  // namespace gearlock
