#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// On the root of a template that shows something which only the host has: a rock, an icicle, a warning sign.
/// Each client gets a copy that follows it. The template must hold nothing that hurts.
class MirroredLook : public Component {
  ENGINE_CLASS(MirroredLook, Component)

 private:
  void OnWake() override;
  void CheckContent(ContentFaults& faults) const override;

  std::string _template;  // its own path
};

/// On a part of an enemy that its species shows, hides, moves or scales. The enemy's mirror repeats that.
class MirroredPart : public Component {
  ENGINE_CLASS(MirroredPart, Component)
};

}  // namespace gearlock
