#pragma once
#include "game/core/Core.h"

namespace gearlock {

class EnemyBehaviour;
class ItemResDataBankVar;

/// Keeps a scene's enemies by the name of their template in "Enemy". One that dies comes back by itself.
class MonsterPool : public Component {
  ENGINE_CLASS(MonsterPool, Component)

 public:
  /// The one that started last.
  static inline GameLocal<Ref<MonsterPool>> Instance;

  /// Prepares every enemy that the players' projectiles and the modifiers can bring aboard.
  void Pool();
  void CreateNewPool(const std::string& monsterName);

  /// An enemy in play; the pool grows when none is free. None when there is no such template.
  Ref<EnemyBehaviour> FetchPooledMonster(const std::string& monsterName);
  /// The same without growing.
  Ref<EnemyBehaviour> GetMonster(const std::string& monsterName);
  void FetchFromPool(Ref<EnemyBehaviour> enemy);

  void ReturnToPool(Ref<EnemyBehaviour> enemy);
  void HandleEnemyKilled(Ref<EnemyBehaviour> killedEnemy) { ReturnToPool(killedEnemy); }
  void ReturnAllToPool();
  /// Destroys the enemies in play, and with `pooldes` the free ones too.
  void DestroyPool(bool pooldes);

 private:
  void OnStart() override { Instance = this; }
  void AddToPool(const std::string& monsterName);
  Routine CompletePool(std::string monsterName);

  Ref<ItemResDataBankVar> _playerCurrentItemBank;  // the run's own unless set
  Ref<SceneObject> _poolParent, _activeParent;     // its parent tells whether an enemy is free
  Map<std::string, List<Ref<EnemyBehaviour>>> _monsterPool;
};

}  // namespace gearlock
