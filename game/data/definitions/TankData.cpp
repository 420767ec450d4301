/*
 * Keeps the tank and the AI of one battle side together and tells listeners when the tank changes.
 * SetTank either drops the AI or looks up the one nearest to a section, and SetAI then hands it
 * the tank's projectiles. The static getters choose between the ally's and the enemy's shared
 * variables.
 */
#include "game/data/definitions/TankData.h"

#include "game/battle/ai/TankAIVar.h"
#include "game/core/observable/Variables.h"
#include "game/data/registry/TankBattleExtension.h"

namespace gearlock {

DESCRIBE(TankData) {
  FIELDS(_tankVariable, _usedAI, _selectedAIIdx);
  OPERATIONS(SetAI, Clear);
  OVERLOAD(SetTank, void(const std::string&));
  OVERLOAD(SetTank, void(Ref<gearlock::TankVariable>));
}

Ref<IntVariable> TankData::GetTankHealth(bool isEnemy) {
  return isEnemy ? TankBattleExtension::GetEnemyCurrentHealth() : TankBattleExtension::GetAllyCurrentHealth();
}

Ref<IntVariable> TankData::GetTankMaxHealth(bool isEnemy) {
  return isEnemy ? TankBattleExtension::GetEnemyMaxHealth() : TankBattleExtension::GetAllyMaxHealth();
}

Ref<IntVariable> TankData::GetTankArmor(bool isEnemy) {
  return isEnemy ? TankBattleExtension::GetEnemyTankArmor() : TankBattleExtension::GetAllyTankArmor();
}

Ref<BoolVariable> TankData::GetTankIsAimUp(bool isEnemy) {
  return isEnemy ? EnemyAimUpVariable() : GetTankAllyAimUpVar();
}

Ref<TankData> TankData::Create(const std::string& tankName) {
  const Ref<TankData> slot = AssetStore::Create<TankData>();
  slot->SetTank(tankName);
  return slot;
}

Ref<TankClass> TankData::TankClass() const { return _tankVariable ? _tankVariable->TankClass() : nullptr; }

std::string TankData::GetTankID() const { return _tankVariable ? _tankVariable->GetID() : ""; }

void TankData::SetTank(const std::string& tankName) { SetTank(gearlock::TankVariable::Get(tankName)); }

void TankData::SetTank(Ref<gearlock::TankVariable> tankVariable) {
  _tankVariable = tankVariable;
  // The previous AI was chosen for the previous tank. _selectedAIIdx keeps its old number.
  _usedAI = nullptr;
  OnTankChanged();
}

bool TankData::SetTank(const std::string& tankName, int AIIndex) {
  return SetTank(gearlock::TankVariable::Get(tankName), AIIndex);
}

bool TankData::SetTank(Ref<gearlock::TankVariable> tankVariable, int AIIndex) {
  const std::optional<TankAI> entry =
      tankVariable ? tankVariable->GetTankAIClosestToTargetDifficulty(AIIndex) : std::nullopt;
  // The tank must be in place before SetAI, which reads the projectiles from _tankVariable.
  _tankVariable = tankVariable;
  SetAI(entry ? entry->AIVariable() : nullptr);
  // Stores the section found, not the one asked for: 3 with entries only at 1 and 4 stores 4.
  if (entry) _selectedAIIdx = entry->Section();
  OnTankChanged();
  return entry.has_value();
}

void TankData::SetAI(Ref<TankAIVar> newAI) {
  _usedAI = newAI;
  if (!_usedAI || !_tankVariable) return;
  // Fills empty projectile slots from their names first, so that the AI receives the completed
  // list.
  _tankVariable->RecheckProjectiles();
  _usedAI->SetProjectiles(_tankVariable->TankProjectiles);
}

void TankData::DuplicateCurrentAI() {
  if (!_usedAI) return;
  _usedAI = _usedAI->Copy();
  // Destroys only the copy made before, never the authored AI. The new copy comes first because
  // _usedAI may be that earlier copy.
  if (const Ref<TankAIVar> earlier = std::exchange(_workingAI, _usedAI)) earlier->DestroyCopy();
}

// _workingAI stays, so the next DuplicateCurrentAI can still end that copy.
void TankData::Clear() {
  _tankVariable = nullptr;
  _usedAI = nullptr;
}

}  // namespace gearlock
