#pragma once
#include "game/core/AssetPath.h"
#include "game/core/observable/IDynamicScriptable.h"

namespace gearlock {

class BattleEffectVariable;

/// The encounter that is being fought.
class BattleStateVariable : public DataAsset, public IDynamicScriptable {
  ENGINE_CLASS(BattleStateVariable, DataAsset)

 public:
  ASSET(BattleStateVariable, Get, "Variable/Gamestate/Variable_State_Battle");

  void SetEncounterEnemy(int difficultyAddition, bool isFightingBoss, int isDropProjectile, int isDropMod,
                         bool isDropMachine);
  void Clear() override { SetEncounterEnemy(0, false, 0, 0, false); }

  int DifficultyAddition() const { return _difficultyAddition; }
  bool IsFightingHard() const { return _difficultyAddition > 0; }
  bool IsFightingBoss() const { return _isFightingBoss; }
  bool IsDropMachine() const { return _isDropMachine; }
  // A battle effect can turn the projectile drops into modifier drops.
  int DropProjectileCount() const { return DropsOnlyMods() ? 0 : _dropProjectileCount; }
  int DropModCount() const { return _dropModCount + (DropsOnlyMods() ? _dropProjectileCount : 0); }
  Ref<BattleEffectVariable> BuffVariable() const;

 private:
  bool DropsOnlyMods() const;

  bool _isFightingBoss = false, _isDropMachine = false;
  int _difficultyAddition = 0, _dropProjectileCount = 0, _dropModCount = 0;
};

}  // namespace gearlock
