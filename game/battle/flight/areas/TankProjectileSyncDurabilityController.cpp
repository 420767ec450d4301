/*
 * Links projectiles into groups and spreads a hit on one of them over the group. A link is kept at
 * both ends: the source lists its members and a joined member lists its sources, so
 * ConnectToProjectile and RemoveProjectile have to change the two together. Totals and damage go
 * through GetConnectedProjectiles, which hands a plain member's question on to its source.
 * Initialize must run first, because it sets the collision that joining members are given.
 */
#include "game/battle/flight/areas/TankProjectileSyncDurabilityController.h"

#include "game/battle/flight/TankProjectileCollision.h"

namespace gearlock {

DESCRIBE(TankProjectileSyncDurabilityController) {}

namespace {

int DurabilityOf(const Ref<TankProjectileMidAirView>& member) { return member->data->CurrentDurability(); }

}  // namespace

void TankProjectileSyncDurabilityController::Initialize(Projectile tankProjectile, Ref<TankProjectileCollision> tpc,
                                                        bool isFounder) {
  projectile = tankProjectile;
  syncDurabilityCollision = tpc;
  isSource = isFounder;
  if (isSource) connectedProjectile.Add(projectile);
  projectile->AddOnProjectileCollision(tpc);
}

void TankProjectileSyncDurabilityController::ConnectToProjectile(Projectile joining) {
  Ref<Self> member = joining->Find<Self>();
  if (!member) {
    member = joining->GetObject().Add<Self>();
    member->Initialize(joining, syncDurabilityCollision, false);
  }
  // A projectile that joins twice stops here, so neither end of the link is doubled.
  if (connectedProjectile.Contains(joining)) return;
  connectedProjectile.Add(joining);
  member->connectedSource.Add(this);
}

void TankProjectileSyncDurabilityController::RemoveProjectile(Projectile leaving) {
  // Entries whose projectile is gone are swept out too, even when leaving is itself null.
  connectedProjectile.RemoveWhere([&](const Projectile& member) { return !member || member == leaving; });
  const Ref<Self> member = leaving ? leaving->Find<Self>() : nullptr;
  if (!member) return;
  member->connectedSource.RemoveWhere([&](const Ref<Self>& source) { return !source || source == this; });
  if (!member->IsInGroup()) Destroy(member);  // another founder keeps its own group
}

void TankProjectileSyncDurabilityController::OnDisabled() {
  if (projectile) projectile->RemoveOnProjectileCollision(syncDurabilityCollision);
  // Walks a copy, because RemoveProjectile takes entries out of the list itself.
  for (const Projectile& member : List(connectedProjectile)) RemoveProjectile(member);
  for (const Ref<Self>& source : List(connectedSource))
    if (source) source->RemoveProjectile(projectile);
}

List<Ref<TankProjectileMidAirView>> TankProjectileSyncDurabilityController::GetConnectedProjectiles() const {
  // A source answers with its own list even if it has also joined another group.
  for (const Ref<Self>& source : connectedSource)
    if (source && !isSource) return source->GetConnectedProjectiles();
  List<Projectile> group = connectedProjectile;
  group.RemoveWhere([](const Projectile& member) { return !member; });
  return group;
}

int TankProjectileSyncDurabilityController::GetTotalCurrentDurability() const {
  int total = 0;
  for (const Projectile& member : GetConnectedProjectiles()) total += DurabilityOf(member);
  return total;
}

int TankProjectileSyncDurabilityController::GetTotalInitialDurability() const {
  int total = 0;
  for (const Projectile& member : GetConnectedProjectiles()) total += member->data->GetMaxDurability();
  return total;
}

void TankProjectileSyncDurabilityController::OnGetDamaged(int damageReceived) {
  // The weakest first, and among equals the latest to join.
  List<Projectile> order = GetConnectedProjectiles();
  order.Reverse();
  order.Sort([](const Projectile& a, const Projectile& b) { return DurabilityOf(a) < DurabilityOf(b); });

  int damage = damageReceived;
  while (damage >= 1 && !order.IsEmpty() && DurabilityOf(order.Last()) >= 1) {
    const int most = DurabilityOf(order.Last()), share = damage / order.Count();
    // Three members at 4 that take 7 lose 2 each, and the 1 left over goes to the next pass.
    if (share >= 1 && !order.Any([&](const Projectile& member) { return DurabilityOf(member) != most; })) {
      for (const Projectile& member : order) member->AddDurability(-share);
      damage -= share * order.Count();
    } else if (most >= 2) {
      // Taking the first member at the top value keeps the order ascending, so the last stays the
      // strongest. With damage 4, durabilities 2, 3, 5 go to 2, 3, 4, then 2, 3, 3, then 2, 2, 3
      // and at last 2, 2, 2.
      order[order.FindIndex([&](const Projectile& member) { return DurabilityOf(member) >= most; })]->AddDurability(-1);
      --damage;
    } else {
      damage = SpendLastPoints(order, damage);
    }
  }
}

/// Gives the damage that is left.
int TankProjectileSyncDurabilityController::SpendLastPoints(const List<Projectile>& members, int damage) const {
  if (DurabilityOf(projectile) > 0) {
    projectile->AddDurability(-1);
    return damage - 1;
  }
  // The first round spares members that are sources, the second takes from them as well: with a
  // source and a follower at 1 and damage 1, the follower pays.
  for (const bool sparesSources : {true, false}) {
    for (const Projectile& member : members) {
      const Ref<Self> controller = member->Find<Self>();
      if (damage < 1 || DurabilityOf(member) < 1 || (sparesSources && controller && controller->isSource)) continue;
      member->AddDurability(-1);
      --damage;
    }
  }
  return damage;
}

}  // namespace gearlock
