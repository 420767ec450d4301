#include "game/battle/status/TankStatusInitiator.h"

#include "game/core/observable/Variables.h"
#include "game/data/definitions/DifficultyVariable.h"
#include "game/data/definitions/MissionSingle.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/TutorialExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameProgression.h"
#include "game/modifier/ModifierData.h"
#include "game/modifier/ModifierRelay.h"
#include "game/session/Role.h"

namespace gearlock {
namespace {

void Limit(IntVariable& variable, const IntVariable& limit) {
  variable.SetValue(variable.Value() < 0 ? 0 : std::min(variable.Value(), limit.Value()));
}

}  // namespace

DESCRIBE(TankStatusInitiator) {
  FIELDS(_currentHealthVariable, _maxHealthVariable, _currentArmorVariable, _maxArmorVariable, _forcedModifier);
  OPERATIONS(SetToBaseHealth);
  OVERLOAD(StartInit, void());
  OVERLOAD(StartInit, void(bool));
}

void TankStatusInitiator::OnStart() {
  SetToBaseHealth();
  _currentArmorVariable->SetValue(0);
  _maxHealthVariable->SetOnValueChange({this, &Self::OnMaxHealthChanged});
  _maxArmorVariable->SetOnValueChange({this, &Self::OnMaxArmorChanged});
}

void TankStatusInitiator::StartInit(bool isUsingDefault) {
  const Shared<MissionData> mission = VariableGetter::GetCurrentMission()->Mission;
  const bool isTutorial = TutorialExtension::IsInFirstTutorial();
  ChooseTank(isUsingDefault);
  FillProjectileBank(mission, isTutorial);
  SetToBaseHealth();
  _currentArmorVariable->SetValue(0);
  _maxArmorVariable->SetValue(_maxHealthVariable->Value());
  if (!isTutorial) AddStartingModifiers(mission);
  RaiseIfSet(VariableGetter::GetAllyTankInitializedTrigger());
}

void TankStatusInitiator::ChooseTank(bool isUsingDefault) {
  const Ref<StringVariable> selectedName = TankData::GetCurrentlySelectedTankNameVariable();
  const Ref<TankVariable> selected = TankVariable::Get(selectedName->Value());
  const Ref<TankVariable> tank = selected && !isUsingDefault ? selected : TankVariable::DefaultTank();
  // Setting a tank clears the modifiers, and the host, who begins first, has sent its own already.
  if (!Role::IsClient() || TankData::GetAllyTank()->TankVariable() != tank) TankData::GetAllyTank()->SetTank(tank);
  if (!selected && !isUsingDefault) selectedName->SetValue(TankVariable::DefaultTankID);
}

void TankStatusInitiator::FillProjectileBank(const Shared<MissionData>& mission, bool isTutorial) {
  List<Ref<ItemResourceData>> projectiles = mission->OverridingStartingProjectile;
  if (projectiles.IsEmpty()) projectiles = TankData::GetAllyTank()->TankVariable()->PlayerStartingProjectiles;

  // What was researched last comes along once.
  const Ref<SaveGameProgression> progression = SaveGameProgression::Get();
  const std::string researched = progression->Data().LastResearchedProjectile.value_or("");
  if (!researched.empty() && !isTutorial && !Role::IsClient()) {  // a guest keeps it for a run of their own
    if (const auto projectile = VariableGetter::GetProjectileDatabase()->Get(researched)) projectiles.Add(projectile);
    progression->SetLastResearchedProjectile("");
  }
  VariableGetter::GetCurrentCurrentProjectileBank()->CreateNew(projectiles);
}

void TankStatusInitiator::AddStartingModifiers(const Shared<MissionData>& mission) const {
  if (mission->AddModifier()) ModifierRelay::Add(mission->AddModifier()->ID());
  VariableGetter::GetDifficultyData()->SetDistributionSetting(mission->OverrideDifficultyDistribution());
  for (const Ref<ModifierData>& modifier : _forcedModifier) ModifierRelay::Add(modifier->Name());
}

void TankStatusInitiator::SetToBaseHealth() {
  const Ref<TankVariable> tank = TankData::GetAllyTank()->TankVariable();
  const int health = tank && tank->TankClass() ? tank->StartingPlayerHealth() : 0;
  _maxHealthVariable->SetValue(health);
  _currentHealthVariable->SetValue(health);
}

void TankStatusInitiator::OnMaxHealthChanged() {
  Limit(*_currentHealthVariable, *_maxHealthVariable);
  Limit(*_maxArmorVariable, *_maxHealthVariable);
}

void TankStatusInitiator::OnMaxArmorChanged() { Limit(*_currentArmorVariable, *_maxArmorVariable); }

}  // namespace gearlock
