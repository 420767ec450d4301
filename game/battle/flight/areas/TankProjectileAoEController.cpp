/*
 * Tracks which projectiles are inside the area around its parent and runs the area's actions as
 * they come and go. Initialize has to come first, since it sets the parent and the area that the
 * rest reads. Each OnUpdate then drops dead members, adds newcomers, lets go of those out of reach
 * and redraws the connecting lines. projectileInArea is the shared state that limits this path to
 * one entry per stay. The trigger methods act directly, without that list or the runtime
 * callbacks.
 */
#include "game/battle/flight/areas/TankProjectileAoEController.h"

#include "engine/physics/Collider2D.h"
#include "engine/render/LineRenderer.h"
#include "game/battle/flight/FlightEffects.h"
#include "game/battle/flight/TankProjectileAction.h"
#include "game/battle/flight/TankProjectileMidAirView.h"
#include "game/battle/flight/areas/TankProjectileAreaOfEffect.h"

namespace gearlock {

DESCRIBE(TankProjectileAoEController) { OPERATIONS(CheckInside); }

namespace {

void Affect(const Ref<TankProjectileMidAirView>& projectile, const List<Ref<TankProjectileAction>>& actions,
            const Ref<SceneObject>& effect) {
  TankProjectileAction::ActAll(actions, projectile);
  FlightEffects::ShowClientsAsAura(FlightEffects::Beside(effect, projectile->GetObject()));
}

}  // namespace

void TankProjectileAoEController::Initialize(Projectile newParentProjectile, Ref<TankProjectileAreaOfEffect> newAoE) {
  parentProjectile = newParentProjectile;
  currentAoE = newAoE;
  if (const Ref<SceneObject> aura = FlightEffects::On(currentAoE->visualEffectTemplate, GetObject())) {
    // A radius of 3 gives a scale of 3 by 3.
    aura->SetLocalScale({currentAoE->radius, currentAoE->radius, 1});
    FlightEffects::ShowClientsAsAura(aura);
  }
  // Members get their exit actions through this, since OnUpdate does nothing once the parent is
  // gone.
  parentProjectile->onDeadCallback += {this, &Self::OnParentProjectileDie};
}

void TankProjectileAoEController::OnUpdate() {
  if (!parentProjectile) return;
  // Comes first, so that dead members drop out instead of getting exit actions below.
  ClearDestroyedProjectile();
  // A candidate that is already inside may come up again; OnProjectileEnter ignores it.
  for (const Projectile& other : currentAoE->Candidates(*parentProjectile))
    if (!other->data->GetIsInfoHidden() && IsInsideAoE(other)) OnProjectileEnter(other);
  // Runs backwards because OnProjectileExit removes the entry at i.
  for (int i = projectileInArea.Count() - 1; i >= 0; --i)
    if (!IsInsideAoE(projectileInArea[i])) OnProjectileExit(projectileInArea[i]);
  currentAoE->OnUpdate(*this);
  UpdateConnectionEffect();
}

bool TankProjectileAoEController::IsInsideAoE(const Projectile& projectile) const {
  return projectile && currentAoE->IsWithinHeight(*parentProjectile, *projectile) &&
         currentAoE->Reaches(*parentProjectile, *projectile);
}

void TankProjectileAoEController::OnProjectileEnter(Projectile projectile) {
  if (projectileInArea.Contains(projectile)) return;
  // Listed before the actions run, so a repeated entry that they might cause is ignored.
  projectileInArea.Add(projectile);
  Affect(projectile, currentAoE->onProjectileEnter, currentAoE->effectOnEnteringProjectile);
  runtimeOnProjectileEnter(projectile);
}

void TankProjectileAoEController::OnProjectileExit(Projectile projectile) {
  // The removal doubles as the test for membership, so exit actions run once per stay.
  if (!projectileInArea.Remove(projectile)) return Logger::Log("exiting non existent projectile");
  Affect(projectile, currentAoE->onProjectileExit, currentAoE->effectOnExitingProjectile);
  runtimeOnProjectileExit(projectile);
}

void TankProjectileAoEController::OnParentProjectileDie() {
  ReleaseAll();
  SetActive(false);
}

// The loop ends because each exit takes the last entry off the list before its actions run.
void TankProjectileAoEController::ReleaseAll() {
  ClearDestroyedProjectile();
  while (!projectileInArea.IsEmpty()) OnProjectileExit(projectileInArea.Last());
}

/// No exit actions run for these.
void TankProjectileAoEController::ClearDestroyedProjectile() {
  projectileInArea.RemoveWhere([](const Projectile& inside) {
    // Null is tested first, as the other tests read the projectile. A durability below 1 counts as
    // dead even before destruction begins.
    return !inside || inside->IsBeingDestroyed() || inside->data->CurrentDurability() < 1;
  });
}

void TankProjectileAoEController::UpdateConnectionEffect() {
  if (!currentAoE->effectOnConnection) return;
  while (lineRenderers.Count() < projectileInArea.Count()) {
    const Ref<SceneObject> line = FlightEffects::On(&currentAoE->effectOnConnection->GetObject(), GetObject());
    lineRenderers.Add(line->Find<LineRenderer>());
    FlightEffects::ShowClientsAsAura(line);
  }
  while (lineRenderers.Count() > projectileInArea.Count()) {
    Destroy(&lineRenderers.Last()->GetObject());
    lineRenderers.RemoveAt(lineRenderers.Count() - 1);
  }
  for (int i = 0; i < lineRenderers.Count(); ++i)
    lineRenderers[i]->SetPoints({Position(), projectileInArea[i]->Position()});
}

// Only logs and changes nothing: a member at index 0 that is inside gives "check0true".
void TankProjectileAoEController::CheckInside() const {
  for (int i = projectileInArea.Count() - 1; i >= 0; --i)
    Logger::Log(fmt::format("check{}{}", i, IsInsideAoE(projectileInArea[i])));
}

void TankProjectileAoEController::OnTriggerEntered2D(Collider2D& other) {
  if (const Projectile projectile = AffectedBy(other))
    Affect(projectile, currentAoE->onProjectileEnter, currentAoE->effectOnEnteringProjectile);
}

void TankProjectileAoEController::OnTriggerLeft2D(Collider2D& other) {
  if (const Projectile projectile = AffectedBy(other))
    Affect(projectile, currentAoE->onProjectileExit, currentAoE->effectOnExitingProjectile);
}

// Gives null for a collider without a projectile, for the parent itself, for a side that the area
// does not act on, and once the parent is gone.
TankProjectileAoEController::Projectile TankProjectileAoEController::AffectedBy(const Collider2D& collider) const {
  const Projectile other = collider.Find<TankProjectileMidAirView>();
  if (!other || !parentProjectile || other == parentProjectile) return nullptr;
  return currentAoE->ActsOnSideOf(*parentProjectile, *other) ? other : nullptr;
}

}  // namespace gearlock
