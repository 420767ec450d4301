#pragma once
#include "game/modifier/ModifierEffect.h"
#include "game/modifier/effects/ModifierEffectFloatValueGetter.h"

namespace gearlock {

/// Runs its effects on boarders picked by chance.
class ModifierEffectApplyOnRandomMonster : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectApplyOnRandomMonster, ModifierEffect)
  void ExecuteEffect(Data data, Controller controller) override;
  void GetAllModifier(Effects& all) override;

  int _monsterSelectedCount = 0;
  bool _isAbleToTargetSameMonster = false;  // when there are too few
  Effects _effectApplied;
};

/// Heals, or hurts by a negative number.
class ModifierEffectOnMonsterAddHealth : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnMonsterAddHealth, ModifierEffect)
  void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemy, Data data, Controller controller) override;

  EffectValue _healthAdded;
};

class ModifierEffectOnMonsterAddMaxHealth : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnMonsterAddMaxHealth, ModifierEffect)
  void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemy, Data data, Controller controller) override;

  EffectValue _healthAdded;
};

class ModifierEffectOnMonsterSetBoss : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectOnMonsterSetBoss, ModifierEffect)
  void ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemy, Data data, Controller controller) override;

  bool isSetAsBoss = true;
};

/// Sends a boarder onto the players' tank.
class ModifierEffectSpawnMonster : public ModifierEffect {
  ENGINE_CLASS(ModifierEffectSpawnMonster, ModifierEffect)

 public:
  const std::string& SpawnedEnemy() const { return spawnedEnemy; }

 private:
  void ExecuteEffect(Data data, Controller controller) override;

  bool isSpawnOnSelf = false;  // acts for the players' side, else for the enemy's
  std::string spawnedEnemy;
  bool countedAsMonsterValueBufferReduction = false;  // the boarders' budget pays for it
  bool isLimitedByMaxEnemy = false;
};

}  // namespace gearlock
