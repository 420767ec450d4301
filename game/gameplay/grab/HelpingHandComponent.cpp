#include "game/gameplay/grab/HelpingHandComponent.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/scene/Activity.h"

namespace gearlock {

DESCRIBE(HelpingHandComponent) {
  FIELDS(type, isTimed);
  OPERATIONS(TimedActivation);
}

void HelpingHandComponent::TimedActivation(float delay) {
  _reaching.Stop();
  _reaching = StartRoutine(ReachOut(delay));
}

Routine HelpingHandComponent::ReachOut(float seconds) {
  Activity reach(*this);
  reach.Set(this, &Self::isTimed, true);
  co_await Seconds(seconds);
}

void HelpingHandComponent::ForceTossExternally(Ref<IHelpinghandable> target) { onHelpingHand(target, Position().y); }

void HelpingHandComponent::OnTriggerEntered(Collider& other) {
  const Ref<IHelpinghandable> target = other.Find<IHelpinghandable>();
  if (!target) return;
  if (target->IsHelpinghandableNow(this))
    ForceTossExternally(target);
  else
    _waiting.Add(target);
}

void HelpingHandComponent::OnUpdate() {
  for (const Ref<IHelpinghandable>& target : List(_waiting)) {
    if (target && (!_waiting.Contains(target) || !target->IsHelpinghandableNow(this))) continue;
    _waiting.RemoveWhere([&](const Ref<IHelpinghandable>& each) { return each == target; });
    if (target) ForceTossExternally(target);
  }
}

void HelpingHandComponent::OnTriggerLeft(Collider& other) { _waiting.Remove(other.Find<IHelpinghandable>()); }

}  // namespace gearlock
