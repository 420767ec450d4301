/*
 * Copies difficulty and battle effects from the authority's settings into replicated fields, and
 * on the other peers from those fields into their settings, late in each frame.
 */
#include "game/replication/mirrors/BattleRulesMirror.h"

#include "engine/net/Describe.h"
#include "game/data/definitions/DifficultySettingExtension.h"

namespace gearlock {

DESCRIBE(BattleRulesMirror) { REPLICATED(_difficulty, _effects); }

void BattleRulesMirror::OnLateUpdate() {
  if (!IsSpawned()) return;
  BattleEffectVariable& effects = *BattleEffectVariable::Get();
  if (HasStateAuthority()) {
    const int difficulty = DifficultySettingExtension::CurrentSetting()->DifficultyValue;
    if (difficulty != *_difficulty) _difficulty = difficulty;
    if (effects.Effects() != *_effects) _effects = effects.Effects();
  } else {
    DifficultySettingExtension::FollowHost(*_difficulty);
    // Replaced only on a difference, while the difficulty is handed over each frame.
    if (effects.Effects() != *_effects) effects.Replace(_effects);
  }
}

// Only the difficulty is reset; the effects stay as they are.
void BattleRulesMirror::OnDespawned() { DifficultySettingExtension::FollowHost({}); }

}  // namespace gearlock
