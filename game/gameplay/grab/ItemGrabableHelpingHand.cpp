#include "game/gameplay/grab/ItemGrabableHelpingHand.h"

#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Activity.h"
#include "engine/tween/Tween.h"
#include "game/gameplay/grab/HelpingHandComponent.h"
#include "game/session/Role.h"

namespace gearlock {

DESCRIBE(ItemGrabableHelpingHand) {
  FIELDS(helpingHand, isStatic);
  REQUIRED(helpingHand);
}

void ItemGrabableHelpingHand::OnWake() {
  GrabableComponent::OnWake();
  if (const Ref<MeshRenderer> mesh = FindBelow<MeshRenderer>()) visual = &mesh->GetObject();
  helpingHand->onHelpingHand = {{this, &Self::Toss}};
}

void ItemGrabableHelpingHand::OnUpdate() {
  GrabableComponent::OnUpdate();
  helpingHand->SetActive(!isStatic || !airborne());
}

bool ItemGrabableHelpingHand::Toss(Ref<IHelpinghandable> target, float) {
  if (Role::IsHostOrOffline()) target->TossedUpward();
  if (visual) {
    visual->SetLocalScale({1, 0.5f, 1});
    Tween::ScaleY(visual, 1, 0.5f).SetEase(Ease::OutBack);
  }
  const Ref<Component> tossed = target.As<Component>();
  const Ref<Collider> own = Find<Collider>(), other = tossed ? tossed->Find<Collider>() : nullptr;
  if (own && other) StartRoutine(LetPass(own, other));
  return true;
}

Routine ItemGrabableHelpingHand::LetPass(Ref<Collider> own, Ref<Collider> other) {
  constexpr float ignoreCollisionDuration = 0.5f;
  Activity passage(*this);
  Physics::IgnoreCollision(own, other);
  passage.AtEnd([own, other] {
    if (own && other) Physics::IgnoreCollision(own, other, false);
  });
  co_await Seconds(ignoreCollisionDuration);
}

}  // namespace gearlock
