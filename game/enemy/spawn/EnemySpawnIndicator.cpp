/*
 * Fills an image over the given seconds, a frame at a time, and hides the icon's object at the
 * end.
 */
#include "game/enemy/spawn/EnemySpawnIndicator.h"

#include "engine/ui/Image.h"

namespace gearlock {

DESCRIBE(EnemySpawnIndicator) {
  FIELDS(fillImage, monsterIconParent);
  REQUIRED(fillImage, monsterIconParent);
}

void EnemySpawnIndicator::StartDisplaySpawnDelay(float seconds) {
  _seconds = seconds;
  StartRoutine(CountDown(seconds));
}

Routine EnemySpawnIndicator::CountDown(float seconds) {
  // Zero seconds skips the loop, so the division is not reached.
  for (float time = 0; time < seconds; time += Time::Delta()) {
    fillImage->SetFillAmount(time / seconds);
    co_await NextFrame();
  }
  monsterIconParent->SetActive(false);
}

}  // namespace gearlock
