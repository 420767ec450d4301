#include "game/battle/flight/actions/AreaActions.h"

#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileCollision.h"
#include "game/battle/flight/areas/TankProjectileAoEController.h"
#include "game/battle/flight/areas/TankProjectileAreaOfEffect.h"
#include "game/battle/flight/areas/TankProjectileSyncDurabilityController.h"

namespace gearlock {

DESCRIBE(TPAAddAoE) {
  FIELDS(addedAoE, isRemovingAoE);
  REQUIRED(addedAoE);
}
DESCRIBE(TPAImmediateAoE) {
  FIELDS(currentAoE, visualEffectOnApply, ignoreVFXScaling);
  REQUIRED(currentAoE);
}
DESCRIBE(TPAAddSyncDurability) {
  FIELDS(syncDurabilityCollision, TPAAddSyncDurabilityAura, isAddingSource);
  REQUIRED(syncDurabilityCollision, TPAAddSyncDurabilityAura);
}
DESCRIBE(TPARemoveAoE) {}
DESCRIBE(TPARemoveSyncDurability) {}

void TPAAddAoE::Act(Ref<TankProjectileMidAirView> projectile) {
  for (const Ref<SceneObject>& child : projectile->GetObject().Children()) {
    const auto area = child->Find<TankProjectileAoEController>();
    if (!area || !area->IsEqual(addedAoE)) continue;
    if (!isRemovingAoE) return;
    Destroy(child);
  }
  if (isRemovingAoE) return;
  NewObject("AoE_" + addedAoE->Name(), &projectile->GetObject())
      ->Add<TankProjectileAoEController>()
      ->Initialize(projectile, addedAoE);
}

void TPAImmediateAoE::Act(Ref<TankProjectileMidAirView> projectile) {
  ShowBurst(*projectile);
  for (const Ref<TankProjectileMidAirView>& other : currentAoE->Candidates(*projectile))
    if (currentAoE->Reaches(*projectile, *other)) OnProjectileEnter(other);
}

void TPAImmediateAoE::ShowBurst(TankProjectileMidAirView& projectile) const {
  const Ref<SceneObject> burst = FlightEffects::Beside(visualEffectOnApply, projectile.GetObject());
  if (!burst) return;
  const float radius = currentAoE->radius;
  burst->SetLocalScale(ignoreVFXScaling ? Vector3::One()
                                        : Vector3(projectile.isFromEnemy ? -radius : radius, radius, 1));
  FlightEffects::ShowClientsAsAura(burst);
}

void TPAImmediateAoE::OnProjectileEnter(Ref<TankProjectileMidAirView> projectile) const {
  ActAll(currentAoE->onProjectileEnter, projectile);
  FlightEffects::Beside(currentAoE->effectOnEnteringProjectile, projectile->GetObject());
}

void TPAAddSyncDurability::Act(Ref<TankProjectileMidAirView> projectile) {
  using Member = TankProjectileSyncDurabilityController;
  if (projectile->Find<Member>()) return;
  const Ref<Member> member = projectile->GetObject().Add<Member>();
  member->Initialize(projectile, syncDurabilityCollision, isAddingSource);
  if (!isAddingSource) return;
  TPAAddSyncDurabilityAura->Act(projectile);
  const auto aura = projectile->FindBelow<TankProjectileAoEController>();
  aura->runtimeOnProjectileEnter += {member.Get(), &Member::ConnectToProjectile};
  aura->runtimeOnProjectileExit += {member.Get(), &Member::RemoveProjectile};
}

}  // namespace gearlock
