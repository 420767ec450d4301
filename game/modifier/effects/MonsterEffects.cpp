#include "game/modifier/effects/MonsterEffects.h"

#include "engine/object/Describe.h"
#include "game/data/registry/EnemySet.h"
#include "game/data/registry/GlobalConstant.h"
#include "game/enemy/EnemyBehaviour.h"
#include "game/enemy/EnemyBehaviourManager.h"
#include "game/modifier/ModifierController.h"

namespace gearlock {

DESCRIBE(ModifierEffectApplyOnRandomMonster) {
  FIELDS(_monsterSelectedCount, _isAbleToTargetSameMonster, _effectApplied);
}

void ModifierEffectApplyOnRandomMonster::ExecuteEffect(Data data, Controller controller) {
  const int wanted = std::max(0, _monsterSelectedCount);
  const List<Ref<EnemyBehaviour>>& aboard = GlobalConstant::instance()->activeEnemySet->items;
  List<Ref<EnemyBehaviour>> chosen = aboard;
  while (_isAbleToTargetSameMonster && !aboard.IsEmpty() && chosen.Count() < wanted) chosen.AddRange(aboard);
  while (chosen.Count() > wanted) chosen.RemoveAt(Random::Current().Range(0, chosen.Count()));
  for (const Ref<EnemyBehaviour>& enemy : chosen)
    if (enemy) RunAll(_effectApplied, &ModifierEffect::ExecuteEffectOnMonster, enemy, data, controller);
}

void ModifierEffectApplyOnRandomMonster::GetAllModifier(Effects& all) {
  all.Add(this);
  for (const Ref<ModifierEffect>& effect : _effectApplied)
    if (effect) all.Add(effect);
}

DESCRIBE(ModifierEffectOnMonsterAddHealth) { FIELDS(_healthAdded); }

void ModifierEffectOnMonsterAddHealth::ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemy, Data, Controller controller) {
  const float change = _healthAdded.GetValue(controller);
  if (change >= 1) enemy->GetHealed(ToInt(change));
  if (change <= -1) enemy->TryGetDamaged(ToInt(-change));
}

DESCRIBE(ModifierEffectOnMonsterAddMaxHealth) { FIELDS(_healthAdded); }

void ModifierEffectOnMonsterAddMaxHealth::ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemy, Data,
                                                                 Controller controller) {
  enemy->health->AddMaxHealth(_healthAdded.GetWholeValue(controller));
}

DESCRIBE(ModifierEffectOnMonsterSetBoss) { FIELDS(isSetAsBoss); }

void ModifierEffectOnMonsterSetBoss::ExecuteEffectOnMonster(Ref<EnemyBehaviour> enemy, Data data,
                                                            Controller controller) {
  enemy->SetAsBoss(isSetAsBoss);
  controller->OnModEffectActivated(data);
}

DESCRIBE(ModifierEffectSpawnMonster) {
  FIELDS(isSpawnOnSelf, spawnedEnemy, countedAsMonsterValueBufferReduction, isLimitedByMaxEnemy);
  description.Names("boarder", "spawnedEnemy", spawnedEnemy);
}

void ModifierEffectSpawnMonster::ExecuteEffect(Data data, Controller controller) {
  if (!controller->IsPlayersSide(isSpawnOnSelf)) return;
  const Ref<GlobalConstant> constant = GlobalConstant::instance();
  if (isLimitedByMaxEnemy && constant->activeEnemySet->items.Count() >= constant->enemyMaximumSpawned()) return;
  EnemyBehaviourManager::SpawnEnemyWithRandomPosition(spawnedEnemy, EnemyBehaviourManager::kBoardingPoint);
  if (countedAsMonsterValueBufferReduction) EnemyBehaviourManager::ReduceBuffer(spawnedEnemy);
  controller->OnModEffectActivated(data);
}

}  // namespace gearlock
