#include "game/worldmap/info/DiscoveryInfoView.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/data/definitions/TankData.h"
#include "game/data/definitions/TankVariable.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/VariableGetter.h"
#include "game/data/save/SaveGameTankDiscoveryVariable.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/presentation/widgets/LektExtenstions.h"
#include "game/worldmap/info/ProjectileIconRow.h"

namespace gearlock {

DESCRIBE(DiscoveryInfoView) {
  FIELDS(_enemyTankData, _weakContainer, _immunitiesContainer, _tankName, _forceDisplayInfo);
  REQUIRED(_enemyTankData, _weakContainer, _immunitiesContainer, _tankName);
}
DESCRIBE(DiscoveryComparerView) {
  FIELDS(isEnemy, _weakContainer, _immunitiesContainer);
  REQUIRED(_weakContainer, _immunitiesContainer);
}

void DiscoveryInfoView::OnEnabled() {
  const Ref<TankVariable> tank = _enemyTankData->TankVariable();
  if (!tank) return;
  const Shared<TankDiscoveryData> known = SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(tank->GetID());
  const bool revealsAll = known->IsTankObtained() || _forceDisplayInfo;
  LektExtenstions::DuplicatedSetText(_tankName, tank->GetName());
  _weakContainer->Reveal(tank->GetWeaknesses(), known->discoveredWeakness, revealsAll);
  _immunitiesContainer->Reveal(tank->GetImmunities(), known->discoveredImmunity, revealsAll);
}

void DiscoveryComparerView::OnEnabled() {
  const Ref<TankData> slot = isEnemy ? TankData::GetEnemyTank() : TankData::GetAllyTank();
  const Shared<TankDiscoveryData> known = SaveGameTankDiscoveryVariable::Get()->GetTankDiscoveryData(slot->GetTankID());
  ProjectileIconRow::Projectiles weak, immune;
  for (const Ref<ItemResourceData>& owned : VariableGetter::GetCurrentCurrentProjectileBank()->Value()) {
    const Ref<ItemResourceData> basic = owned->GetMostBasicForm();
    if (known->discoveredWeakness.Contains(basic->GetID()))
      weak.Add(basic);
    else if (known->discoveredImmunity.Contains(basic->GetID()))
      immune.Add(basic);
  }
  _weakContainer->Show(weak);
  _immunitiesContainer->Show(immune);
}

}  // namespace gearlock
