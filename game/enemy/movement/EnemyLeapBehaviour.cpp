/*
 * Carries an enemy or another object along an arc by setting its position each frame, rising to a
 * peak in the first half and falling in the second. An origin's agent is off until the flight
 * activity ends.
 */
#include "game/enemy/movement/EnemyLeapBehaviour.h"

#include "engine/tween/Ease.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemyLeapBehaviour) { FIELDS(leapDuration, maxHeight); }

// Frame by frame and not by tweens, which would carry the leaper on after a hit has ended the routine.
Routine EnemyLeapBehaviour::LeapTo(Vector3 target, Ref<EnemyBehaviour> origin, Ref<SceneObject> leapingTransform) {
  if (!leapingTransform && origin) leapingTransform = origin->GetTransform();
  if (!leapingTransform) co_return;
  Activity flight(*this);
  if (origin) origin->movement->TakeOff(flight);

  const Vector3 start = leapingTransform->Position();
  // From height 0 to height 2 with maxHeight 5, the peak is 5 + 1 = 6.
  const float peak = maxHeight + (start.y + target.y) / 2;
  bool isFalling = false;
  for (float time = 0; time < leapDuration && leapingTransform; time += Time::Delta()) {
    const float share = time / leapDuration;
    // The exchange lets the callback run once, on the first frame at or past the middle.
    if (share >= 0.5f && !std::exchange(isFalling, true)) onFalling();
    Vector3 position = Lerp(start, target, share);
    position.y = isFalling ? Lerp(peak, target.y, Evaluate(Ease::InQuad, share * 2 - 1))
                           : Lerp(start.y, peak, Evaluate(Ease::OutQuad, share * 2));
    leapingTransform->SetPosition(position);
    co_await NextFrame();
  }

  // The loop stops short of share 1, so the last step is made here.
  if (leapingTransform) leapingTransform->SetPosition(target);
  flight.End();
  co_await NextFrame();
}

}  // namespace gearlock
