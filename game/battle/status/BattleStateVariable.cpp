#include "game/battle/status/BattleStateVariable.h"

#include "engine/object/Describe.h"
#include "game/battle/effects/BattleEffectVariable.h"

namespace gearlock {

DESCRIBE(BattleStateVariable) {
  FIELDS(_isFightingBoss, _isDropMachine, _difficultyAddition, _dropProjectileCount, _dropModCount);
  OPERATIONS(SetEncounterEnemy, Clear);
}

void BattleStateVariable::SetEncounterEnemy(int difficultyAddition, bool isFightingBoss, int isDropProjectile,
                                            int isDropMod, bool isDropMachine) {
  _difficultyAddition = difficultyAddition;
  _isFightingBoss = isFightingBoss;
  _dropProjectileCount = isDropProjectile;
  _dropModCount = isDropMod;
  _isDropMachine = isDropMachine;
}

Ref<BattleEffectVariable> BattleStateVariable::BuffVariable() const { return BattleEffectVariable::Get(); }

bool BattleStateVariable::DropsOnlyMods() const {
  const Ref<BattleEffectVariable> effects = BuffVariable();
  return effects && effects->GetBoolValue("Tank Drop MOD Only");
}

}  // namespace gearlock
