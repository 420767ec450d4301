/*
 * Compares the IDs in the local projectile bank with the host's list in each late update. On a
 * difference, the host publishes its IDs, while a guest rebuilds its bank from the database and
 * announces upgrades.
 */
#include "game/replication/mirrors/ProjectileBankMirror.h"

#include "engine/net/Describe.h"
#include "game/core/events/TypedEvents.h"
#include "game/data/definitions/ProjectileDatabase.h"
#include "game/data/registry/ItemResDataBankVar.h"
#include "game/data/registry/QueuePopUpExtension.h"
#include "game/data/registry/VariableGetter.h"
#include "game/gameplay/items/ItemResourceData.h"

namespace gearlock {

DESCRIBE(ProjectileBankMirror) { REPLICATED(_hostIds); }

void ProjectileBankMirror::OnLateUpdate() {
  if (!IsSpawned()) return;
  const Ref<ItemResDataBankVar> bank = VariableGetter::GetCurrentCurrentProjectileBank();
  List<std::string> ids;
  for (const Ref<ItemResourceData>& projectile : bank->Value())
    if (projectile) ids.Add(projectile->GetID());
  if (ids == *_hostIds) return;

  if (HasStateAuthority()) {
    _hostIds = ids;
    return;
  }
  List<Ref<ItemResourceData>> projectiles;
  for (const std::string& id : *_hostIds)
    if (const auto projectile = VariableGetter::GetProjectileDatabase()->Get(id)) projectiles.Add(projectile);
  // Taken before CreateNew replaces the content, since the upgrade check needs old and new side by
  // side.
  const List<Ref<ItemResourceData>> before = bank->Value();
  bank->CreateNew(projectiles);
  // An upgrade keeps its slot. If B upgrades into C, going from A, B to A, C announces C; going to
  // A, B, C changes the count and announces nothing.
  if (before.Count() != projectiles.Count()) return;
  for (int i = 0; i < before.Count(); ++i)
    if (before[i] && before[i]->upgradableInto == projectiles[i])
      QueuePopUpExtension::GetPopUpUpgradeEvent()->Raise(projectiles[i]);
}

}  // namespace gearlock
