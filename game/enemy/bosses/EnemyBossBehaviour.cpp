/*
 * Compares the boss's health with the next threshold in the list, and fires its event once that is
 * reached.
 */
#include "game/enemy/bosses/EnemyBossBehaviour.h"

#include "engine/object/Describe.h"
#include "game/enemy/EnemyBehaviour.h"

namespace gearlock {

DESCRIBE(EnemyBossBehaviour) { FIELDS(hpDropActions); }

void EnemyBossBehaviour::OnUpdate() {
  if (!IsFighting() || hpDropProgressIdx >= hpDropActions.Count()) return;
  // A percentage of 50 is met at a health of 0.5 or less.
  if (_main->health->GetHealthPercentage() <= 0.01f * hpDropActions[hpDropProgressIdx].hpPercentage)
    hpDropActions[hpDropProgressIdx++].onHpDrop();
}

}  // namespace gearlock
