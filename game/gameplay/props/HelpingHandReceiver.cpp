/*
 * Connects an object to helping hands at both ends: the receiver turns a toss or a carry into
 * flight through AirborneComponent, and the animation trigger listens to a hand and plays its
 * animator's triggers.
 */
#include "game/gameplay/props/HelpingHandReceiver.h"

#include "engine/animation/Animator.h"
#include "game/gameplay/grab/AirborneComponent.h"

namespace gearlock {

DESCRIBE(HelpingHandReceiver) {}

bool HelpingHandReceiver::TossedUpward() {
  AirborneComponent::ApplyToss(&GetObject());
  return true;
}

void HelpingHandReceiver::GetCarried(Ref<SceneObject> targetPosition) {
  AirborneComponent::ApplyBounceToTransform(&GetObject(), targetPosition);
}

DESCRIBE(HelpingHandAnimationTrigger) {
  FIELDS(_helpComp, _animator, _triggers);
  REQUIRED(_helpComp, _animator);
}

// The hand may toss anything; neither the item nor the number matters here.
void HelpingHandAnimationTrigger::OnStart() {
  _helpComp->onHelpingHand += {this, [this](Ref<IHelpinghandable>, float) {
                                 for (const std::string& trigger : _triggers) _animator->SetTrigger(trigger);
                                 return true;
                               }};
}

}  // namespace gearlock
