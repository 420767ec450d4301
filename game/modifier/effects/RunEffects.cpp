#include "game/modifier/effects/RunEffects.h"

#include "engine/object/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/core/observable/Variables.h"
#include "game/core/util/RandomItem.h"
#include "game/core/util/SmartRandom.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"
#include "game/gameplay/items/ProjectileType.h"
#include "game/modifier/ModifierController.h"
#include "game/session/Role.h"
#include "game/tank/belts/BeltSystemManagerSetting.h"

namespace gearlock {

namespace {

void SetBeltsWear(bool wear) {
  const Ref<BeltSystemManagerSetting> setting = BeltSystemManagerSetting::Instance();
  setting->convBeltIsRechargable = setting->convBeltIsOccasionalBreak = wear;
}

}  // namespace

DESCRIBE(ModifierEffectAddProjectile) {
  FIELDS(_addAmmount, _addedProjectile);
  REQUIRED(_addedProjectile);
}

void ModifierEffectAddProjectile::ExecuteEffect(Data, Controller controller) {
  if (!controller->IsPlayer()) return;
  for (int i = 0; i < _addAmmount; ++i)
    VariableGetter::GetCurrentCurrentProjectileBank()->AddNewProjectile(_addedProjectile);
}

DESCRIBE(ModifierEffectAutoUpgrade) { FIELDS(_upgradeTimes); }

void ModifierEffectAutoUpgrade::ExecuteEffect(Data, Controller controller) {
  if (!controller->IsPlayer() || Role::IsClient()) return;  // the host's pick is mirrored
  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  List<Ref<ItemResourceData>> projectiles = bank->Value();
  List<int> places;
  for (int i = 0; i < projectiles.Count(); ++i)
    if (projectiles[i] && projectiles[i]->upgradableInto) places.Add(i);

  SmartRandom<int> draw(places);
  for (int left = std::min(_upgradeTimes, places.Count()); left > 0; --left) {
    Ref<ItemResourceData>& projectile = projectiles[draw.RandomPick()];
    projectile = projectile->upgradableInto;
    bank->CreateNew(projectiles);
    QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(projectile);
  }
}

DESCRIBE(ModifierEffectRemoveRandomProjectile) {
  FIELDS(_removeAmmount, _ignoreUpgradable, _ignoreNonUpgradable, _onlySpecificColor, _removedTypes);
}

void ModifierEffectRemoveRandomProjectile::ExecuteEffect(Data, Controller controller) {
  if (!controller->IsPlayer() || Role::IsClient()) return;  // the host's pick is mirrored
  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  List<Ref<ItemResourceData>> candidates = bank->Value();
  candidates.RemoveWhere([&](const Ref<ItemResourceData>& projectile) { return !projectile || Spares(*projectile); });
  for (int i = 0; i < _removeAmmount && bank->Value().Count() >= 2 && !candidates.IsEmpty(); ++i)
    bank->RemoveProjectile(RandomItem(candidates));
}

bool ModifierEffectRemoveRandomProjectile::Spares(const ItemResourceData& projectile) const {
  if (_onlySpecificColor && !_removedTypes.Contains(projectile.projectileType)) return true;
  return projectile.upgradableInto ? _ignoreUpgradable : _ignoreNonUpgradable;
}

DESCRIBE(ModifierEffectChangeTrashAmmo) {
  FIELDS(_trashProjectile);
  REQUIRED(_trashProjectile);
}

void ModifierEffectChangeTrashAmmo::ExecuteEffect(Data data, Controller controller) {
  if (!controller->IsPlayer()) return;
  _hasRun = true;
  ModifierController::FailedItemIDOverrideVariable()->SetValue(_trashProjectile->GetID());
  controller->OnModEffectActivated(data);
  controller->TrackAppliedEffect(data, this);
}

void ModifierEffectChangeTrashAmmo::ExecuteEffectRemoved(Data, Controller controller) {
  if (controller->IsPlayer() && _hasRun) ModifierController::FailedItemIDOverrideVariable()->SetValue("");
}

DESCRIBE(ModifierEffectConveyorBreak) { FIELDS(_setBreakable); }

void ModifierEffectConveyorBreak::ExecuteEffect(Data data, Controller controller) {
  if (!controller->IsPlayer()) return;
  SetBeltsWear(_setBreakable);
  controller->TrackAppliedEffect(data, this);
}

void ModifierEffectConveyorBreak::ExecuteEffectRemoved(Data, Controller controller) {
  if (controller->IsPlayer()) SetBeltsWear(!_setBreakable);
}

}  // namespace gearlock
