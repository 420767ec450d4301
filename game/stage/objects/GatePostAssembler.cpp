/*
 * Switches a post's collider and nav obstacle at once, while its visual slides for 0.2 seconds and
 * is deactivated only after it has sunk.
 */
#include "game/stage/objects/GatePostAssembler.h"

#include "engine/navigation/NavMeshObstacle.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "game/battle/effects/SpecialEffects.h"

namespace gearlock {

DESCRIBE(GatePostAssembler) {
  FIELDS(coll, visualMove, onLocalPos, offLocalPos);
  REQUIRED(coll, visualMove);
  OPERATIONS(SetVisibility);
}

void GatePostAssembler::SetVisibility(bool isVisible) {
  coll->SetEnabled(isVisible);
  if (const auto obstacle = coll->Find<NavMeshObstacle>()) obstacle->SetEnabled(isVisible);
  // The earlier tween goes first, so that a sink cut short can't pull against the new move or hide
  // a post that is rising again.
  moveTween.Kill();
  visualMove->SetActive(true);
  moveTween = Tween::LocalPosition(visualMove, isVisible ? onLocalPos : offLocalPos, 0.2f).SetEase(Ease::OutExpo);
  // Beside the hull a sunken post would be seen below the floor.
  if (!isVisible) moveTween.OnEnd({this, [this] { visualMove->SetActive(false); }});
  if (isVisible)
    SpecialEffects::Pulse(Position(), 1.5f);
  else
    SpecialEffects::JumpPoof(Position(), 2);
}

}  // namespace gearlock
