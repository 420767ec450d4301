#pragma once
#include "game/gameplay/grab/GrabableComponent.h"

namespace gearlock {

class IHelpinghandable;

/// An item that carries a helping hand, and squashes when that tosses something.
class ItemGrabableHelpingHand : public GrabableComponent {
  ENGINE_CLASS(ItemGrabableHelpingHand, GrabableComponent)

 private:
  void OnWake() override;
  void OnUpdate() override;
  bool Toss(Ref<IHelpinghandable> target, float height);
  Routine LetPass(Ref<Collider> own, Ref<Collider> other);

  Ref<HelpingHandComponent> helpingHand;
  bool isStatic = false;  // the hand is off while the item flies
  Ref<SceneObject> visual;
};

}  // namespace gearlock
