#pragma once
#include "game/core/Core.h"

namespace gearlock {

/// A player's marker, bobbing over the item that the character could grab.
class GrabableIndicator : public Component {
  ENGINE_CLASS(GrabableIndicator, Component)

 public:
  /// What to move over the item.
  Ref<SceneObject> WorldParent() const { return worldParent; }

 private:
  void OnWake() override;
  void OnStart() override;

  Ref<SceneObject> worldParent;
};

}  // namespace gearlock
