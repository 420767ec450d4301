/*
 * Changes a projectile's picture: trail, scale, rotation, sprite and draw order. Each Act writes
 * straight to the projectile or to its sprite's object and keeps nothing in the action between
 * calls. Scale and sprite animations are computed afresh from elapsedTimeOnState, while the spin
 * builds on the current angle.
 */
#include "game/battle/flight/actions/LookActions.h"

#include "engine/render/SpriteRenderer.h"
#include "game/battle/flight/TankProjectileMidAirView.h"

namespace gearlock {

DESCRIBE(TPAAddTrail) {
  FIELDS(trailAdded, isRemoving);
  // Required for removal too, since Act then reads its name.
  REQUIRED(trailAdded);
}
DESCRIBE(TPAScaleAnimation) { FIELDS(animationDuration, xCurve, yCurve); }
DESCRIBE(TPASpinVisual) { FIELDS(spinSpeed); }
DESCRIBE(TPAVisualChange) { FIELDS(number, isAnimateAllFrame, isAnimateRange, firstFrame, lastFrame, animationSpeed); }
DESCRIBE(TPAVisualDrawOrder) { FIELDS(number); }

void TPAAddTrail::Act(Ref<TankProjectileMidAirView> projectile) {
  if (isRemoving)
    projectile->RemoveTrail(trailAdded->Name());
  else
    projectile->AddTrail(trailAdded);
}

void TPAScaleAnimation::Act(Ref<TankProjectileMidAirView> projectile) {
  const float time = Repeat(projectile->elapsedTimeOnState, animationDuration);
  projectile->spriteRenderer()->GetObject().SetLocalScale({xCurve.Evaluate(time), yCurve.Evaluate(time), 1});
}

void TPASpinVisual::Act(Ref<TankProjectileMidAirView> projectile) {
  SceneObject& picture = projectile->spriteRenderer()->GetObject();
  // At 90 degrees a second, a time factor of 1 and a frame of 0.02 seconds, z falls by 1.8.
  const float turn = projectile->SideTimeFactor() * spinSpeed * Time::Delta();
  picture.SetLocalEulerAngles({0, 0, picture.LocalEulerAngles().z - turn});
}

void TPAVisualChange::Act(Ref<TankProjectileMidAirView> projectile) {
  const List<std::string>& sprites = projectile->data->currentData->ExtraMidAirSpriteName;
  if (sprites.IsEmpty()) return;
  // With 4 sprites, speed 1 and 0.6 seconds in the state, this is floor(2.4) = 2.
  const int frame = FloorToInt(projectile->elapsedTimeOnState * animationSpeed * static_cast<float>(sprites.Count()));
  int index = number;
  // All frames win if both flags are set. A range from 1 to 2 at frame 3 gives 1 + 3 % 2 = 2, and
  // the max keeps that divisor at 1 or more.
  if (isAnimateAllFrame)
    index = frame % sprites.Count();
  else if (isAnimateRange)
    index = firstFrame + frame % (std::max(lastFrame, firstFrame) - firstFrame + 1);
  // An index past the end leaves the current sprite in place.
  if (index < sprites.Count()) projectile->SetSprite(sprites[index]);
}

void TPAVisualChange::CheckContent(ContentFaults& faults) const {
  if (isAnimateAllFrame && isAnimateRange) faults.Add("it animates either all frames or a range");
}

void TPAVisualDrawOrder::Act(Ref<TankProjectileMidAirView> projectile) { projectile->SetSpriteDrawOrder(number); }

}  // namespace gearlock
