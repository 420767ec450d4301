#pragma once
#include "game/gameplay/grab/InteractibleDetector.h"

namespace gearlock {

/// A pop-up that hovers over something interactible for as long as its detector has that in reach.
class InteractionNotification : public Component {
  ENGINE_CLASS(InteractionNotification, Component)

 public:
  void Init(Ref<InteractibleDetector> by, Ref<IInteractible> found, Ref<SceneObject> place);

 private:
  void OnLateUpdate() override;
  bool Applies() const;

  Ref<InteractibleDetector> detector;
  Ref<IInteractible> interactible;
  Ref<SceneObject> interactiblePosition;
};

}  // namespace gearlock
