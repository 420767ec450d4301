#include "game/enemy/spawn/EnemySpawnIndicator.h"

#include "engine/ui/Image.h"
#include "game/data/registry/GlobalConstant.h"

namespace gearlock {

DESCRIBE(EnemySpawnIndicator) {
  FIELDS(fillImage, monsterIconParent);
  REQUIRED(fillImage, monsterIconParent);
}

void EnemySpawnIndicator::OnStart() {
  // Nobody tells a client's copy how long it takes.
  if (!_countdown) StartDisplaySpawnDelay(GlobalConstant::instance()->enemySpawningTime);
}

Routine EnemySpawnIndicator::CountDown(float seconds) {
  for (float time = 0; time < seconds; time += Time::Delta()) {
    fillImage->SetFillAmount(time / seconds);
    co_await NextFrame();
  }
  monsterIconParent->SetActive(false);
}

}  // namespace gearlock
