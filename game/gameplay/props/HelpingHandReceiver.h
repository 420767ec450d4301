#pragma once
#include "game/gameplay/grab/HelpingHandComponent.h"

namespace engine {
class Animator;
}

namespace gearlock {

/// Lets helping hands toss its object while it is enabled.
class HelpingHandReceiver : public Component, public IHelpinghandable {
  ENGINE_CLASS(HelpingHandReceiver, Component)

 public:
  bool IsHelpinghandableNow(Ref<HelpingHandComponent>) override { return IsEnabled(); }
  bool TossedUpward() override;
  void GetCarried(Ref<SceneObject> targetPosition);
};

/// Sets an animator's triggers whenever a helping hand tosses something.
class HelpingHandAnimationTrigger : public Component {
  ENGINE_CLASS(HelpingHandAnimationTrigger, Component)

 private:
  void OnStart() override;

  Ref<HelpingHandComponent> _helpComp;
  Ref<Animator> _animator;
  List<std::string> _triggers;
};

}  // namespace gearlock
